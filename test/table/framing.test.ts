/*
 * Opens each kind of table on a page of 1334 and one of 1624 units, aims the shot camera from
 * either end of the table, and checks once it has settled that every hole of the layout lands in
 * the free part of the page.
 */
import { expect, test } from 'vitest'
import { poolLayout, snookerLayout } from '#host/paint/scene/tableLayouts.ts'
import { lookAtTable } from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import { openTable } from './fixture.ts'

test.each([
  ['standard', 1334, poolLayout],
  ['standard', 1624, poolLayout],
  ['snooker', 1334, snookerLayout],
  ['snooker', 1624, snookerLayout],
] as const)('shots and pocket calls show all six pockets: %s table, page of %i', (kind, pageH, { holes }) => {
  const { game, scenes } = openTable(kind, pageH)
  const stage = game.getStage()
  for (const fromX of [20, 80]) {
    stage.setCurCamPos([fromX, 50, 20])
    lookAtTable({ gameEnv: { stage } })
    for (let i = 0; i < 900; i++) scenes.tick()
    for (const [x, y] of holes) {
      // space2Screen overwrites this array with shares of the page, so each hole needs a fresh
      // one.
      const point = [50 + x, 50 + y, 0]
      stage.getMajorView().getCamera().space2Screen(point)
      expect(Math.abs(point[0] - 0.5)).toBeLessThan(0.47)
      // The seats and ball bars end at 180.
      expect(point[1] * pageH).toBeGreaterThan(180)
      expect(point[1] * pageH).toBeLessThan(pageH - 100)
    }
  }
})
