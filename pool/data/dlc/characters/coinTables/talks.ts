import type { Say } from '#pool/txt/language.ts'
import { endTalks } from '../cast.ts'

/** What a character says at a coin table. `isStrict`: a lost cue ball ends the stage, and bombs have to be jumped. */
export function coinTableTalks(t: Say, isStrict: boolean) {
  const useSpin = t('用高杆或低杆，可以避免白球落袋。', '', '用高桿或低桿，可以避免白球落袋。')
  const bomb = t(
    '碰到炸弹算犯规，要扣分哦。',
    'Touching a bomb is a foul and costs points.',
    '碰到炸彈算犯規，要扣分哦。',
  )
  const talks = {
    ...endTalks(t),
    userTurnC: [
      t(
        '可惜，没有进球，这一杆的金币不算。',
        "What a pity! Without a pot the coins don't count.",
        '可惜，沒有進球，這一桿的金幣不算。',
      ),
    ],
    userTurn: [
      t(
        '不能连续进球，就拿不到高分哦。',
        'No high score without pots in a row.',
        '不能連續進球，就拿不到高分哦。',
      ),
      t(
        '掌握好力度，连续进球才有高分。',
        'Mind your power, and pot them in a row.',
        '掌握好力度，連續進球才有高分。',
      ),
    ],
    userDrop: [
      t('好球！连续进球有额外奖励。', 'Good shot! Pots in a row earn a bonus.', '好球！連續進球有額外獎勵。'),
      t('这一杆真漂亮！', 'What a fine pot!', '這一桿真漂亮！'),
    ],
    userFoulC: [
      t(
        `白球落袋要扣分，金币也不算。${useSpin}`,
        "A potted cue ball costs points, and the coins don't count.",
        `白球落袋要扣分，金幣也不算。${useSpin}`,
      ),
    ],
    userFoul: t(
      ['白球落袋后可以重新摆放，不过要扣分。', `白球落袋要扣分。${useSpin}`],
      ['A potted cue ball is a foul and costs points.'],
      ['白球落袋後可以重新擺放，不過要扣分。', `白球落袋要扣分。${useSpin}`],
    ),
    userBomb: [bomb],
  }
  if (!isStrict) return talks
  const practise = t(
    ['白球的控制还要多练习哦。', useSpin],
    ['Your cue ball needs more practice.'],
    ['白球的控制還要多練習哦。', useSpin],
  )
  const jump = t(
    '被炸弹挡住了？试试跳球吧。',
    'Blocked by bombs? Try a jump shot.',
    '被炸彈擋住了？試試跳球吧。',
  )
  return { ...talks, userFoulC: practise, userFoul: practise, userBomb: [bomb, jump] }
}
