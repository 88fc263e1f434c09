import type { Say } from '#pool/txt/language.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'

/**
 * Clock, score line and score pop-ups. The bitmap fonts draw each private-use character as a phrase in the language;
 * which one depends on the font: see the comments.
 */
export const scores = (t: Say) => ({
  最高分: t(
    (score: number) => `当前记录: ${grouped(score)}`,
    score => `High Score: ${grouped(score)}`,
    score => `當前記錄: ${grouped(score)}`,
  ),
  获得最高分: t('创造新记录！', 'New high score!', '創造新記錄！'),
  关卡数: t(
    (stage: number, _isSnooker?: unknown) => `第${stage}关`,
    (stage, isSnooker) => `${isSnooker ? 'Training' : 'Stage'} ${stage}`,
    stage => `第${stage}關`,
  ),
  剩余时间: t('剩余时间: ', 'Time left: ', '剩餘時間: '),
  时间已到: t(
    '时间已到，还可以再打一杆',
    'Time up, you can shoot one more time.',
    '時間已到，還可以再打一杆',
  ),
  残影关提示: t(
    '解谜: 仅用一杆落袋所有彩球',
    'Puzzle: Pot all color balls with just one shoot.',
    '解謎: 僅用一杆落袋所有彩球',
  ),
  残影关一球提示: t(
    '解谜: 仅用一杆落袋彩球',
    'Puzzle: Pot the color ball with just one shoot.',
    '解謎: 僅用一杆落袋彩球',
  ),
  经典游戏: t('经典游戏', 'Classic Games', '經典遊戲'),
  存储关卡: t('继续上次的游戏！', 'Continue your saved!', '繼續上次的遊戲！'),

  /** Clock, font "32". */
  已用时间: '\ue000',

  // Score line, font "36": "Shot", "Score:" after a shot, "Score:".
  杆数得分: (shots: number, score: number) => `\ue000${shots}\ue001${score}`,
  杆数限制得分: (shots: number, limit: number, score: number) => `\ue000${shots}/${limit}\ue001${score}`,
  得分: (_shots: number, score: number) => `\ue003${score}`,

  // Pop-ups, font "40".
  /** "potted +" */
  落袋奖励: (balls: number, score: number) => `${balls}\ue003${score}`,
  /** "Coins x", "+" */
  金币奖励: (coins: number, score: number) => `\ue004${coins}\ue005${score}`,
  /** "Bank shot +" */
  反弹奖励: (score: number) => `\ue006${score}`,
  /** "Pass pot +" */
  组合奖励: (score: number) => `\ue007${score}`,
  /** "Cue ball potted"; the score is below 0. */
  白球落袋: (score: number) => `\ue008${score}`,
  /** "x combo! +" */
  连杆奖励: (combo: number, score: number) => `${combo}\ue009${score}`,
  /** "Speedy +" */
  快球奖励: (score: number) => `\ue00a${score}`,
  /** "Just right +" */
  慢球奖励: (score: number) => `\ue00b${score}`,
  千钧一发: (score: number) => `\ue00b${score}`,
  /** "Time:", "s, score +" */
  胜利奖励: (seconds: number, score: number) => `\ue00c${seconds}\ue00d${score}`,
  /** "x combo! +", "s" */
  时间奖励(combo: number, seconds: number) {
    if (combo === 1) return t(`进球奖励: +${seconds}秒`, `Pot bonus: +${seconds}s`, `進球獎勵: +${seconds}秒`)
    return `${combo}\ue009${seconds}\ue00f`
  },
  /** "Bomb!" */
  触发炸弹: (score: number) => `\ue010${score}`,
  /** "All coins!" */
  金币吃光奖励: (score: number) => `\ue011${score}`,
  /** "Power balls x", "+" */
  金球奖励: (balls: number, score: number) => `\ue012${balls}\ue005${score}`,
  /** "Combo x" */
  连杆奖励2: (combo: number) => `\ue00e${combo}`,
  /** "Multi balls" */
  一杆多球: (score: number) => `\ue013${score}`,
  /** "Break of 50", and so on. */
  单杆50分: '\ue014',
  单杆100分: '\ue015',
  单杆147分: '\ue016',
})
