/*
 * Describes one row of the comment list: the author's picture, the names, the time, the text and a
 * delete button behind the row's edge. The text is measured first, because its height sets that of
 * the row, the body and the button alike.
 */
import type { ItemDesc, SwapBox } from '#host/hud/types.ts'
import type { Comment } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { label, onTap, smart } from '../../css/layers.ts'
import { GOLD, SAND, WHITE } from '../../css/style.ts'
import { ASIDE, sceneRow, textBlock, textLine } from '../../lists/rowParts.ts'
import { blockHeight, following, userButton } from './userParts.ts'

/**
 * The author's picture stands at `LEFT` - 48 = 148, the same x as the first liker in uiComments,
 * which keeps the column left of it free for the margin icon.
 */
const LEFT = 196
const RIGHT = 24
const TEXT_Y = 58
const TEXT = { size: 28 }
const NAME_SIZE = 26

/** The row of a comment. With `remove` it slides aside to its delete button. */
export function boxNoteCmtLine(
  appEnv: AppEnv,
  comment: Comment,
  tap: () => void,
  remove?: () => void,
): ItemDesc {
  const css = appEnv.cssLib
  const { users } = appEnv.data
  const w = css.scrW - LEFT - RIGHT
  const textH = blockHeight(appEnv, comment.text, w, TEXT)
  // A text 40 high gives a row of 58 + 40 + 22 = 120.
  const h = TEXT_Y + textH + 22
  const author = users.getUserInfo(comment.userId)
  // Empty for a comment that answers nobody, so the names and the list passed to `following` need
  // no case of their own.
  const addressed = comment.to ? [users.getUserInfo(comment.to)] : []
  const run = (t: string, color = GOLD) => ({ t, color, font_size: NAME_SIZE })
  // A function, so that each call of the callback below reads the user names as they are at that
  // moment.
  const names = () => [
    run(author.userName),
    ...addressed.flatMap(({ userName }) => [run(` ${css.txt.note.回复} `, SAND), run(userName)]),
  ]
  const body = [
    userButton(appEnv, [LEFT - 48, 52], 64, author),
    {
      ...textLine('Names', [LEFT, 34], w - 170, '', { size: NAME_SIZE, shrink: true }),
      ...following([author, ...addressed], item => item.setTextEx(names())),
    },
    textLine('', [`FW-${RIGHT + 160}`, 34], 160, appEnv.getLoginTimeText(comment.time), {
      ...ASIDE,
      shrink: true,
    }),
    textBlock('CmtText', [LEFT, TEXT_Y], w, textH, comment.text, TEXT),
  ]
  const deleteButton: ItemDesc = {
    type: 'key',
    id: 'BtnDel',
    w: 150,
    h,
    state_up: smart(
      { type: 'box', color: [0.62, 0.13, 0.1, 1] },
      label(css, 'mid', css.txt.note.删除, WHITE),
    ),
    ...(remove && onTap(remove)),
  }
  // `right_space` equals the width of the delete button, and the two must change together.
  return {
    type: 'swapbox',
    w: 'FW',
    h,
    right_space: 150,
    right_gap: 70,
    children: [sceneRow(h, body, tap), deleteButton],
    OnCreate(this: SwapBox) {
      // Without `remove` the button has no tap handler either, so the row must not slide.
      this.setSwapEnable(!!remove)
    },
  }
}
