import type { ARObj as HostARObj } from '#host/scene/types.ts'

/** The camera of an AR game, with the methods that letter keys call. */
export type ARObj = Pick<HostARObj, 'fakeMove' | 'fakeRotUp' | 'fakeRotRight'>

const STEP = 0.05

const MOVES: Readonly<Record<string, (camera: ARObj) => void>> = {
  W: camera => camera.fakeMove([0, 0, -STEP]),
  S: camera => camera.fakeMove([0, 0, STEP]),
  A: camera => camera.fakeMove([0, -STEP, 0]),
  D: camera => camera.fakeMove([0, STEP, 0]),
  R: camera => camera.fakeMove([-STEP, 0, 0]),
  F: camera => camera.fakeMove([STEP, 0, 0]),
  Q: camera => camera.fakeRotUp(STEP),
  E: camera => camera.fakeRotUp(-STEP),
  T: camera => camera.fakeRotRight(STEP),
  G: camera => camera.fakeRotRight(-STEP),
}

/** Moves the camera by a letter key. `message` is 0 for a key that is pressed, and 2 for one that repeats. */
export function moveARCamera(camera: ARObj | null, message: number, key: number) {
  if (camera && message !== 1) MOVES[String.fromCharCode(key)]?.(camera)
}
