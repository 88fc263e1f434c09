/** Scripts of the start page, of the dock with its tabs, and of the entry screen with the practice menu. */
const FIRST_SCRIPTS =
  /(^|\/)(qev_kestrom|txt(_pool)?_chs|uiMain(Dock|Game|Chats|Bdys|Home|HomeCN)|entryPoolUI|uiPoolStart|muQuick)$/
/** Scripts of the other menus, and of a game against the computer. */
const NEXT_SCRIPTS = /\/dlc\/mu[A-Z]\w*$|\/8Ball_Offline$/

/** True for scripts that are bundled into one file, which is fetched while the rest of the start runs. */
export const isFirstScript = (path: string) => FIRST_SCRIPTS.test(path)
/** True for scripts that are prefetched as soon as the first menu is shown. */
export const isNextScript = (path: string) => NEXT_SCRIPTS.test(path) && !isFirstScript(path)

/** Pictures of the first menu. */
export const first = {
  pictures: [
    'images/uixs.avif',
    'images/uixs.spl',
    'images/flags/World.png',
    'ixo/Pool/images/marks/icon_Standard.png',
  ],
  lettering: {
    CN: ['ixo/Pool/images/pzgm_txt_cn.avif', 'ixo/Pool/images/pzgm_txt_cn.spl'],
    TW: ['ixo/Pool/images/pzgm_txt_tw.avif', 'ixo/Pool/images/pzgm_txt_tw.spl'],
    EN: ['ixo/Pool/images/pzgm_txt_en.avif', 'ixo/Pool/images/pzgm_txt_en.spl'],
  },
}

/** Pictures of the story menu, of a game against the computer and of the player's own page. */
export const next = {
  pictures: [
    // The balls of the story groups.
    'images/uixs2.avif',
    'images/ui.avif',
    'images/ui1.avif',
    // The power ring. Fetched later, it would be missing at the beginning of the first pull.
    'ixo/Pool/images/gm_xs.avif',
    // Sparks. They last so briefly that a sheet fetched later would miss them.
    'ixo/Pool/images/fx.avif',
    'ixo/Pool/images/fx.spl',
    'ixo/Pool/images/ixoui.avif',
    'ixo/Pool/images/ixoui1.avif',
  ],
}

const inGame = (...names: string[]) => names.map(name => `ixo/Pool/images/${name}`)
const films = (suffix: string) => ['win', 'lose'].map(name => `ixo/Pool/video/${name}${suffix}.mp4`)
const GAME = inGame(
  'gm_xs.spl',
  'gm_xs1.avif',
  'gm_xs2.avif',
  'gm.spl',
  'pxgm.spl',
  'pzgm.avif',
  'pzgm1.avif',
  'pzgm2.avif',
  'ai.png',
  'path_btn.png',
)
/**
 * What else a game against the computer shows, the font of its scores, and the films of a win and a defeat: with these,
 * the network may go away. They are fetched one after the other, so that they hold up nothing that a player waits for.
 */
export const last = {
  CN: [...GAME, ...inGame('font.spl', 'font.avif'), ...films('')],
  TW: [...GAME, ...inGame('font_tw.spl', 'font_tw.avif'), ...films('_en')],
  EN: [...GAME, ...inGame('font_en.spl', 'font_en.avif'), ...films('_en')],
}
