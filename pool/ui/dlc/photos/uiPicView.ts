import { screen } from '../../app/screens.ts'
import { PictureScreen, type PicturesVO } from './pictureScreen.ts'

/** The viewer for pictures of chats and notes. */
class uiPicView extends PictureScreen {}

declare module '../../app/screens.ts' {
  interface Screens {
    uiPicView: PicturesVO
  }
}
export default screen('uiPicView', uiPicView)
