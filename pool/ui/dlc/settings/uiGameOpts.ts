import { screen } from '../../app/screens.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { uiPadUIStd } from '../../frames/uiPadUIStd.ts'
import { switchGroup } from '../me/groups.ts'
import { backTitle, belowTitle } from './title.ts'

/** Sound and music. */
export class uiGameOpts extends uiPadUIStd {
  protected _createUI() {
    const { appEnv } = this
    const css = appEnv.cssLib
    const { uiSet, uiMineTab, uiMessageRmd } = css.txt
    const box = this.newBox({
      id: 'GameOpts',
      children: [
        switchGroup(css, 'Rows', belowTitle(css), [
          { id: 'Sound', text: uiMessageRmd.音效, icon: 'audio' },
          { id: 'Music', text: uiMessageRmd.音乐, icon: 'music' },
        ]),
        ...backTitle(css, uiSet.游戏设置, uiMineTab.设置, () => this.closeUI(1)),
      ],
    })
    const sound = box.requireItem<SwitchRow>('Sound')
    const music = box.requireItem<SwitchRow>('Music')
    sound.OnSwitch = on => appEnv.setGameSoundOpts(on)
    music.OnSwitch = on => appEnv.setGameMusicOpts(on)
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
