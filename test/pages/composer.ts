/** The game with the form for a new bulletin, which no menu opens. */

import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { gameWith } from '../gameWith.ts'

export { imports } from '#pool/qev_kestrom.ts'

export default gameWith(appEnv => appEnv.showUI('ui', 'uiAddBulletin', uiPadFrmStack))
