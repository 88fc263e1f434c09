/** The game with the photo preview, which no menu opens. */

import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { gameWith } from '../gameWith.ts'

export { imports } from '#pool/qev_kestrom.ts'

export default gameWith(appEnv => {
  const infos = [1, 2, 3, 4, 5].map(n => `avt/user${n}`)
  const imgIds = infos.map((url, id) => ({ url, id }))
  const { userId } = appEnv.data.main
  appEnv.showUI('ui', 'uiPreview', uiPadFrmStack, {
    infos,
    idx: 2,
    viewsize: '512',
    userId,
    imgIds,
    isOpenPmt: 1,
  })
})
