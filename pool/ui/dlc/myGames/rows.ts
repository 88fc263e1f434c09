/*
 * Describes the list rows for running games, finished games and invitations in either direction.
 * Each exported builder turns its record into a `Row`, and `gameRow` lays that out with the
 * opponent's portrait, name, time, details and buttons. Nothing is stored here: taps go to
 * callbacks handed in by the caller, and a changed record needs its row built again.
 */
import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import type { EndedGame, GameInvite, LiveGame } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { UserBox } from '../../css/boxes.ts'
import { centredButton, MID, onTap } from '../../css/layers.ts'
import { GOLD, IXOUI, SAND, WHITE } from '../../css/style.ts'
import type { Place } from '../../css/texts.ts'
import { ASIDE, NAME, NOTE, portrait, sceneRow, TEXT_X, textLine } from '../../lists/rowParts.ts'
import { followingUser } from '../players/contactRow.ts'

/**
 * The list passes this same height to its `LazyList`, so the spacing of the rows and their content
 * change together.
 */
export const ROW_H = 170
const PICTURE = 116
/** Middle of a row's upper line; `LOWER` is that of the lower one. */
const UPPER = 48
const LOWER = 116
/** Left edge of the details, right of the game's picture. */
const DETAIL_X = TEXT_X + 76
const TIME_W = 170
/**
 * With the gap of 8, neighbouring buttons stand 140 apart.
 */
const BUTTON_W = 132
/** Width that a finished game uncovers when it slides aside. */
const SIDE_W = 160
const URGENT: Color = [1, 0.45, 0.38, 1]
const OK = 1
const CANCEL = 2

interface Action {
  id: string
  text: string
  style: typeof OK | typeof CANCEL
  onTap(): void
}
/**
 * What the kinds of row have in common; `gameRow` needs nothing else about the record.
 */
interface Row {
  opponent: string
  mode: string
  time: number
  isMarked: boolean
  details: readonly ItemDesc[]
  /** The buttons of the row, from right to left. */
  actions: readonly Action[]
  /** Called for a tap on the row itself. */
  onTap?(): void
  /**
   * Turns off the action buttons only; the portrait still opens the user card.
   */
  isDisabled?: boolean
}

/**
 * Takes the left edge `x`, but the icon is placed by its middle, hence the added half width: a 50
 * wide sign at x = 200 gets its middle at 225.
 */
const sign = (x: number, w: number, h: number, spl: string, image: string): ItemDesc => ({
  type: 'icon',
  pos: [x + w / 2, LOWER],
  w,
  h,
  ...MID,
  obj: { type: 'image', spl, image },
})
const button = ({ cssLib }: AppEnv, pos: Place, action: Action): ItemDesc => ({
  css: cssLib.stdBtnXS(pos, action.id, action.style, BUTTON_W, 74, action.text, WHITE, 28),
  ...onTap(action.onTap),
})

/**
 * `opponent` is a user id, resolved here through the users data. The name's width ends where the
 * time begins, so the two can't overlap.
 */
function gameRow(
  appEnv: AppEnv,
  { opponent, mode, time, isMarked, details, actions, onTap: tap, isDisabled }: Row,
): ItemDesc {
  const { cssLib: css, data } = appEnv
  const user = data.users.getUserInfo(opponent)
  const timeX = css.scrW - TIME_W - 26
  // Middle of button `i`, counted from the right edge. On a screen 750 wide, button 0 is centred
  // at 660 and button 1 at 520.
  const buttonX = (i: number) => css.scrW - 24 - BUTTON_W / 2 - i * (BUTTON_W + 8)
  return {
    css: sceneRow(
      ROW_H,
      [
        {
          ...centredButton([86, ROW_H / 2], 'BtnUser', PICTURE, PICTURE),
          down_scale: 0.95,
          audio_down: 'audio/button2.wav',
          children: [portrait(css, [0, 0], PICTURE, user)],
          ...onTap(() => appEnv.showUserCard(user)),
        },
        followingUser(user, () => [
          textLine('TextName', [TEXT_X, UPPER], timeX - TEXT_X, user.userName, NAME),
        ]),
        textLine('TextState', [timeX, UPPER], TIME_W, appEnv.getTimeText(time), { ...ASIDE, shrink: true }),
        css.boxIXOPic([TEXT_X, LOWER - 32], 'GamePic', 64, 'Pool', mode),
        ...details,
        ...actions.map((action, i) => ({
          ...button(appEnv, [buttonX(i), LOWER], action),
          enable: !isDisabled,
        })),
      ],
      tap,
    ),
    // The mark is set on the live portrait item, which can be looked up only once the row has been
    // created from this description.
    OnCreate(this: Item) {
      if (isMarked) this.requireItem<UserBox>('Pic').showMark()
    },
  }
}

/** The row of a running game, which says whose turn it is. */
export function boxGameLine(appEnv: AppEnv, game: LiveGame, enter: () => void): ItemDesc {
  const { gameInfo } = appEnv.cssLib.txt
  const isMyTurn = game.curUser === appEnv.data.main.userId
  // The player's own turn marks the row even without news. In the note below it also takes
  // precedence over the text about an update.
  const isMarked = isMyTurn || !!game.isNew
  const note = isMyTurn ? gameInfo.等待您的行动 : game.isNew ? gameInfo.游戏有更新 : gameInfo.等待对方
  const style = { ...NOTE, color: isMarked ? URGENT : SAND, shrink: true }
  // The spread supplies opponent, mode and time. The note stops 170 short of the right edge, which
  // leaves 14 units before the button, whose left edge is 156 from it.
  return gameRow(appEnv, {
    ...game,
    isMarked,
    details: [textLine('TextNote', [DETAIL_X, LOWER], appEnv.cssLib.scrW - DETAIL_X - 170, note, style)],
    actions: [{ id: 'BtnEnter', text: gameInfo.进入, style: OK, onTap: enter }],
  })
}

/** The row of a finished game. A tap opens it; it slides aside for its delete button. */
export function boxOverGame(
  appEnv: AppEnv,
  game: EndedGame,
  enter: () => void,
  remove: () => void,
): ItemDesc {
  const { txt } = appEnv.cssLib
  const hasWon = game.winner === appEnv.data.main.userId
  // A winner who is neither of the two players means a draw, and the row then shows no sign.
  const isDraw = !hasWon && game.winner !== game.opponent
  const details = isDraw ? [] : [sign(DETAIL_X, 49, 42, txt.uiTxtSpl, hasWon ? 'img_win' : 'img_lose')]
  const action = { id: 'BtnDel', text: txt.gameInfo.删除, style: CANCEL, onTap: remove } as const
  // The game's row comes first and the delete button's panel second, as wide as `right_space`. The
  // button is centred in that panel: 132 of 160 units leaves 14 on either side.
  return {
    type: 'swapbox',
    w: 'FW',
    h: ROW_H,
    right_space: SIDE_W,
    right_gap: 70,
    children: [
      gameRow(appEnv, { ...game, isMarked: !!game.isNew, details, actions: [], onTap: enter }),
      { w: SIDE_W, h: ROW_H, children: [button(appEnv, [SIDE_W / 2, ROW_H / 2], action)] },
    ],
  }
}

/**
 * The arrow tells the direction of the invitation. The stake follows only for a positive
 * `bidChip`; at 0 the arrow stands alone.
 */
function inviteDetails({ bidChip }: GameInvite, arrow: string, bid: string): ItemDesc[] {
  // The parts are laid out by hand from `DETAIL_X`: arrow 0 to 50, bid icon 60 to 92, number 98 to
  // 160, chip 164 to 196. Widening one means moving those after it.
  const stake = [
    sign(DETAIL_X + 60, 32, 32, IXOUI, bid),
    textLine('HudBidChip', [DETAIL_X + 98, LOWER], 62, String(bidChip), {
      ...NOTE,
      color: GOLD,
      shrink: true,
      align: 1,
    }),
    sign(DETAIL_X + 164, 32, 32, IXOUI, 'img_chip_32'),
  ]
  return [sign(DETAIL_X, 50, 40, IXOUI, arrow), ...(bidChip > 0 ? stake : [])]
}

/**
 * The opponent is the sender. Since actions run from right to left, the reject button stands at
 * the edge and the accept button to its left.
 */
export function boxInviteIn(
  appEnv: AppEnv,
  invite: GameInvite,
  isAnswered: boolean,
  accept: () => void,
  reject: () => void,
): ItemDesc {
  const { chat } = appEnv.cssLib.txt
  return gameRow(appEnv, {
    opponent: invite.frm,
    mode: invite.rule.mode,
    time: invite.time,
    isMarked: !!invite.isNew,
    isDisabled: isAnswered,
    details: inviteDetails(invite, 'img_invite_in', 'icon_64_gem'),
    actions: [
      { id: 'BtnReject', text: chat.拒绝, style: CANCEL, onTap: reject },
      { id: 'BtnAccept', text: chat.接受, style: OK, onTap: accept },
    ],
  })
}

/**
 * The opponent is the receiver here. The row is never marked as new, and its one action withdraws
 * the invitation.
 */
export function boxInviteOut(
  appEnv: AppEnv,
  invite: GameInvite,
  isAnswered: boolean,
  cancel: () => void,
): ItemDesc {
  return gameRow(appEnv, {
    opponent: invite.to,
    mode: invite.rule.mode,
    time: invite.time,
    isMarked: false,
    isDisabled: isAnswered,
    details: inviteDetails(invite, 'img_invite_out', 'img_gift_32'),
    actions: [{ id: 'BtnCancel', text: appEnv.cssLib.txt.取消, style: CANCEL, onTap: cancel }],
  })
}
