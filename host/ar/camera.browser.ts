import { freeOnAbort, type OpenWay } from './way.ts'

/** ms after which a device that has sent no orientation counts as one without sensors. */
const SENSOR_TIMEOUT = 1500
const RADIANS = Math.PI / 180

/** The rear camera's picture behind the page, turned by the device's orientation. */
export const openCamera: OpenWay = async (canvas, signal, lost) => {
  if (!isSecureContext) throw new Error('the page is not secure')
  // Sensors first: a desktop is never asked for its webcam.
  const angles = await watchOrientation(signal)
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 } },
  })
  const [track] = stream.getVideoTracks()
  freeOnAbort(signal, () => track.stop())
  if (track.getSettings().facingMode === 'user') throw new Error('there is no rear camera')
  track.addEventListener('ended', () => lost('the camera was taken away'))

  const video = Object.assign(document.createElement('video'), {
    id: 'room',
    muted: true,
    playsInline: true,
    srcObject: stream,
  })
  canvas.before(video)
  freeOnAbort(signal, () => video.remove())
  await video.play()
  return {
    read: () => ({ way: 'camera', ...angles, screenAngle: (screen.orientation?.angle ?? 0) * RADIANS }),
  }
}

/** Resolves to a record that follows the sensors. */
async function watchOrientation(signal: AbortSignal) {
  const sensors: object = DeviceOrientationEvent
  if ('requestPermission' in sensors && typeof sensors.requestPermission === 'function') {
    if ((await sensors.requestPermission()) !== 'granted') throw new Error('the sensors were refused')
  }
  const angles = { alpha: 0, beta: 0, gamma: 0 }
  await new Promise<void>((resolve, reject) => {
    const giveUp = () => reject(new Error('the device has no orientation'))
    setTimeout(giveUp, SENSOR_TIMEOUT)
    const onTurn = ({ alpha, beta, gamma }: DeviceOrientationEvent) => {
      if (alpha === null || beta === null || gamma === null) giveUp()
      else {
        Object.assign(angles, { alpha: alpha * RADIANS, beta: beta * RADIANS, gamma: gamma * RADIANS })
        resolve()
      }
    }
    addEventListener('deviceorientation', onTurn, { signal })
  })
  signal.throwIfAborted()
  return angles
}
