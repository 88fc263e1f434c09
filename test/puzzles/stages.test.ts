/*
 * Walks through the story map in three languages and starts each stage whose mode is in the list
 * below, as a player would with the play button. Each game is left before the next one starts, so
 * leftovers of one would disturb the others or show in `h.traps`.
 */
import { expect, test } from 'vitest'
import { openMap } from '../stages/fixture.ts'
import { Puzzle } from './fixture.ts'

test.each(['CN', 'EN', 'TW'])(
  'every game without a cue starts from the map, and is left again, in %s',
  async Language => {
    const { h, map, wallet, tap } = await openMap({ properties: { Language } })
    const started: string[] = []
    for (const group of wallet.storyDefs.filter(({ codeName }) =>
      h.page.hasCode(`data/dlc/${codeName}_xs`),
    )) {
      map.showGroupById(group.codeName)
      h.tick(30)
      for (const stage of map.gameStory?.subGames ?? []) {
        stage.loadGameInfo(() => {}, h)
        const mode = stage.gameInfo?.mode ?? ''
        if (!['Puz', 'Pux', 'Dif', 'Tap', 'Grv'].includes(mode)) continue
        // Unlocking and paying in cash keep progress and price from blocking the start.
        stage.locked = 0
        wallet.updateCash(100)
        map.setHotStage(stage.stageIdx)
        h.tick(60)
        tap('BtnPlay')
        const game = Puzzle.begin(h, mode)
        expect(/\p{Script=Han}/u.test(game.screen.startVO.rule.info ?? '')).toBe(Language !== 'EN')
        game.leave()
        h.tick(30)
        started.push(stage.codeName)
      }
    }
    // Without this list a walk that skipped every stage would pass.
    expect(started).toEqual(
      expect.arrayContaining(['CTPuz_20', 'CTPux_1', 'CTDif_1', 'CTMaLi_0_1', 'CTTest_1']),
    )
    expect(h.traps).toEqual([])
  },
)
