import { saveStageScore, stageScore } from '#pool/data/story/scores.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'

const GROUP = 'ZUVOziv'
/** Cookie with the best score on this device, whoever reached it. With a user id behind it, that player's best score. */
const TOP_SCORE = 'TopScore'

const read = ({ page }: AppEnv, key: string) =>
  Math.max(Number.parseInt(page.getCookie(GROUP, key), 10) || 0, 0)
const write = ({ page }: AppEnv, key: string, score: number) => page.setCookie(GROUP, key, String(score), 0)

/** The best score before a game, and 1 if the game has beaten it. */
export interface BestScore {
  hiScore: number
  getHiScore: 0 | 1
}

/** Stores the score of a stage. The best score is sent even if it is not new, since an earlier upload may have failed. */
export function keepStageScore(appEnv: AppEnv, game: string, score: number): BestScore {
  const hiScore = stageScore(appEnv.page, game)
  const best = Math.max(score, hiScore)
  if (score > hiScore) saveStageScore(appEnv.page, game, score)
  if (best > 0) appEnv.data.ixos.Pool.NT_SetOfflineScore(game, best, 0)
  return { hiScore, getHiScore: score > hiScore ? 1 : 0 }
}

const ownKey = ({ data }: AppEnv) => `${TOP_SCORE}${data.main.userId ?? ''}`

/** The best score in the quick challenge. Device and profile are both updated to the higher one. */
export function syncQuickBest(appEnv: AppEnv): number {
  const { userInfo, userId } = appEnv.data.main
  const [profile, own] = [userInfo?.quickHiScore ?? 0, read(appEnv, ownKey(appEnv))]
  if (profile > own) write(appEnv, ownKey(appEnv), profile)
  else if (own > profile && userInfo && userId) appEnv.data.editUserInfo.NTSetUserInfo({ quickHiScore: own })
  sendQuickTime(appEnv)
  // The best score of another player on this device is shown, but never uploaded.
  return Math.max(profile, own || read(appEnv, TOP_SCORE))
}

export function keepQuickScore(appEnv: AppEnv, score: number): BestScore {
  const { main, editUserInfo } = appEnv.data
  // The player may have logged in during the game.
  const hiScore = Math.max(read(appEnv, ownKey(appEnv)), main.userInfo?.quickHiScore ?? 0)
  if (score <= hiScore) return { hiScore, getHiScore: 0 }
  for (const key of [ownKey(appEnv), TOP_SCORE]) write(appEnv, key, score)
  if (main.userInfo) {
    main.userInfo.quickHiScore = score
    editUserInfo.NTSetUserInfo({ quickHiScore: score })
  }
  return { hiScore, getHiScore: 1 }
}

/** Least time that earns a medal, seconds. */
const MEDAL_TIME = 30

/** Sends the seconds that were left in a quick challenge. If that fails, they are sent with the next call. */
export function sendQuickTime(appEnv: AppEnv, seconds = 0) {
  const { main, editUserInfo } = appEnv.data
  const key = `UnsentTime${main.userId}`
  const quickTime = Math.max(seconds, read(appEnv, key))
  if (!main.userId || quickTime < MEDAL_TIME) return
  write(appEnv, key, 0)
  const sent = (result: string) => result === 'Done' || write(appEnv, key, quickTime)
  editUserInfo.NTSetUserInfo({ quickTime }, sent, appEnv)
}

/** The best score of the older time attack. It stays on this device. */
export const topScore = (appEnv: AppEnv) => read(appEnv, TOP_SCORE)
export function keepTopScore(appEnv: AppEnv, score: number) {
  if (score > topScore(appEnv)) write(appEnv, TOP_SCORE, score)
}
