/*
 * Resolves an opponent's name in the code to a picture and a display name. Campaign characters are
 * looked up in the cast and take their names from the game's texts, while guests carry theirs in
 * the table here.
 */
import type { Page } from '#host/types.ts'
import type { StageDef } from '../../../story/defs.ts'
import { type Host, hostId, hostUser, isHost, sayOf, storyUser } from '../cast.ts'

/** The characters who only play a match: picture id, then the name in simplified Chinese, English and traditional Chinese. */
const GUESTS = {
  BaoNi: ['Ch1', '宝妮', 'Bonnie', '寶妮'],
  PanDong: ['Ch2', '潘东', 'Pan Dong', '潘東'],
  ShanShan: ['Ch3', '珊珊', 'Shanshan', '珊珊'],
  HaoTian: ['Ch4', '浩天', 'Haotian', '浩天'],
  XiaoBao: ['Ch6', '小宝', 'Xiaobao', '小寶'],
  LiuShiFu: ['Ch8', '刘师傅', 'Master Liu', '劉師傅'],
  DiRuiSi: ['Ch9', '迪瑞丝', 'Doris', '迪瑞絲'],
  WangLaoBan: ['Ch10', '王老板', 'Boss Wang', '王老闆'],
  FeiFei: ['Ch11', '菲菲', 'Feifei', '菲菲'],
  LinHao: ['Ch12', '林豪', 'Lin Hao', '林豪'],
  YaoYao: ['Ch13', '瑶瑶', 'Yaoyao', '瑤瑤'],
  WeiLian: ['Ch17', '威廉', 'William', '威廉'],
  LiangShuai: ['Ch19', '梁帅', 'Liang Shuai', '梁帥'],
  XiaoMan: ['Ch20', '小曼', 'Xiaoman', '小曼'],
  Dostrel: ['Dostrel', '郁衡', 'Yu Heng', '郁衡'],
} as const
/**
 * A new guest has to be added to GUESTS before a match can name him.
 */
export type Opponent = Host | keyof typeof GUESTS

/** A stage whose card shows the character. */
export const portraitCard = (codeName: string, who: Opponent): StageDef => ({
  codeName,
  picture: 'icon_stage_vs',
  portrait: isHost(who) ? hostId(who) : GUESTS[who][0],
})

export function opponentUser(page: Page, who: Opponent) {
  // Has to come first: campaign characters have no entry in GUESTS, so taking one apart below
  // would throw.
  if (isHost(who)) return hostUser(page, who)
  const [userId, cn, en, tw] = GUESTS[who]
  return storyUser(page, userId, sayOf(page)(cn, en, tw))
}
