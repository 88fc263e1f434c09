/**
 * Derives the texts of a match from its stage code alone, by cutting the code at its underscores
 * and looking the pieces up in two tables. Only 'CN' gets Chinese characters; any other language,
 * 'TW' included, gets Latin surnames and the English event.
 */
const PLAYERS_CN: Readonly<Partial<Record<string, string>>> = {
  Bastrel: '巴斯特雷',
  Brackel: '布拉克尔',
  Corrow: '科罗',
  Cradley: '克拉德利',
  Durnley: '邓利',
  Ealdwick: '伊尔德维克',
  Feldane: '费尔丹',
  Fenwold: '芬沃德',
  Gessop: '格索普',
  GuoRanXi: '郭然希',
  Halvard: '哈尔瓦德',
  Kessock: '凯索克',
  LanJiuMo: '蓝九墨',
  Morrack: '莫拉克',
  Morvane: '莫凡',
  MoYanQiu: '莫砚秋',
  NieQiaoRu: '聂乔儒',
  Oskarn: '奥斯卡恩',
  Ostrey: '奥斯特雷',
  Pardrew: '帕德鲁',
  Pennery: '彭纳里',
  Quarle: '夸尔',
  Quessel: '奎塞尔',
  Roskin: '罗斯金',
  Tavish: '塔维什',
  Tredgold: '特雷戈德',
  Ulbrey: '乌尔布雷',
  Vaine: '维恩',
  Vennick: '文尼克',
  Vorne: '沃恩',
  WeiTaoLin: '魏涛林',
  Wynstan: '温斯坦',
}

const EVENTS: Readonly<Record<string, readonly [english: string, chinese: string]>> = {
  Championship: ['Championship', '锦标赛'],
  ChampionshipLeague: ['Championship League', '冠军联赛'],
  ChinaOpen: ['China Open', '中国公开赛'],
  Classic: ['Classic', '经典赛'],
  EnglishOpen: ['English Open', '英格兰公开赛'],
  EuropeanMasters: ['European Masters', '欧洲大师赛'],
  EuropeanTour4: ['European Tour 4', '欧洲巡回赛第四站'],
  Masters: ['Masters', '大师赛'],
  NorthernIrelandOpen: ['Northern Ireland Open', '北爱尔兰公开赛'],
  ShangHaiMaster: ['Shanghai Masters', '上海大师赛'],
  UKChampionship: ['UK Championship', '英国锦标赛'],
  WelshOpen: ['Welsh Open', '威尔士公开赛'],
  WuXiClassic: ['Wuxi Classic', '无锡经典赛'],
}

/** The surname is the first syllable of a Chinese name in Latin letters. */
const surname = (player: string) => player.split(/(?=[A-Z])/)[0].toUpperCase()

/** Players, caption and clip of a famous match, from its stage code: date, event and both players. */
export function matchTexts(code: string, language: string) {
  // No part may hold an underscore itself, since that would shift the parts after it.
  const [date, event, ...players] = code.split('_')
  const year = date.slice(0, 4)
  // An event without a row in `EVENTS` makes this line throw.
  const [english, chinese] = EVENTS[event]
  const isCN = language === 'CN'
  // In Chinese, a player missing from `PLAYERS_CN` falls back to the surname. GuoRanXi is cut
  // before each inner capital and gives GUO; Bastrel has none and gives BASTREL.
  const [player1, player2] = players.map(player => (isCN && PLAYERS_CN[player]) || surname(player))
  return { player1, player2, info: isCN ? `${year}年${chinese}` : `${english} ${year}`, miniVideo: code }
}
