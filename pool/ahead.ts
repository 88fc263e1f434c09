/** The start page, the dock with its tabs, and the entry screen with the practice menu. */
const FIRST_SCRIPTS =
  /(^|\/)(qev_kestrom|txt(_pool)?_chs|uiMain(Dock|Game|Chats|Bdys|Home|HomeCN)|entryPoolUI|uiPoolStart|muQuick)$/
/** The other menus, and a game against the computer. */
const NEXT_SCRIPTS = /\/dlc\/mu[A-Z]\w*$|\/8Ball_Offline$/

/** These are bundled into one file, which is fetched while the rest of the start runs. */
export const isFirstScript = (path: string) => FIRST_SCRIPTS.test(path)
/** These are prefetched as soon as the first menu is shown. */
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
    // The power ring, which would come up late in the first pull.
    'ixo/Pool/images/gm_xs.avif',
    // Sparks, which would be over before their sheet has come.
    'ixo/Pool/images/fx.avif',
    'ixo/Pool/images/fx.spl',
    'ixo/Pool/images/ixoui.avif',
    'ixo/Pool/images/ixoui1.avif',
  ],
}
