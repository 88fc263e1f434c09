import type { Say } from '#pool/txt/language.ts'
import { soloTalks } from '../soloTalks.ts'

/** What a character says at a coin table. `isStrict`: a lost cue ball ends the stage, and bombs have to be jumped. */
export function coinTableTalks(t: Say, isStrict: boolean) {
  const talks = soloTalks(t)
  if (!isStrict) return talks
  const practise = t(
    ['白球的控制还要多练习哦。', '用高杆或低杆，可以避免白球落袋。'],
    ['Your cue ball needs more practice.'],
    ['白球的控制還要多練習哦。', '用高桿或低桿，可以避免白球落袋。'],
  )
  const jump = t(
    '被炸弹挡住了？试试跳球吧。',
    'Blocked by bombs? Try a jump shot.',
    '被炸彈擋住了？試試跳球吧。',
  )
  return { ...talks, userFoulC: practise, userFoul: practise, userBomb: [...talks.userBomb, jump] }
}
