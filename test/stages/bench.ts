/*
 * Counts the listed stages that can be won, and times the stage map as it scrolls and as it starts
 * a stage. Each bench opens what it needs and returns rows of name, value and unit.
 */
import { open147Table } from '../snooker/fixture.ts'
import { playLine } from '../snooker/lines.ts'
import { openMap } from './fixture.ts'
import { isWon, listStages } from './stages.ts'

/**
 * Over all campaigns that the map offers. 147 stages have a solver and lines of their own; stages without an end cannot be
 * won.
 */
async function stagesWon() {
  const listed = await listStages()
  const stages = listed.filter(stage => !stage.isEndless)
  const snooker = await open147Table()
  // `playLine` gives null for a line that fails, which drops the stage from the count.
  const won = stages.filter(stage =>
    stage.info.mode === '147' ? playLine(snooker, stage.code) : isWon(stage),
  )
  const unchecked = stages.filter(({ solver, info }) => !solver && info.mode !== '147')
  return [
    { name: 'stages-won', value: won.length, unit: 'stages' },
    { name: 'stages-listed', value: stages.length, unit: 'stages' },
    { name: 'stages-endless', value: listed.length - stages.length, unit: 'stages' },
    { name: 'stages-without-solver', value: unchecked.length, unit: 'stages' },
  ]
}

async function stageMap() {
  const { h, map, tap, isAiming } = await openMap()
  const timed = (run: () => void) => {
    const start = performance.now()
    run()
    return performance.now() - start
  }
  const ticks = Array.from({ length: 600 }, (_, i) =>
    timed(() => {
      map.listBox.setShowPos(-60 * i, 1)
      h.tick()
      h.hud.picture()
    }),
  ).sort((a, b) => a - b)
  // The list goes back to its start and gets 30 ticks to settle, since `tap` aims at the button's
  // place on the page.
  map.listBox.setShowPos(0, 1)
  h.tick(30)
  const tapped = h.tqz.now()
  tap('BtnPlay')
  h.until(isAiming)
  // The ticks are sorted by now, so the middle entry is a median that a few slow ticks cannot
  // shift.
  return [
    { name: 'map-scroll', value: ticks[ticks.length / 2], unit: 'ms a tick' },
    { name: 'stage-start', value: h.tqz.now() - tapped, unit: 'ms of game time' },
  ]
}

export const benches = [stagesWon, stageMap]
