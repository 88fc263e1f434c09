import type { Install, Page } from '../../host/types.ts'
import dlgAsk from './dlgAsk.ts'
import dlgChat from './dlgChat.ts'
import dlgGiftInfo from './dlgGiftInfo.ts'
import dlgInfo from './dlgInfo.ts'
import dlgMenu from './dlgMenu.ts'
import dlgNewMark from './dlgNewMark.ts'
import dlgNotify from './dlgNotify.ts'
import dlgTalk from './dlgTalk.ts'
import dlgWait from './dlgWait.ts'
import sfxFlash from './sfxFlash.ts'

/** All dialogs and pop-ups of the app, in the order in which the start initialises them. */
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
