import type { ItemDesc } from '#host/hud/types.ts'
import { hostUser, isHost } from '#pool/data/dlc/characters/cast.ts'
import type { StoryGroup } from '#pool/data/story/dataOfflineGames.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { portrait } from '#pool/ui/lists/rowParts.ts'
import { newMark } from '../../ui/entry/newMark.ts'
import { button, icon, image, label } from './layout.ts'

const ROW_H = 130
/** Middle of the picture, and left edge of the name. */
const PICTURE_X = 84
const NAME_X = 164
const FACE = 96
/** Icons of the campaigns without a character. All others show his picture. */
const BALLS: Readonly<Partial<Record<string, string>>> = {
  ZellLife: 'icon_rookie',
  ZellAdvance: 'icon_advance',
  ZellFancy: 'icon_fancy',
  Zell147: 'icon_snk',
  Zell147King: 'icon_king147',
  ZellGame: 'icon_challengers',
  ZellMatch: 'icon_allcomers',
  ZellMini: 'icon_minigames',
}

/** Whether a campaign is unlocked and the player has not opened it yet. */
export const isNewGroup = (group: StoryGroup, userLevel: number) =>
  !group.touched && group.unlock <= userLevel

function picture({ page, cssLib }: AppEnv, codeName: string): ItemDesc {
  const pos = [PICTURE_X, 0]
  const character = codeName.replace(/^Zell/, '')
  if (isHost(character)) return portrait(cssLib, pos, FACE, hostUser(page, character))
  return icon(pos, 122, 116, image(BALLS[codeName] ?? 'icon_8ball'))
}

/** A campaign in the list. The lock is only a picture: a locked campaign can be opened, too. */
export function groupRow(appEnv: AppEnv, group: StoryGroup, onTap: () => void): ItemDesc {
  const { name: text, unlock, codeName } = group
  const { userLevel } = appEnv.data.main
  const w = `FW-${NAME_X + 24}`
  const open = [
    newMark([PICTURE_X, 0], 'HudNewMark', isNewGroup(group, userLevel), { size: 100, growth: 1.3 }),
    picture(appEnv, codeName),
    label([NAME_X, 0], 'HudTitle', w, 46, { text }),
  ]
  const locked = [
    icon([PICTURE_X, 0], 40, 40, image('img40_lock'), 'HudLock'),
    label([NAME_X, -16], 'HudTitleLock', w, 32, { text, color: [1, 1, 1, 0.7] }),
    label([NAME_X, 22], 'HudLockInfo', w, 20, { text: `Unlock at Level ${unlock}` }),
  ]
  const hairline = icon(['FW/2', ROW_H / 2 - 2], 'FW', 4, image('img_line_r'))
  return button(codeName, onTap, {
    pos: [0, ROW_H / 2],
    w: 'FW',
    h: ROW_H,
    anchor_v: 1,
    children: [hairline, ...(unlock > userLevel ? locked : open)],
  })
}
