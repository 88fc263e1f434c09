import type { Drawable } from '#host/hud/types.ts'
import { REFILL_LIMIT } from '#pool/data/story/dataOfflineGames.ts'

/** Speed at which the number counts up: one every two seconds, as cash refills. */
const GROWTH = 0.25

/** Shows the player's cash, counting up with the refill. `reached` is called at `price` and at the refill's limit. */
export function showGrowingCash(number: Drawable, cash: number, price: number, reached: () => void) {
  const grows = cash < REFILL_LIMIT
  number.setValMode(grows ? 3 : 0)
  number.setShowMode(grows ? 2 : 0)
  number.setValSpeed(GROWTH)
  number.setValue(cash)
  number.setShowValue(cash)
  number.setMark(0, price, 1)
  number.setMark(1, REFILL_LIMIT, 2)
  number.OnCashValMark = (_tag, direction) => direction === 1 && reached()
}
