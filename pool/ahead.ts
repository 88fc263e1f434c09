/** What the first menu is made of: it comes in one file, while the rest of the start runs. */
export const first = {
  scripts: [
    'qev_kestrom',
    'ui/dlc/uiMainDock',
    'ui/dlc/uiMainGame',
    'ui/dlc/uiMainHome',
    'ui/dlc/uiMainHomeCN',
    'txt/txt_chs',
    'ixo/Pool/dlc/entryPoolUI',
    'ixo/Pool/txt/txt_pool_chs',
    'ixo/Pool/ui/uiPoolStart',
    'ixo/Pool/dlc/muQuick',
  ],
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

/** What a game against the computer and the player's own page need: it is fetched as soon as the menu stands. */
export const next = {
  scripts: ['ixo/Pool/game/8Ball_Offline'],
  pictures: [
    'images/ui.avif',
    'images/ui1.avif',
    'ixo/Pool/images/ixoui.avif',
    'ixo/Pool/images/ixoui1.avif',
  ],
}
