/*
 * Lists the matches against the six campaign characters and against the guests, built from a few
 * shared goals and limits. Each rule holds only what departs from the defaults in CharacterMatch,
 * which spreads it over them last. Nothing here depends on the language except the texts of the
 * endgame, which are made when a stage is built.
 */
import { lineGap, SHEET } from '../../legacy/runs.ts'
import { newFire } from '../fire.ts'
import type { Match } from './characterMatch.ts'
import type { Opponent } from './opponents.ts'
import type { MatchGoal } from './stars.ts'

/**
 * The type of goals demands exactly two, for the second and the third star; the first star is for
 * winning.
 */
const match = (against: Opponent, balls: 8 | 9, rule: Match['rule'], ...goals: Match['goals']): Match => ({
  against,
  balls,
  rule,
  goals,
})
/** A match in which an 8 that is potted too early is put back on the table. */
const lenient = (plain: Match): Match => ({ ...plain, keep8Ball: 1 })

const NO_FOUL: MatchGoal = ['noFoul']
/**
 * The const assertion keeps this a pair. As a plain array it could not be spread into the two
 * goals of match.
 */
const UNAIDED = [NO_FOUL, ['noMasterView']] as const
const TRICKS = [['multiPot'], ['combination']] as const
/** After the break the player has the solids. */
const SOLIDS = { breakHitState: 3, breakUserType: 0, breakAIType: 1 }
/** Limits the pull of the cue to 40 %. */
const SOFTLY = { maxHitPow: 150 }

/**
 * Used twice below: lenient copies the match before it adds keep8Ball, so the closing match keeps
 * the stricter rule. The same holds for the next three.
 */
const aJian = match('AJian', 8, { dizzy: 0.03, aimAid: 1 }, ...TRICKS)
/**
 * Without limitGemNum the master view has no limit, yet CharacterMatch still sets masterButton,
 * because the noMasterView goal mentions it.
 */
const aiMa = match('AiMa', 8, { dizzy: 0.01 }, ...UNAIDED)
const maLi = match('MaLi', 8, { dizzy: 0, limitGemNum: 3 }, ...UNAIDED)
/**
 * A limitGemNum of 0 is not the same as a missing one: it counts as mentioning the master view, so
 * masterButton is 1 here too.
 */
const daiJueYe = match('DaiJueYe', 8, { dizzy: 0, aimAid: 1, limitGemNum: 0 }, ...TRICKS)

/** Each of the six characters opens and closes his campaign with a match. */
export const hostMatches = {
  CTXiaoLi_0: lenient(match('XiaoLi', 8, { dizzy: 0.03, aimAid: 3 }, NO_FOUL, ['run', 2])),
  CTXiaoLi: match('XiaoLi', 8, { dizzy: 0.03 }, NO_FOUL, ['shots', 2]),
  CTXiaoYing_0: match('XiaoYing', 9, { dizzy: 0.03, aimAid: 3, ...SOFTLY }, NO_FOUL, ['run', 3]),
  CTXiaoYing: match('XiaoYing', 9, { dizzy: 0.03, ...SOFTLY }, NO_FOUL, ['shots', 3]),
  CTAJian_0: lenient(aJian),
  CTAJian: aJian,
  CTAiMa_0: lenient(aiMa),
  CTAiMa: aiMa,
  CTMaLi_0: lenient(maLi),
  CTMaLi: maLi,
  CTDaiJueYe_0: lenient(daiJueYe),
  CTDaiJueYe: daiJueYe,
}

const PALACE = 'ixo/Pool/mesh/wd/'
/**
 * fill puts the same object into all seven places, so a change to one entry would show in all. The
 * endgame places them after index 0 and after index 8, which makes 16 entries. With minX 35 and 51
 * and a width of 14, the two areas span 35 to 49 and 51 to 65 and don't overlap.
 */
const seven = (minX: number, minY: number) => Array(7).fill({ rndPos: 1, minX, minY, posW: 14, posH: 10 })

/** An endgame in an old palace: the solids lie on one half, the stripes on the other. */
const endgame: Match = {
  ...match(
    'Dostrel',
    8,
    {
      dizzy: 0.03,
      placeCue: 0,
      showLine: 0,
      lgcState: 1,
      initBalls: [{ pos: [50, 55, 0.55] }, ...seven(35, 43), { pos: [50, 45, 0.55] }, ...seven(51, 47)],
    },
    NO_FOUL,
    ['shutOut'],
  ),
  hiScore: 1,
  fire: newFire([1.2, 1.8], [0.5, 0.8]),
  gameEnvInitVO: {
    x3dRoom: `${PALACE}room_wd.x3d`,
    x3dRoomS: `${PALACE}room_wd.x3d`,
    x3dTable: `${PALACE}table_wendor_low.x3d`,
    x3dTableH: `${PALACE}table_wendor.x3d`,
    x3dTableS: `${PALACE}table_wendor_cam.x3d`,
  },
  // These replace the generated texts. winInRules is left out, so the rule dialog words the first
  // star just as `win` does.
  texts: t => ({
    name: '古城演武',
    rules: t(
      '打黑八残局模式，简单AI，随意选择花色。',
      'An 8 Ball endgame. Difficulty: Easy.\nChoose either group.',
      '打黑八殘局模式，簡單AI，隨意選擇花色。',
    ),
    win: t('战胜郁衡。', 'Defeat Yu Heng.', '戰勝郁衡。'),
    third: t('郁衡没有球落袋。', 'No balls potted by Yu Heng.', '郁衡沒有球落袋。'),
    starList: { heading: t('完成度：', 'Completion: '), spl: SHEET, between: lineGap(-20) },
  }),
}

/** Matches against characters without a campaign, from the weakest to the strongest, then the endgame. */
export const guestMatches = {
  CTHaoTian: match('HaoTian', 9, { dizzy: 0.03 }, NO_FOUL, ['combination']),
  CTShanShan: match('ShanShan', 8, { dizzy: 0.03, ...SOLIDS }, NO_FOUL, ['shutOut']),
  CTXiaoBao: match('XiaoBao', 8, { dizzy: 0.03, ...SOFTLY }, NO_FOUL, ['shots', 3]),
  CTLiuShiFu: match('LiuShiFu', 8, { dizzy: 0.03, limitGemNum: 3 }, ...UNAIDED),
  CTWangLaoBan: match('WangLaoBan', 9, { dizzy: 0.015 }, NO_FOUL, ['shots', 5]),
  CTYaoYao: match('YaoYao', 8, { dizzy: 0.015, ...SOLIDS }, NO_FOUL, ['combination']),
  CTPanDong: match('PanDong', 8, { dizzy: 0.015, aimAid: 1, limitGemNum: 3 }, NO_FOUL, ['shots', 3]),
  CTLiangShuai: match('LiangShuai', 9, { dizzy: 0.01 }, ...TRICKS),
  CTFeiFei: match('FeiFei', 8, { dizzy: 0.01, limitGemNum: 3, ...SOLIDS }, NO_FOUL, ['combination']),
  CTXiaoMan: match('XiaoMan', 9, { dizzy: 0.01, limitGemNum: 2 }, ...UNAIDED),
  CTWeiLian: match('WeiLian', 8, { dizzy: 0 }, NO_FOUL, ['shutOut']),
  CTLinHao: match('LinHao', 9, { dizzy: 0 }, NO_FOUL, ['shots', 3]),
  CTDiRuiSi: match('DiRuiSi', 8, { dizzy: 0, aimAid: 1, limitGemNum: 3 }, NO_FOUL, ['shutOut']),
  CTBaoNi: match('BaoNi', 9, { dizzy: 0, aimAid: 1, limitGemNum: 1 }, NO_FOUL, ['shots', 3]),
  Dostrel: endgame,
}
