/*
 * Describes the extra HUD items of a mini-game: a button for the top bar and two layers over the
 * page. MiniGameScreen appends both layers while they are hidden, and shows them later.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { GMXS } from '#pool/ui/css/style.ts'
import { fade } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

const CENTRED = { type: 'icon', pos: ['FW/2', 'FH/2'], w: 'FW', ...MID, ui_event: 0 } as const

/** A round button with the character's picture, for the top bar. */
export const userButton = (css: GameCss, tapped: () => void): ItemDesc => ({
  type: 'key',
  id: 'BoxUser',
  pos: [50, 50],
  w: 96,
  h: 96,
  ...MID,
  down_scale: 0.95,
  audio_down: 'audio/button2.wav',
  state_up: { type: 'image', spl: GMXS, image: 'btn_menu' },
  children: [{ ...css.boxUserR([0, -1], 'UserPic', 76), ui_event: 0 }],
  ...onTap(tapped),
})

/** Covers the page while the scene changes. */
export const COVER: ItemDesc = {
  ...CENTRED,
  id: 'CoverBox',
  h: 'FW*1386/640',
  display: 0,
  obj: { type: 'image', tex_url: 'ixo/Pool/images/cover.png' },
  anis: [fade(20, 0, 0, 2)],
}

/**
 * Names no video: MiniGameScreen opens one when a new best score is celebrated, and fades this
 * layer in only once the video has loaded.
 */
export const SCORE_FILM: ItemDesc = {
  ...CENTRED,
  id: 'HudScoreVideo',
  h: 'FW',
  display: 0,
  obj: { type: 'video', loop: 0, alpha: 1 },
  anis: [fade(10, 0, 0)],
}
