import type { Item } from '#host/hud/types.ts'
import type { Scan } from '#pool/data/matchmaking/dataIXOScan.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { RoundUserBox, ShownUser } from '#pool/ui/css/boxes.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { avatar, PHOTO } from './layout.ts'

/** Distance of each slot from the middle, to either side. The last one is out of sight. */
const SLOT_X = [0, 120, 220, 320, 420, 520]
const LAST_VISIBLE = 4
const FIRST_SLOTS = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5]
const MOVE_TICKS = 10
const PAUSE_TICKS = 2
const SUBSTITUTES = 5

const poseOf = (slot: number) => {
  const away = Math.abs(slot)
  return {
    pos: [Math.sign(slot) * SLOT_X[away], 0],
    scale: slot ? 0.7 : 1,
    alpha: away > LAST_VISIBLE ? 0 : 1 - (0.8 * away) / LAST_VISIBLE,
  }
}

/** Pictures of the players who are online slide by while an opponent is sought; substitutes fill the gaps. */
export class LiveStrip {
  /** Players whose picture has loaded. */
  readonly readyUsers: ShownUser[] = []
  #nextReady = 0
  #nextSubstitute = 0
  #rows: Item[] = []

  constructor(
    readonly appEnv: AppEnv,
    readonly box: Item,
  ) {}

  showScanData({ wait, games, online }: Scan) {
    const { cssLib, data, scrSize } = this.appEnv
    const ids = new Set([...wait, ...games.flatMap(({ users }) => users), ...online].map(one => one.userId))
    ids.delete(data.main.userId ?? '')
    for (const id of ids) {
      const user = data.users.getUserInfo(id)
      const preload = this.box.appendNewChild<RoundUserBox>(
        cssLib.boxUserR([-scrSize[0], 0], '', PHOTO, user, 1),
      )
      preload.OnLoad = () => {
        if (!this.readyUsers.includes(user)) this.readyUsers.push(user)
      }
    }
    if (!this.#rows.length) this.#rows = FIRST_SLOTS.map(slot => this.#addRow(slot))
  }
  /** The next player to show. When only a few have loaded, each is shown once, and then substitutes. */
  getShowUser(): ShownUser {
    const { readyUsers: ready } = this
    if (this.#nextReady >= ready.length && ready.length > FIRST_SLOTS.length) this.#nextReady = 0
    if (this.#nextReady < ready.length) return ready[this.#nextReady++]
    const number = 1 + (this.#nextSubstitute++ % SUBSTITUTES)
    return { photo: this.appEnv.page.genPageURL(`images/photo/${number}_256.JPG`) }
  }
  /** The rows gather in the middle and vanish. */
  collapse() {
    for (const row of this.#rows) {
      const move = row.requireAni(0)
      move.OnAniDone = undefined
      move.stop()
      move.startAniEx([0, 0], 1, 0, MOVE_TICKS, EASE.brake)
    }
  }

  #addRow(firstSlot: number) {
    const { scale, alpha } = poseOf(firstSlot)
    const children = avatar(this.appEnv.cssLib, this.getShowUser())
    const row = this.box.appendNewChild({ scale, alpha, anis: [{ type: 'std' }], children })
    const move = row.requireAni(0)
    let slot = firstSlot
    const moveToNext = (pause: number) => {
      if (--slot < -LAST_VISIBLE - 1) {
        slot = LAST_VISIBLE
        row.setPos(poseOf(slot + 1).pos)
        row.requireItem<RoundUserBox>('Pic').setUser(this.getShowUser())
      }
      const pose = poseOf(slot)
      move.startAniEx(pose.pos, pose.scale, pose.alpha, MOVE_TICKS)
      move.setPause(pause)
    }
    move.OnAniDone = () => moveToNext(PAUSE_TICKS)
    moveToNext(0)
    return row
  }
}
