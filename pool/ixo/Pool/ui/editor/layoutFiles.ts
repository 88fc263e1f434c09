import type { FileRecord } from '#host/types.ts'
import { CheckError } from '#protocol/check.ts'
import {
  checkLayout,
  formatLayout,
  hasCall,
  type LayoutRecord,
  parseLayout,
} from '../../game/editor/layoutFile.ts'
import type { stEditTab } from './stEditTab.ts'

const PATTERNS = ['*.js', '*.*']
/** Cookies that tell the test game in the second window which file to load. */
const COOKIES = 'QEVPoolPath'
const LOAD_FAILED = 'Tab load failed!'

/** Saves and loads the edited layout, and starts a test game in a second window. */
export class LayoutFiles {
  /** The test game will start as soon as the designer has chosen a file. */
  #isGo2Aim = false
  #path = ''

  constructor(private readonly editor: stEditTab) {}

  get #page() {
    return this.editor.ixo.page
  }
  /** Whether the editor has closed. A dialog can still answer after that. */
  get deadOut() {
    return this.editor.ixo.deadOut
  }

  setFilePath(path: string) {
    const name = this.editor.nameOf(this.#page.tqz.getFileName(path))
    this.#path = path
    this.#page.setCookie(COOKIES, 'TAB', path, 0)
    this.#page.setCookie(COOKIES, 'TABName', name, 0)
    this.editor.hud.uiBox.requireItem('FilenameObj').setText(name)
  }
  /** Runs `work`. If it finds wrong data, the designer gets a message and null is returned. */
  #checked<T>(failure: string, work: () => T): T | null {
    try {
      return work()
    } catch (error) {
      if (!(error instanceof CheckError)) throw error
      this.#page.tqz.Dialogs.alert(`${failure}\n${error.message}`)
      return null
    }
  }

  /** The record to save. Throws a `CheckError` when it could not be loaded again. */
  record() {
    const { attributes, logic, testShot } = this.editor
    const record = attributes.getAttToVO()
    if (testShot.preSaveVO) Object.assign(record, testShot.preSaveVO)
    else logic.saveStateToVO(record)
    logic.fillDefaults(record)
    checkLayout(record, logic)
    return record
  }
  saveTab() {
    const record = this.#checked('Tab save failed!', () => this.record())
    if (!record) return
    const text = () => formatLayout(record)
    const saved = (path: string) => this.#saved(path, record)
    this.#page.tqz.Dialogs.saveToFile(text, PATTERNS, saved, this, this.#path)
  }
  /** Called after a save. Unfinished layouts are saved, too, with a message about what a stage would do with them. */
  #saved(path: string, record: LayoutRecord) {
    const { logic } = this.editor
    const { playedCoins } = logic
    const unplayed = logic.unplayedCoins().length
    const fault = logic.faultOfStage(record)
    const limit = playedCoins ? `only its first ${playedCoins} coins` : 'no coins'
    const notes = [
      ...(unplayed ? [`This stage plays ${limit}: it leaves out the ${unplayed} marked red.`] : []),
      ...(fault ? [`It cannot be played yet: ${fault}.`] : []),
    ]
    this.#useFile(path)
    if (notes.length) this.#page.tqz.Dialogs.alert(['Saved.', ...notes].join('\n'))
  }

  loadTab() {
    this.#page.tqz.Dialogs.openFile('Open Tab State', PATTERNS, this.#read, this, this.#path)
  }
  #read(file: FileRecord | null) {
    if (!file) return
    const load = this.#page.loadFileText(file.value)
    load.onError = () => this.#page.tqz.Dialogs.alert(LOAD_FAILED)
    load.onLoad = () => {
      const text = load.getText()
      if (this.deadOut || !this.loadText(text)) return
      this.#page.keepFileText(file.filename, text)
      if (hasCall(text))
        this.#page.tqz.Dialogs.alert('Loaded.\nThe file also contains a call; only its record is read.')
      this.#useFile(file.filename)
    }
  }
  /** Loads a layout from a text. A text that is not one changes nothing. */
  loadText(text: string) {
    const record = this.#loadTable(text)
    if (record) this.editor.attributes.loadAttFmVO(record)
    return !!record
  }
  /** For developers: loads the table of a logged shot, and keeps the settings and the current file. Uncalled. */
  loadTabC() {
    const text = this.#page.getCookie('PoolSim', 'ShootLog')
    if (text) this.#loadTable(text)
  }
  #loadTable(text: string) {
    const { editor } = this
    return this.#checked(LOAD_FAILED, () => {
      const record = parseLayout(this.#page.tqz, text)
      const { aimDit } = checkLayout(record, editor.logic)
      editor.resetUIState()
      editor.logic.loadStateFmVO(record)
      editor.refresh()
      if (aimDit) editor.testShot.showAim(aimDit)
      return record
    })
  }
  #useFile(path: string) {
    this.setFilePath(path)
    if (this.#isGo2Aim) this.gotoAimMode()
  }

  /** Starts a test game with the current file as it was last saved or loaded, or asks for a file first. */
  enterAimMode() {
    if (this.#path) return this.gotoAimMode()
    this.#isGo2Aim = true
    this.loadTab()
  }
  gotoAimMode() {
    const page = this.#page
    const { System, Dialogs, shellExec } = page.tqz
    this.#isGo2Aim = false
    page.setCookie('QEVPool', 'DemoName', this.editor.demoName, 0)
    const args = `-e "${page.genURL('qev_stage.jml')}" -doc ${System.getProperty('DocPath')}`
    if (!shellExec(`${System.getProperty('AppPath')}/Pelmoor.app`, args))
      Dialogs.alert('The test play needs a second window. Please allow pop-ups for this page.')
  }
}
