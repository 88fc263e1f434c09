/*
 * Lets a player add text to a round and posts both as a note. The round comes in as `noteVO` and
 * is only read: `_createUI` lays out the page with `#match` as its picture of the round, and
 * `send` copies the round into the posted record. The answer to the post goes to the inherited
 * `OnPostDone`.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { ROUND_FONT } from '../../css/style.ts'
import { NOTE, portrait, textLine } from '../../lists/rowParts.ts'
import { MARGIN, PostScreen } from './postScreen.ts'

interface SharedRound {
  ixo: string
  mode?: string
  users: readonly string[]
  /** Index of the round, from 0. */
  round: number
  gameId: string
}

/** Shares a round of an online game as a note. */
class uiPostGameNote extends PostScreen {
  constructor(
    appEnv: AppEnv,
    readonly noteVO: SharedRound,
  ) {
    super(appEnv)
  }
  protected _createUI() {
    const { gameInfo, 取消 } = this.txt
    const caption = textLine('', [MARGIN + 12, 36], 'FW-72', gameInfo.这局评价, NOTE)
    return this.newPage({
      title: gameInfo.分享游戏,
      left: { id: 'BtnCancel', text: 取消, onTap: () => this.closeUI() },
      right: this.postButton(gameInfo.分享),
      rows: [
        { w: 'FW', h: 60, children: [caption] },
        this.textField(96, { text: gameInfo.一场游戏, align_v: 1 }),
        this.#match(),
      ],
    })
  }
  #match(): ItemDesc {
    const { css } = this
    const { ixo, mode, users } = this.noteVO
    // With a single user both sides show him: `['a']` gives 'a' and 'a'. An empty list gives two
    // empty ids.
    const [first = '', second = first] = users
    const player = (id: string, x: string) =>
      portrait(css, [x, 120], 150, this.appEnv.data.users.getUserInfo(id))
    const versus = { size: 64, font: ROUND_FONT, color: [0.93, 0.27, 0.2, 1], align: 1 } as const
    return {
      w: 'FW',
      h: 420,
      children: [
        player(first, 'FW/2-170'),
        player(second, 'FW/2+170'),
        textLine('', ['FW/2-80', 120], 160, 'VS', versus),
        css.boxIXOPic(['FW/2-80', 230], 'GamePic', 160, ixo, mode),
      ],
    }
  }

  protected send(text: string) {
    const { noteVO } = this
    // The order of the keys matters: `ixo` stands after the spread and so replaces the round's own
    // value, while `mode`, `round` and `gameId` go through unchanged.
    this.appEnv.data.note.NT_PostGameNote(
      { ...noteVO, ixo: 'Pool', users: [...noteVO.users], text },
      this.OnPostDone,
      this,
    )
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiPostGameNote: SharedRound
  }
}
export default screen('uiPostGameNote', uiPostGameNote)
