import type { Ixo } from '../ixo.ts'
import type { Position } from './position.ts'
import { SoloSnooker } from './soloSnooker.ts'
import { UNDOS } from './table.ts'

/**
 * The rules for a position under test. It starts with the scores as they stand, stores nothing, and allows one undo.
 */
class lgc147Edit extends SoloSnooker {
  override readonly suggestsUndo = false
  override undoVO: Position | null = null
  override curUndoVO: Position | null = null

  protected startFrom(position: Position) {
    this.layOut(position)
    this.curRound = 0
    this.undoCount = position.undoCount ?? UNDOS
  }
  override logAimStart() {
    super.logAimStart()
    this.undoVO = this.curUndoVO
    this.curUndoVO = this.getRoundSnap()
  }
  override undoGame(): 0 | 1 {
    if (!this.undoVO || this.undoCount <= 0) return 0
    this.undoTo(this.undoVO)
    return 1
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgc147Edit: lgc147Edit
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgc147Edit', new lgc147Edit(ixo))
