/*
 * Builds the bubble contents for invitations, game news and gifts. Each exported function picks a
 * picture, buttons and a tap for one line, and `card` places them and returns the total size with
 * the children. No state is kept here: a changed line is shown by building its content again, so
 * everything is read from the line at that moment. Taps on invitations and games go to `ui.games`,
 * while a gift's button opens the gift list directly.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { textIn } from '#pool/txt/language.ts'
import { MID, onTap } from '../../css/layers.ts'
import { IXOUI } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { textLine } from '../../lists/rowParts.ts'
import { type Content, contentWidth, inkOf, paragraph, type Said } from './bubble.ts'

const PICTURE = 100
const SPACE = 18
const BUTTON = { w: 150, h: 84 }
const BID_H = 44

const sprite = (image: string, pos: number[], size: number): ItemDesc => ({
  type: 'icon',
  pos,
  w: size,
  h: size,
  obj: { type: 'image', spl: IXOUI, image },
})
const gamePicture = ({ ui, line }: Said, size: number) =>
  ui.appEnv.cssLib.boxIXOPic([0, 0], 'GamePic', size, 'Pool', line.rule?.mode)

/** A picture with the line's text beside it; below the text stand a bid, buttons and a hint. */
function card(said: Said, picture: ItemDesc, size: number, buttons: ItemDesc[] = [], hint = ''): Content {
  // The words of `gameMsg` win, and the line's own text is used only when they come out empty.
  const { ui, line, isOwn } = said
  const { appEnv } = ui
  const { txt } = appEnv.cssLib
  const x = size + SPACE
  const maxW = contentWidth(appEnv) - x
  const words = textIn(txt.gameMsg, line.gameMsg ?? '') || (line.text ?? '')
  const text = paragraph(appEnv, 'Text', words, maxW, inkOf(isOwn, 28))
  // The bid takes up room only when there are buttons too, so your own gift or a game result never
  // shows one.
  const hasBid = !!line.bidChip && buttons.length > 0
  // With buttons the text starts near the top. Otherwise it is centred on the picture, so a text
  // 40 high beside a picture of 100 starts at 30. The maximum with 0 keeps a taller text from
  // starting above the bubble.
  const children = [picture, text.at(x, buttons.length ? 2 : Math.max(0, (size - text.h) / 2))]
  // Two buttons need 300, so a short text still gets a bubble wide enough for them.
  let w = Math.max(text.w, buttons.length * BUTTON.w, hasBid ? 220 : 0)
  let y = text.h
  if (hasBid) {
    const bid = textLine('Bid', [x + 40, y + 24], 180, txt.chat.赠送(line.bidChip ?? 0), inkOf(isOwn, 24))
    children.push(sprite('img_chip_32', [x, y + 8], 32), bid)
    y += BID_H
  }
  // `y` is the foot of what has been placed so far. Each block is placed from it and then adds its
  // own height, so the order of these steps is the order on the screen.
  const buttonY = y + 8 + BUTTON.h / 2
  children.push(...buttons.map((css, i) => ({ css, pos: [x - 5 + BUTTON.w * (i + 0.5), buttonY] })))
  if (buttons.length) y += BUTTON.h + 4
  if (hint) {
    const note = paragraph(appEnv, 'Hint', hint, maxW, inkOf(isOwn, 22))
    children.push({ ...note.at(x, y + 8), alpha: 0.8 })
    w = Math.max(w, note.w)
    y += note.h + 8
  }
  // A short text must not cut off the picture, hence the larger of both heights.
  return { w: x + w, h: Math.max(size, y), children }
}

export function inviteContent(said: Said): Content {
  const { ui, line, isOwn } = said
  const { cssLib: css, data } = ui.appEnv
  // A disabled line keeps its buttons, dimmed and dead, so the bubble doesn't lose their height
  // when the invitation is settled.
  const button = (id: 'BtnAccept' | 'BtnReject' | 'BtnCancel', tap: () => void): ItemDesc => {
    const isYes = id === 'BtnAccept'
    return {
      css: isYes ? css.stdBtnSure([0, 0], id, BUTTON.w, '') : css.stdBtnCancel([0, 0], id, BUTTON.w, ''),
      enable: line.disabled ? 0 : 1,
      children: [
        { ...sprite(isYes ? 'icn_ok' : 'icn_cancel', [0, 0], 40), ...MID, alpha: line.disabled ? 0.4 : 1 },
      ],
      ...onTap(tap),
    }
  }
  const { games } = ui
  const buttons = isOwn
    ? [button('BtnCancel', () => games.cancelInvite(line))]
    : [
        button('BtnAccept', () => games.acceptInvite(line)),
        button('BtnReject', () => games.rejectInvite(line)),
      ]
  // The hint names the other player, and goes once the line is disabled.
  const waits = isOwn && !line.disabled
  const hint = waits ? css.txt.tips.对战邀请提示(data.users.getUserInfo(ui.remoteUserId).userName) : ''
  return card(said, gamePicture(said, PICTURE), PICTURE, buttons, hint)
}

export function gameInfoContent(said: Said): Content {
  // A missing round counts as 0. Without both `ixo` and `gameId` the content gets no tap.
  const { gameId, ixo, round = 0 } = said.line
  const content = card(said, gamePicture(said, 64), 64)
  return ixo && gameId ? { ...content, tap: () => said.ui.games.enterGame(gameId, round) } : content
}

export function giftContent(said: Said): Content {
  const { appEnv } = said.ui
  const { cssLib: css } = appEnv
  const view = {
    css: css.stdBtnSure([0, 0], 'BtnView', BUTTON.w, css.txt.查看),
    ...onTap(() => appEnv.showUI('ui', 'uiUserGifts', uiPadFrmStack)),
  }
  return card(said, sprite('icon_100_gem', [0, 0], PICTURE), PICTURE, said.isOwn ? [] : [view])
}
