/// <reference types="webxr" />
import type { ARReading } from '../scene/ar/tracker.ts'
import { freeOnAbort, type OpenWay } from './way.ts'

/** A surface is level when its normal's upward part is above this. */
const LEVEL = 0.9

/** A WebXR session: the browser shows the room and tracks the device, and the page lies over it as a DOM overlay. */
export const openXRSession: OpenWay = async (canvas, signal, lost) => {
  if (!navigator.xr) throw new Error('there is no WebXR')
  const session = await navigator.xr.requestSession('immersive-ar', {
    requiredFeatures: ['hit-test', 'dom-overlay'],
    domOverlay: { root: document.body },
  })
  freeOnAbort(signal, () => void session.end().catch(() => {}))
  session.addEventListener('end', () => lost('the session has ended'))
  const { classList } = document.documentElement
  classList.add('xr')
  freeOnAbort(signal, () => classList.remove('xr'))

  // A session runs only with a layer. This one stays empty.
  const gl = document.createElement('canvas').getContext('webgl2', { xrCompatible: true })
  if (!gl) throw new Error('there is no context for the session')
  freeOnAbort(signal, () => gl.getExtension('WEBGL_lose_context')?.loseContext())
  const layer = new XRWebGLLayer(session, gl, { antialias: false, depth: false })
  await session.updateRenderState({ baseLayer: layer })
  const space = await session.requestReferenceSpace('local')
  const hitTest = await session.requestHitTestSource?.({
    space: await session.requestReferenceSpace('viewer'),
  })
  if (!hitTest) throw new Error('there is no hit test')

  let reading: ARReading = { way: 'tracked', pose: null, surface: null, halfHeight: 0 }
  const onFrame = (_time: number, frame: XRFrame) => {
    if (signal.aborted) return
    session.requestAnimationFrame(onFrame)
    // The browser shows a new camera picture only for a frame that was drawn into.
    gl.bindFramebuffer(gl.FRAMEBUFFER, layer.framebuffer ?? null)
    gl.clear(gl.COLOR_BUFFER_BIT)
    const viewer = frame.getViewerPose(space)
    if (!viewer) return
    const hits = frame.getHitTestResults(hitTest).map(hit => hit.getPose(space)?.transform.matrix)
    const level = hits.find(matrix => matrix && matrix[5] > LEVEL)
    // The lens spans the window, of which the page may be a part.
    const halfHeight = canvas.clientHeight / innerHeight / viewer.views[0].projectionMatrix[5]
    reading = {
      way: 'tracked',
      pose: [...viewer.transform.matrix],
      surface: level ? [level[12], level[13], level[14]] : null,
      halfHeight,
    }
  }
  session.requestAnimationFrame(onFrame)
  return { read: () => reading }
}
