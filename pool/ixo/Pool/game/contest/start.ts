import type { Flag } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { StartVO } from '../screen.ts'
import type { ContestRule } from './lgc_dpa.ts'

/** What a contest game, the replay of one, or practice starts with. */
export interface ContestStart extends StartVO {
  rule?: ContestRule
  /** The player watches a game of the list. */
  isVCR?: Flag
  /** The contest's room, which reloads when the game closes. */
  roomUI?: { loadInfo(): void }
}

export const practiceRule = ({ tqz }: Page, roundNum: number): ContestRule => ({
  aimAid: 2,
  roundSeed: Math.floor(tqz.random() * 65_536),
  roundNum,
})

/** The best practice score on this device. */
export const practiceBest = (page: Page) =>
  Math.max(Number.parseInt(page.getCookie('DPAGame', 'TopScore'), 10) || 0, 0)
export const setPracticeBest = (page: Page, score: number) =>
  page.setCookie('DPAGame', 'TopScore', String(score), 0)
