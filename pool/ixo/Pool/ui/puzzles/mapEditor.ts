import type { Item } from '#host/hud/types.ts'
import type { FileRecord } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { cellOf } from '../../game/puzzles/pieces.ts'
import { miniGameOf } from '../miniGame/miniGameScreen.ts'
import { editorLayout, type Tool } from './editorLayout.ts'
import { asMap, readField, writeField } from './mapFile.ts'

const PATTERNS = ['*.tab', '*.*']
/** Cookie with the name of the last saved file. The table editor uses the same one. */
const LAST_FILE = ['QEVPoolPath', 'TAB'] as const

/** The designers' editor for maps of the ball field. A press adds or removes a piece, and maps are kept in files. */
export class MapEditor {
  readonly uiBox: Item
  #tool: Tool = 1

  constructor(readonly ixo: Ixo) {
    this.uiBox = ixo.gameUIBox.appendNewChild(
      editorLayout(ixo.cssLib, {
        choose: (tool, id) => this.edSetColor(tool, id),
        move: step => this.edMove(step),
        save: () => this.saveMap(),
        load: () => this.loadMap(),
        close: () => miniGameOf(ixo).showMenu(),
      }),
    )
  }

  get #field() {
    return this.ixo.gameEnv.stage.getPuzMap()
  }
  /** Whether the stage has closed. A dialog can still answer after that. */
  get deadOut() {
    return this.ixo.deadOut
  }

  edSetColor(tool: Tool, buttonId: string) {
    this.#tool = tool
    this.uiBox.requireItem('HudCur').setPos(this.uiBox.requireItem(buttonId).getPos())
  }
  edMove(step: number) {
    this.#field.setTgtPos(this.#field.getTgtPos() + step)
  }
  OnEditTouch(x: number, y: number) {
    const cell = this.#tool === null ? null : cellOf(this.#tool)
    if (cell) this.#field.initBallAtPos(x, y, cell)
    else this.#field.removeBallAtPos(x, y)
  }

  saveMap() {
    const { page } = this.ixo
    const done = () => page.tqz.DBOut('Save done!!')
    page.tqz.Dialogs.saveToFile(this.#textFor, PATTERNS, done, this, page.getCookie(...LAST_FILE))
  }
  #textFor(name: string) {
    const { page } = this.ixo
    page.setCookie(...LAST_FILE, name, 0)
    return page.tqz.toJSON({ map: readField(this.#field) })
  }

  loadMap() {
    const { page } = this.ixo
    page.tqz.Dialogs.openFile('Open Tab State', PATTERNS, this.#read, this, page.getCookie(...LAST_FILE))
  }
  #read(file: FileRecord | null) {
    if (!file) return
    const load = this.ixo.page.loadFileText(file.value)
    load.onLoad = load.onError = () => this.#apply(file.filename, load.getText())
  }
  /** Loads a map. If the file cannot be read, the field does not change. */
  #apply(name: string, text: string) {
    const { page } = this.ixo
    const { Dialogs, fromJSON } = page.tqz
    if (this.deadOut) return
    const map = asMap(fromJSON(text))
    if (!map) {
      Dialogs.alert('Tab load failed!')
      return
    }
    page.keepFileText(name, text)
    const bombs = writeField(this.#field, map)
    if (bombs) Dialogs.alert(`Bombs left out: ${bombs}`)
  }
}
