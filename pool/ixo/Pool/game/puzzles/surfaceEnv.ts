import type { ARStart } from '../ar/arStart.ts'
import { OwnGameEnv } from '../table/ownGameEnv.ts'

/** A puzzle that starts once the device has found a real surface. */
export abstract class SurfaceEnv extends OwnGameEnv {
  abstract readonly ar: ARStart

  override OnGameLoaded() {
    this.ar.prompt()
  }
  protected override leaveTable() {
    this.ar.stop()
  }
}
