/** Every dialog and pop-up, by `&show=NAME`. Texts are as long as they get. */
import type { Page } from '#host/types.ts'
import app_env, { type AppEnv } from '#pool/ui/app/app_env.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import css from '#pool/ui/css/app_css.ts'
import { dialogs } from '#pool/ui/dialogs.ts'

/**
 * Sample texts for one language. `rows` must hold three entries, because `ask3` reads indexes 0 to
 * 2 and `menu` colours index 2 apart from the others.
 */
interface Words {
  long: string
  short: string
  title: string
  rows: string[]
}
/**
 * The keys must match the values of `cssLib.lan`, which picks the entry when the page starts. A
 * language without an entry would hand the dialogs undefined words.
 */
const WORDS: Record<string, Words> = {
  CN: {
    long: '这台设备上还没有登录账号。登录后可以和好友对战、领取每日奖励，并在所有设备上继续你的故事。',
    short: '请稍等',
    title: '提示',
    rows: ['拍照', '从相册选择', '删除'],
  },
  TW: {
    long: '這台裝置上還沒有登入帳號。登入後可以和好友對戰、領取每日獎勵，並在所有裝置上繼續你的故事。',
    short: '請稍等',
    title: '提示',
    rows: ['拍照', '從相簿選擇', '刪除'],
  },
  EN: {
    long:
      'No account is logged in on this device. Log in to play your friends, to collect daily rewards, and ' +
      'to go on with your story on every device.',
    short: 'Connecting to the server, please wait...',
    title: 'Information',
    rows: ['Take a photo', 'Choose from album', 'Delete'],
  },
}

/**
 * The keys are the values that `show` takes in the address. The chosen function runs once, after
 * the layers and live states are ready, so an entry needs no setup of its own.
 */
const shows: Record<string, (appEnv: AppEnv, words: Words) => void> = {
  wait: (appEnv, { short }) => appEnv.showPmt(appEnv.dlgWait, { info: short }),
  info: (appEnv, { title, short }) => appEnv.showPmt(appEnv.dlgInfo, { title, info: short }),
  infoLong: (appEnv, { title, long }) => appEnv.showPmt(appEnv.dlgInfo, { title, info: long.repeat(3) }),
  ask: (appEnv, { title, long }) => appEnv.showPmt(appEnv.dlgAsk, { title, info: long }),
  // The buttons don't follow the order of `rows`: btn2 takes index 2 and btn3 index 1. In EN that
  // gives "Take a photo", "Delete" and "Choose from album".
  ask3: (appEnv, { title, long, rows }) =>
    appEnv.showPmt(appEnv.dlgAsk, { title, info: long, btn1: rows[0]!, btn2: rows[2]!, btn3: rows[1]! }),
  gift: (appEnv, { long }) => appEnv.showPmt(appEnv.dlgGiftInfo, { info: long }),
  giftLate: (appEnv, { short, rows }) =>
    appEnv.showPmt(appEnv.dlgGiftInfo, { info: short, btnTxt: rows[0]!, isNotGet: 1 }),
  menu: (appEnv, { rows }) => {
    // Index 2 gets [1, 0, 0, 1], which is red, and the rows before it get black.
    const color = (i: number) => [i === 2 ? 1 : 0, 0, 0, 1]
    appEnv.showPmt(appEnv.dlgMenu, { btns: rows.map((text, i) => ({ text, color: color(i), msg: text })) })
  },
  notify: (appEnv, { long }) => appEnv.dlgNotify.showNotify(long),
  chat: (appEnv, { long }) => appEnv.dlgChat.showChat({ userName: 'Maximilian_147' }, long),
  mark: appEnv => appEnv.dlgNewMark.show('Standard'),
  flash: appEnv => appEnv.sfxFlash.show(null, null, [0.7, 0, 0, 0.3]),
  talk: (appEnv, { long, short }) =>
    appEnv.showPmt(appEnv.dlgTalk, { codeName: 'ZellAiMa', info: short, talk: long, btn1: '确定' }),
  won: (appEnv, { long }) =>
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName: 'ZellAiMa',
      talk: long,
      btn1: '退出',
      btn2: '确定',
      btn3: '重玩',
      gameResult: 1,
      starVO: [1, 0],
      showRank: 1,
    }),
}
/**
 * Sample data in the place of a logged-in user and a server. Its callbacks answer at once, before
 * the call returns.
 */
const data = {
  main: { userId: '7' },
  editUserInfo: { NTSetUserInfo: (_fields: object, done: (msg: string) => void) => done('NTError') },
  users: { getUserInfo: (userId: string) => ({ userName: `Player ${userId}` }) },
  ixos: {
    Pool: {
      // Calls `func` with `obj` as its `this`. Users '0', '1' and '2' get 500, 300 and 200, so the
      // list arrives with the best score first.
      NT_GetOfflineScore(game: string, func: (msg: string, reply: object) => void, obj: object) {
        func.call(obj, 'Done', {
          game,
          scores: [500, 300, 200].map((score, i) => ({ userId: `${i}`, score })),
        })
      },
    },
  },
}

const texts: Record<string, string> = { CN: 'txt/txt_chs', TW: 'txt/txt_tw', EN: 'txt/txt_en' }

/**
 * The text module follows the system property, while the sample words follow `cssLib.lan`. Both
 * have to name the same language for a page in one language.
 */
export const imports = (page: Page) => [
  app_env,
  css,
  texts[page.tqz.System.getProperty('Language')]!,
  ...dialogs,
]
export default (page: Page) => {
  page.init = () => {
    // Has to come first, since `cssLib` is read from the page on the next line.
    page.initCSSLib()
    const { appEnv, cssLib, form } = page
    // The copy is shallow: `main`, `users` and the other keys of `data` replace whatever objects
    // stood under those names.
    Object.assign(appEnv.data as AppData, data)
    appEnv.pmtLayer.setDisplay(0)
    appEnv.baseLayer.addHud({
      type: 'icon',
      w: 'FW',
      h: 'FH',
      obj: { type: 'box', color: [0.05, 0.3, 0.25] },
    })
    // Runs after the sample data is in place, so a state that reads it during `init` finds it.
    for (const state of appEnv.liveStates) state.init(appEnv)
    page.setCookie('ZUVOziv', 'ZellAiMa', '400', 0)
    form.setDisplay(1)
    // Without `show` the plain info dialog opens. A name that is no key of `shows` makes this call
    // throw.
    shows[new URLSearchParams(location.search).get('show') ?? 'info']!(appEnv, WORDS[cssLib.lan]!)
  }
}
