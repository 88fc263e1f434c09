import type { Page } from '#host/types.ts'
import { decals } from '#protocol/rewards.ts'
import { textIn } from '../../txt/language.ts'

export interface MedalDef {
  codeName: string
  /** 1 to 8: the rarer the medal, the higher. */
  level: number
  score: number
  /** "swich": the player has the medal or not, and no count is shown. */
  type: 'count' | 'swich'
  name: string
  info: string
  /** On the first medal of a category: the category's name on the medal wall. */
  cat?: string
  /** Colour of the ribbon. */
  color: Color
}
export interface MarkDef {
  codeName: string
  /** Missing for the decal that everybody has. */
  unlock?: { medal: string; num: number }
}
type Color = readonly [r: number, g: number, b: number, a: number]
type Row = readonly [code: string, level: number, score: number, text: string, color?: Color]

const color = (r: number, g: number, b: number): Color => [r / 255, g / 255, b / 255, 1]
const WHITE = color(255, 255, 255)
const GOLD = color(242, 181, 0)
const SILVER = color(91, 142, 185)
const COPPER = color(182, 117, 88)
const RED = color(239, 68, 23)

/** The medals by category, in the order of the medal wall. Their names and descriptions are in the text table. */
const medals: Record<string, readonly Row[]> = {
  Skill: [
    ['combo3', 1, 10, '三连击'],
    ['combo5', 2, 20, '五连击'],
    ['combo7', 2, 30, '七连击'],
    ['combo10', 3, 40, '十连击'],
    ['powerBall', 1, 5, '干脆利落'],
    ['passPot', 2, 20, '传球入袋'],
    ['wallPot', 3, 30, '翻袋进球'],
    ['oneShotMoreBalls', 3, 35, '一杆多球'],
    ['oneShootWin', 4, 100, '一杆清台'],
    ['oneShootWinSnk', 7, 500, '斯诺克一杆清台'],
    ['break2Win', 3, 50, '旗开得胜'],
    ['score50', 3, 30, '单杆半百'],
    ['score100', 6, 300, '单杆破百'],
    ['score147', 8, 2000, '神迹147'],
    ['winSolo8Ball', 3, 50, '八球高手'],
    ['winSolo9Ball', 4, 80, '九球高手'],
    ['winSoloSnk', 6, 200, '斯诺克高手'],
    ['justPot', 1, 5, '恰到好处'],
    ['stopPot', 3, 30, '千钧一发'],
    ['shortCut', 5, 200, '巧妙捷径'],
    ['byOrder', 6, 300, '按部就班'],
    ['snkBlack3', 3, 50, '三连黑'],
    ['snkBlack8', 5, 200, '八连黑'],
    ['snkBlack15', 7, 500, '黑漆漆'],
    ['speed3', 2, 20, '暴杆能手'],
    ['speed5', 4, 50, '暴杆高手'],
    ['speed10', 6, 300, '暴杆大师'],
    ['timeMaster1', 2, 50, '限时能手'],
    ['timeMaster2', 5, 100, '限时高手'],
    ['timeMaster3', 7, 500, '限时大师'],
    ['fastMaster1', 1, 20, '高速能手'],
    ['fastMaster2', 3, 80, '高速高手'],
    ['fastMaster3', 5, 100, '高速大师'],
    ['goldMaster1', 2, 50, '金球连连'],
    ['goldMaster2', 5, 100, '金球多多'],
    ['goldMaster3', 7, 500, '金球滚滚'],
    ['prixMaster1', 5, 200, '日赛大师'],
    ['prixMaster2', 6, 500, '周赛大师'],
    ['prixMaster3', 8, 1000, '月赛大师'],
  ],
  PVE: [
    ['allCoins', 3, 50, '金币多多'],
    ['newRecord', 5, 100, '刷新记录'],
    ['pveStar3', 4, 80, '三星过关'],
    ['pveStar50', 6, 500, '群星闪耀'],
    ['pveStar150', 7, 1000, '星簇灿烂'],
    ['pveStar300', 8, 2000, '繁星满天'],
  ],
  Active: [
    ['winCombo3', 5, 200, '三连胜'],
    ['winCombo5', 7, 600, '五连胜'],
    ['winCombo10', 8, 1000, '十连胜'],
    ['GeoPos', 6, 0, '共享位置', GOLD],
    ['PushMsg', 6, 0, '实时信息', RED],
    ['Friend', 6, 0, '开心交友', RED],
    ['oneDay', 1, 10, '一日大师'],
    ['buddyGame8', 3, 50, '好友八球'],
    ['buddyGame9', 3, 50, '好友九球'],
    ['buddyGameSnk', 5, 200, '好友斯诺克'],
  ],
  Glory: [
    ['DayGold', 8, 1000, '日赛冠军', GOLD],
    ['DaySilver', 7, 500, '日赛亚军', SILVER],
    ['DayCopper', 6, 200, '日赛季军', COPPER],
    ['WeekGold', 8, 2000, '周赛冠军', GOLD],
    ['WeekSilver', 7, 1500, '周赛亚军', SILVER],
    ['WeekCopper', 6, 1000, '周赛季军', COPPER],
    ['MonthGold', 8, 10000, '月赛冠军', GOLD],
    ['MonthSilver', 8, 5000, '月赛亚军', SILVER],
    ['MonthCopper', 8, 2000, '月赛季军', COPPER],
  ],
}
const HELD = ['pveStar50', 'pveStar150', 'pveStar300', 'GeoPos', 'PushMsg', 'Friend']

const cues = { Standard: 'LoginGem', Combo: 'LoginGem' }

declare module '../../ui/app/app_env.ts' {
  interface AppEnv {
    /**
     * Medals by code, in the order in which they are shown. Their texts are in the language that the app started with.
     */
    def_medals: Record<string, MedalDef>
    def_marks: Record<string, MarkDef>
    /** Cues, and the medal that unlocks each. */
    def_cues: Record<string, { codeName: string; unlock: string; unlock_num: number }>
  }
}
export const atStart = ({ appEnv }: Page) => {
  const texts = appEnv.cssLib.txt.medals
  const medal = ([codeName, level, score, key, color = WHITE]: Row): MedalDef => ({
    codeName,
    level,
    score,
    type: HELD.includes(codeName) ? 'swich' : 'count',
    name: textIn(texts, key),
    info: textIn(texts, `${key}Info`) || textIn(texts, `${key}info`),
    color,
  })
  const byCode = <T extends { codeName: string }>(list: T[]) =>
    Object.fromEntries(list.map(one => [one.codeName, one]))
  appEnv.def_medals = byCode(
    Object.entries(medals).flatMap(([cat, rows]) =>
      rows.map((row, i) => ({ ...medal(row), ...(i === 0 && { cat }) })),
    ),
  )
  appEnv.def_marks = byCode([
    { codeName: 'Standard' },
    ...Object.entries(decals).map(([codeName, [medal, num]]) => ({ codeName, unlock: { medal, num } })),
  ])
  appEnv.def_cues = byCode(
    Object.entries(cues).map(([codeName, unlock]) => ({ codeName, unlock, unlock_num: 1 })),
  )
}
