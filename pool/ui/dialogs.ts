import type { Install, Page } from '#host/types.ts'
import dlgAsk from './dialogs/dlgAsk.ts'
import dlgChat from './dialogs/dlgChat.ts'
import dlgGiftInfo from './dialogs/dlgGiftInfo.ts'
import dlgInfo from './dialogs/dlgInfo.ts'
import dlgMenu from './dialogs/dlgMenu.ts'
import dlgNewMark from './dialogs/dlgNewMark.ts'
import dlgNotify from './dialogs/dlgNotify.ts'
import dlgWait from './dialogs/dlgWait.ts'
import sfxFlash from './dialogs/sfxFlash.ts'
import dlgTalk from './dialogs/talk/dlgTalk.ts'

/** The shared dialogs and pop-ups, in the order of their initialisation. A feature's own exports `atStart` instead. */
export const dialogs: readonly Install<Page>[] = [
  dlgWait,
  dlgMenu,
  dlgInfo,
  dlgAsk,
  dlgGiftInfo,
  dlgNotify,
  dlgTalk,
  dlgChat,
  dlgNewMark,
  sfxFlash,
]
