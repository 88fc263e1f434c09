import { StoryScreen } from '#pool/ixo/Pool/ui/story/storyScreen.ts'
import { openMap } from '../stages/fixture.ts'
import { type CueStroke, shootVOOf } from '../table/shotRun.ts'

/** The stage map, from which any stage can be started, locked or not. */
export async function openStories(Language = 'EN') {
  const app = await openMap({ properties: { Language } })
  const { h, map, wallet } = app
  const { appEnv } = h.page

  function showGroup(group: string) {
    map.showGroupById(group)
    h.until(() => map.gameStory?.codeName === group)
    return map.gameStory?.subGames ?? []
  }
  function start(group: string, code: string) {
    const stage = showGroup(group).find(({ codeName }) => codeName === code)
    if (!stage) throw new Error(`${group} has no stage ${code}`)
    wallet.updateCash(100)
    map.setHotStage(stage.stageIdx)
    h.until(() => stage.gameInfo)
    map.startStage(false)
    h.until(() => appEnv.getTopAppUI() instanceof StoryScreen && appEnv.curPmt !== appEnv.dlgWait, 10_000)
    const top = appEnv.getTopAppUI()
    if (!(top instanceof StoryScreen)) throw new Error(`${code} has no story screen`)
    const screen: StoryScreen = top
    const { ixo } = screen
    h.tick(2)
    return {
      stage,
      screen,
      ixo,
      /** What the character said last. */
      said: () => screen.uiBox.requireObj('TalkTxt').getText(),
      /** Waits for the player's turn, and plays until the shot has been judged. */
      shoot(stroke: CueStroke) {
        h.until(() => ixo.curState === ixo.stAim, 60_000)
        ixo.switchState(ixo.stShootRun, 1, shootVOOf(ixo, stroke))
        h.until(() => ixo.curState !== ixo.stShootRun, 60_000)
      },
      untilClosed: () => h.until(() => ixo.deadOut, 10_000),
    }
  }
  /** Answers the open dialog of a character with its first button. */
  function confirm() {
    h.until(() => appEnv.curPmt === appEnv.dlgTalk && !appEnv.dlgTalk.needAddBages, 20_000)
    h.tick(30)
    appEnv.dlgTalk.closeDlg(1)
    h.until(() => appEnv.curPmt !== appEnv.dlgTalk)
  }
  return { ...app, appEnv, showGroup, start, confirm }
}
