import type { ItemDesc } from '#host/hud/types.ts'
import type { StoryGroup } from '#pool/data/story/dataOfflineGames.ts'
import { newMark } from '../../ui/entry/newMark.ts'
import { BAR, barLook, button, icon, image, label } from './layout.ts'

/** The campaign is unlocked, and the player has not opened it yet. */
export const isNewGroup = (group: StoryGroup, userLevel: number) =>
  !group.touched && group.unlock <= userLevel

/** A campaign in the list. A lock is only shown; it bars nobody. */
export function groupRow(group: StoryGroup, userLevel: number, onTap: () => void): ItemDesc {
  const { name: text, unlock } = group
  const open = [
    newMark([52, 0], 'HudNewMark', isNewGroup(group, userLevel)),
    label([96, 0], 'HudTitle', 'FW-130', 44, { text }),
  ]
  const locked = [
    icon([52, 0], 40, 40, image('img40_lock'), 'HudLock'),
    label([96, -16], 'HudTitleLock', 'FW-130', 32, { text, color: [1, 1, 1, 0.7] }),
    label([96, 22], 'HudLockInfo', 'FW-130', 20, { text: `Unlock at Level ${unlock}`, align_h: 2 }),
  ]
  return button(group.codeName, onTap, {
    pos: [0, BAR.h / 2],
    ...BAR,
    anchor_v: 1,
    state_up: barLook,
    children: unlock > userLevel ? locked : open,
  })
}
