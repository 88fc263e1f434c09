import type { Page } from '#host/types.ts'
import { storyKey } from './place.ts'

const GROUP = 'ZUVOziv'

/** The player's best score in a stage, as this device remembers it; 0 for none. */
export const stageScore = (page: Pick<Page, 'getCookie'>, codeName: string) =>
  Math.max(Number.parseInt(page.getCookie(GROUP, storyKey(page, codeName)), 10) || 0, 0)
export const saveStageScore = (page: Page, codeName: string, score: number) =>
  page.setCookie(GROUP, storyKey(page, codeName), String(score), 0)
