/*
 * Builds the descriptions of gift rows and of the parts they share, and puts expiry times and gift
 * contents into words. The functions keep no state: they turn a gift, the texts and the current
 * time into items, and the caller draws these and supplies what a tap does. Because the time is
 * read when a row is built, its wording and its button stay as they were until the row is built
 * again.
 */
import type { DrawableDesc, ItemDesc } from '#host/hud/types.ts'
import { DAY, HOUR, MINUTE } from '#pool/data/time.ts'
import type { AppTexts } from '#pool/txt/app.ts'
import { formatIn, textIn } from '#pool/txt/language.ts'
import type { Gift } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { CssLib } from '../../css/app_css.ts'
import { centredButton, label, MID, onTap, slices, smart } from '../../css/layers.ts'
import { GOLD, IXOUI, SAND, UI, UIXS } from '../../css/style.ts'
import { ASIDE, NAME, portrait, sceneRow, TEXT_X, textLine } from '../../lists/rowParts.ts'

/**
 * A kind that is missing and a kind with the amount 0 are treated alike: neither gets a badge.
 */
export type Rewards = Partial<Record<'cash' | 'chip' | 'gem' | 'quorl', number>>
/**
 * The gift type for which a tap on the portrait opens the sender's card and the details name the
 * sender.
 */
const FROM_PLAYER = 1
export const SIGN_IN = 7
/**
 * Counted over the kinds that are present, so there are no gaps: with only cash and gems, the gems
 * stand at x + 150. An icon of 48, a gap of 6 and a text of 90 take up 144 of it.
 */
const REWARD_STEP = 150
/** Middle of a row's title. */
const TITLE_Y = 48
/** Middle of the rewards and the button in a row. */
export const LOWER_Y = 108

/** The amber button at the right end of a row. */
export function claimButton(
  css: CssLib,
  y: number,
  id: string,
  text: string,
  tap: () => void,
  enable = true,
): ItemDesc {
  // Both states share one drawing; the disabled one is greyed and has its background and text at
  // an alpha of 0.4.
  const face = (alpha: number, shader?: string) =>
    smart(
      slices(UIXS, 'img_dpaview_bg', [34, 0, 34, 0], { shader, color: [1, 1, 1, alpha] }),
      label(css, 'mid', text, [1, 1, 1, alpha], { smtx: 18, smtw: 'FW-36', smty: -2, style: 'b' }),
    )
  return {
    ...centredButton(['FW-104', y], id, 160, 69),
    enable,
    down_scale: 0.95,
    audio_down: 'audio/button4.wav',
    state_up: face(1),
    state_disabled: face(0.4, 'shader://ImageGray'),
    ...onTap(tap),
  }
}

/** An icon and an amount for each kind of reward. */
export const rewardBadges = (rewards: Rewards, x: number, y: number): ItemDesc[] =>
  (['cash', 'chip', 'gem', 'quorl'] as const)
    .filter(kind => rewards[kind])
    .flatMap((kind, i) => [
      {
        type: 'icon',
        pos: [x + i * REWARD_STEP, y - 24],
        w: 48,
        h: 48,
        obj: { type: 'image', spl: UIXS, image: `img64_${kind}` },
      },
      textLine(kind, [x + i * REWARD_STEP + 54, y], 90, String(rewards[kind]), {
        ...NAME,
        size: 30,
        color: GOLD,
        shrink: true,
      }),
    ])

/** A countdown at the top right of a row. */
export const countdown = (prefix: string, time: number): ItemDesc => ({
  type: 'icon',
  id: 'Countdown',
  pos: ['FW-306', TITLE_Y - 22],
  w: 280,
  h: 36,
  obj: {
    type: 'timetext',
    time_mode: 1,
    prefix,
    time: Math.max(0, time),
    color: SAND,
    font_size: 24,
    align_h: 2,
    align_v: 1,
  },
})
/**
 * The text shrinks to fit w. Rows with more free space beside the title pass a larger width than
 * the default.
 */
export const rowTitle = (text: string, w = 270) =>
  textLine('Title', [TEXT_X, TITLE_Y], w, text, { ...NAME, size: 36, shrink: true })

/** A sprite on a dark disc, in the place of a picture. */
export function rowIcon(spl: string, image: string): ItemDesc {
  const sprite = (size: number, obj: DrawableDesc): ItemDesc => ({
    type: 'icon',
    w: size,
    h: size,
    ...MID,
    obj,
  })
  // Comes first among the children, so that the sprite is drawn on top of it.
  const disc = sprite(140, { type: 'image', spl: IXOUI, image: 'icon_120_empty' })
  return {
    pos: [86, 80],
    w: 140,
    h: 140,
    ...MID,
    children: [disc, sprite(80, { type: 'image', spl, image })],
  }
}

/**
 * A tap on the row itself leads to details. The button leads to details for a flagged gift and to
 * claim for others, including expired ones, where it reads 清除; telling the two cases apart is left
 * to claim.
 */
interface GiftActions {
  details(): void
  claim(): void
}
/** The row of a gift that the server holds for the player. */
export function boxGiftLine(appEnv: AppEnv, gift: Gift, { details, claim }: GiftActions): ItemDesc {
  const { cssLib: css, data, page } = appEnv
  const { gift: txt } = css.txt
  // Zero or negative once the gift has expired.
  const left = gift.endtime - page.tqz.now()
  const sender = gift.userId ? data.users.getUserInfo(gift.userId) : null
  // Rewards of the same kind are added up, so 5 gems and 3 gems make one badge of 8.
  const sums: Rewards = {}
  for (const { type, num } of gift.rewards) sums[type] = (sums[type] ?? 0) + num
  // With a sender the portrait is shown, though its tap does something only for a gift from a
  // player. Without one, type 0 gets the system icon and other types the general gift icon.
  const picture = sender
    ? {
        ...centredButton([86, 80], 'Sender', 130, 130),
        children: [portrait(css, [0, 0], 116, sender)],
        ...onTap(() => gift.type === FROM_PLAYER && appEnv.showUserCard(sender)),
      }
    : rowIcon(UI, gift.type ? 'bdys_gift' : 'sys_gift')
  const children = [
    picture,
    rowTitle(textIn(txt, gift.title), 360),
    ...rewardBadges(sums, TEXT_X, LOWER_Y),
    textLine('Expiry', ['FW-206', TITLE_Y - 4], 180, expiryText(css.txt, left), ASIDE),
    gift.flag
      ? claimButton(css, LOWER_Y, 'BtnDetails', txt.详情, details)
      : claimButton(css, LOWER_Y, 'BtnGet', left > 0 ? txt.领取 : txt.清除, claim),
  ]
  return sceneRow(css.cntctBoxH, children, details)
}

/** The row that leads to the sign-in calendar. */
export const boxDailySignGiftLine = (css: CssLib, gift: Gift, open: () => void): ItemDesc =>
  sceneRow(css.cntctBoxH, [
    rowIcon(UI, 'sys_gift'),
    { ...rowTitle(textIn(css.txt.gift, gift.title), 360), pos: [TEXT_X, 80] },
    claimButton(css, 80, 'BtnGet', css.txt.gift.领取, open),
  ])

export function expiryText({ gift: txt }: AppTexts, left: number) {
  // Strictly more than a day, so 25 hours read as one day but exactly 24 hours fall through to the
  // hours. Values are rounded down: 47 hours are still one day.
  if (left > DAY) return txt.x天后过期(Math.floor(left / DAY))
  // Here the border belongs to the larger unit: exactly one hour is told as an hour, not as 60
  // minutes.
  if (left >= HOUR) return txt.x小时后过期(Math.floor(left / HOUR))
  if (left > MINUTE) return txt.x分钟后过期(Math.floor(left / MINUTE))
  return left > 0 ? txt.即将过期 : txt.已过期
}

/** Describes in words what a gift holds, and why the player gets it. */
export function detailsText({ cssLib, data }: AppEnv, { type, userId, rewards, infoEx }: Gift) {
  const { giftInfo } = cssLib.txt
  if (type === FROM_PLAYER) {
    const name = userId ? data.users.getUserInfo(userId).userName : ''
    return giftInfo.x送你(name) + rewards.map(reward => giftInfo.n个x(reward.num, reward.type)).join('')
  }
  // The shape of infoEx is not fixed, so the code is read only from an object that has one.
  const code = infoEx && typeof infoEx === 'object' && 'code' in infoEx ? String(infoEx.code) : ''
  // Each reward can name a text of its own by its code, apart from the text that the gift's code
  // selects for the opening.
  const lines = rewards.map(reward =>
    formatIn(giftInfo, reward.code ?? '')(reward.type, reward.num, reward.ex),
  )
  return (formatIn(giftInfo, code)(infoEx) + lines.join('')).trim()
}
