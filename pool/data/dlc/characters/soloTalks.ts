import type { Say } from '#pool/txt/language.ts'
import { endTalks } from './cast.ts'

/** What a character says to a player who is alone at a table with coins. */
export const soloTalks = (t: Say) => ({
  ...endTalks(t),
  userTurnC: [
    t(
      '太可惜了～如果没有进球，获得的金币是无效的哦。',
      "What a pity! If no color balls are potted, you will not get the coins' score.",
      '太可惜了～如果沒有進球，獲得的金幣是無效的哦。',
    ),
  ],
  userTurn: t(
    ['不能连续进球的话，就拿不到高分了哦。', '击球的力度也很重要，需要好好把握。连续进球才能获得高分哦。'],
    [
      'Try to make some combo-pots so you can get a higher score!',
      'Try to adjust the hit strength properly. Combo-pots can get you a higher score.',
    ],
    ['不能連續進球的話，就拿不到高分了哦。', '擊球的力度也很重要，需要好好把握。連續進球才能獲得高分哦。'],
  ),
  userDrop: t(
    ['不错啊，连续进球有额外奖励哦。', '这个球进的漂亮！你真有两下子。'],
    ['Nice! Combo-pots can get you a higher score!', 'This one is goooooood! Well played!'],
    ['不錯啊，連續進球有額外獎勵哦。', '這個球進的漂亮！你真有兩下子。'],
  ),
  userFoulC: [
    t(
      '白球落袋是要罚分的，同时获得的金币也是无效的。灵活应用缩杆或高杆可以有效避免白球摔袋。',
      'It will be a foul if the cue ball is potted and the coins you get will not be counted.',
      '白球落袋是要罰分的，同時獲得的金幣也是無效的。靈活應用縮杆或高杆可以有效避免白球摔袋。',
    ),
  ],
  userFoul: t(
    [
      '白球落袋后可以重新摆球，但是要罚分的哦。',
      '白球落袋是要罚分的，灵活应用缩杆或高杆可以有效避免白球摔袋。',
    ],
    ['It will be a foul if the cue ball is potted and your score will be deducted.'],
    [
      '白球落袋後可以重新擺球，但是要罰分的哦。',
      '白球落袋是要罰分的，靈活應用縮杆或高杆可以有效避免白球摔袋。',
    ],
  ),
  userBomb: [
    t(
      '碰到炸弹算犯规哦，要罚分的。',
      'It will be a foul if the bombs get triggered and your score will be deducted.',
      '碰到炸彈算犯規哦，要罰分的。',
    ),
  ],
})
