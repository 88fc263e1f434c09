/*
 * Shows two switches that act directly on the app's sound and music options. There is no save
 * step: each change goes to the setter at once, and the getters supply the state when the page is
 * built.
 */
import { screen } from '../../app/screens.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { groupRow, switchGroup } from '../me/groups.ts'

/** Sound and music. */
class uiGameOpts extends uiPadUIPage {
  protected _createUI() {
    const { appEnv, css } = this
    const { uiSet, uiMessageRmd } = this.txt
    const switches = switchGroup(css, 'Rows', 0, [
      { id: 'Sound', text: uiMessageRmd.音效, icon: 'audio' },
      { id: 'Music', text: uiMessageRmd.音乐, icon: 'music' },
    ])
    const box = this.newPage({ title: uiSet.游戏设置, rows: [groupRow(switches)] })
    // The rows can be looked up only after newPage has built them.
    const sound = box.requireItem<SwitchRow>('Sound')
    const music = box.requireItem<SwitchRow>('Music')
    sound.OnSwitch = on => appEnv.setGameSoundOpts(on)
    music.OnSwitch = on => appEnv.setGameMusicOpts(on)
    // The option is turned into 1 or 0, the form in which the switch takes its state.
    sound.setChecked(appEnv.getGameSoundOpts() ? 1 : 0)
    music.setChecked(appEnv.getGameMusicOpts() ? 1 : 0)
    return box
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiGameOpts: NoRecord
  }
}
export default screen('uiGameOpts', uiGameOpts)
