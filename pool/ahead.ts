/** What the first menu is made of: it is fetched while the rest of the start runs. */
export const first = {
  scripts: ['ui/dlc/uiMainDock', 'ixo/Pool/dlc/entryPoolUI', 'ixo/Pool/dlc/muQuick'],
  pictures: [
    'images/uixs.spl',
    'images/flags/World.png',
    'ixo/Pool/images/marks/icon_Standard.png',
    'ixo/Pool/images/marks/spl_8ball.spl',
  ],
}

/** What a game against the computer needs: it is fetched as soon as the menu stands. */
export const next = {
  scripts: ['ixo/Pool/game/8Ball_Offline'],
  pictures: ['images/ui.spl'],
}
