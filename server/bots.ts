import type { ServerContext } from './context.ts'

/** Name, gender, region, signature and decal of the bots, which are players that come with the server. */
const bots: [name: string, gender: 'F' | 'M', region: string, intro: string, decal: string][] = [
  ['Mia', 'F', 'DE', 'Noch eine Runde?', 'Standard'],
  ['小鱼', 'F', 'CN', '今天手感不错', 'PowerBall'],
  ['Oliver', 'M', 'GB', 'Chalk, then talk', 'PassPot'],
  ['阿杰', 'M', 'TW', '一桿清檯中', 'Standard'],
  ['Sofía', 'F', 'ES', 'Banda y adentro', 'JustPot'],
  ['Lucas', 'M', 'BR', 'Só mais uma', 'Standard'],
  ['晴天', 'F', 'CN', '慢慢来', 'Standard'],
  ['Hugo', 'M', 'FR', 'Un dernier cadre', 'PveStar50'],
  ['Emma', 'F', 'US', 'Corner pocket!', 'PowerBall'],
  ['大熊', 'M', 'CN', '求虐', 'Standard'],
  ['Yuki', 'F', 'JP', 'よろしく', 'Standard'],
  ['Marco', 'M', 'IT', 'Sponda, palla, buca', 'Break2Win'],
  ['小安', 'F', 'TW', '一起打球吧', 'JustPot'],
  ['Noah', 'M', 'CA', 'Rack them up', 'Standard'],
  ['Ji-woo', 'F', 'KR', '한 판 더', 'Standard'],
  ['老王', 'M', 'CN', '三十年球龄', 'PassPot'],
  ['Anna', 'F', 'PL', 'Jeszcze raz', 'Standard'],
  ['Liam', 'M', 'IE', 'Easy does it', 'WinCombo3'],
  ['阿美', 'F', 'TW', '', 'Standard'],
  ['Ivan', 'M', 'BG', 'Тихо и точно', 'Standard'],
  ['Chloe', 'F', 'AU', 'Nice shot, mate', 'Standard'],
  ['石头', 'M', 'CN', '稳', 'PowerBall'],
  ['Nora', 'F', 'NO', 'Rolig nå', 'Standard'],
  ['Diego', 'M', 'MX', 'Va de nuevo', 'Standard'],
]

/** Medals of the bots: those that unlock the decals above, and a few more. */
const medals: Record<string, Record<string, number>> = {
  PowerBall: { powerBall: 23, combo3: 9 },
  PassPot: { passPot: 14, wallPot: 3 },
  JustPot: { justPot: 17 },
  PveStar50: { pveStar50: 1, pveStar3: 1 },
  Break2Win: { break2Win: 5, oneShootWin: 2 },
  WinCombo3: { winCombo3: 6, combo5: 4 },
}

/** Creates the bots at the first start of a server. They answer look-ups, and step in where an opponent is missing. */
export function addBots(context: ServerContext) {
  const { users } = context.store
  if (users.get('1001')) return
  const now = context.store.uniqueTime()
  for (const [i, [name, gender, region, intro, decal]] of bots.entries()) {
    users.add(String(1001 + i), {
      bot: 1,
      guest: 0,
      name,
      gender,
      region,
      intro,
      decal,
      medals: medals[decal] ?? { combo3: 1 + (i % 4) },
      photo: `avt/user${(i % 10) + 1}`,
      quickHi: 120 + ((i * 67) % 500),
      regTime: now,
      activeTime: now,
      infoTime: now,
    })
  }
}
