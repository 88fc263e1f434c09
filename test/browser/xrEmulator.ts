import type { XRDevice } from 'iwer'

declare global {
  interface Window {
    IWER: typeof import('iwer')
    xrDevice: XRDevice
  }
}

export const EMULATOR = 'node_modules/iwer/build/iwer.min.js'

/** Runs in the page, after the emulator: a phone 1.2 m above the floor, before a table top at 0.6 m. */
export function installPhone() {
  const { XRDevice, metaQuest3: headset } = window.IWER
  const supportedFeatures = [...headset.supportedFeatures, 'dom-overlay']
  const device = new XRDevice({ ...headset, supportedFeatures } as typeof headset, { fovy: 1.15 })
  const environmentCanvas = document.createElement('canvas')
  const TOP = 0.6
  class TableTop {
    environmentCanvas = environmentCanvas
    trackedPlanes = new Set()
    trackedMeshes = new Set()
    render() {}
    computeHitTestResults(ray: number[]) {
      const way = (ray[13] - TOP) / ray[9]
      const [x, z] = [ray[12] - way * ray[8], ray[14] - way * ray[10]]
      return way > 0 && way < 5 ? [[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, TOP, z, 1]] : []
    }
  }
  device.installSEM(TableTop as never)
  device.installRuntime({ forceInstall: true })
  device.position.set(0, 1.2, 0)
  // The emulator has no overlay: its own picture goes behind the page, and stands for the room.
  Object.assign(device.canvasContainer.style, {
    zIndex: '-1',
    background: 'repeating-conic-gradient(#b9ab94 0 25%, #8d8270 0 50%) 0 0 / 90px 90px',
  })
  window.xrDevice = device
}
