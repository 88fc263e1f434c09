import { createHeadless, type Headless } from '#host/headless.ts'
import type { Edit } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { scripts } from '#pool/scripts.ts'

/** The state of the game that is on top. */
export function stateOf({ page }: Headless) {
  const screen = page.appEnv.getTopAppUI()
  return screen instanceof GameUI ? screen.ixo : null
}

/** An editor, opened with its button on the entry screen, and worked with mouse and keyboard. */
export async function openEditor(buttonId: 'BtnEdit' | 'BtnEditSnk') {
  const h = await createHeadless({ scripts, properties: { DeviceType: 'PC' } })
  h.until(() => h.page.appEnv.uiPoolStart?.curMode, 5000)
  h.tick(60)
  const [x, y] = h.page.appEnv.uiPoolStart?.uiBox.requireItem(buttonId).local2Scr([0, 0]) ?? []
  h.tap(x, y)
  h.until(() => stateOf(h)?.curState, 10_000)
  h.tick(200)
  const ixo = stateOf(h)
  if (!ixo) throw new Error('no editor has opened')
  const editor = ixo.stEditTab
  const item = (id: string) => editor.hud.uiBox.requireItem(id)
  const onPage = ([x, y]: V3): [number, number] => {
    const point = [x, y, 0]
    ixo.stage.getMajorView().getCamera().space2Screen(point)
    return [point[0] * h.page.getW(), point[1] * h.page.getH()]
  }
  const click = (...ids: string[]) => {
    for (const id of ids) {
      h.tick(10)
      const [x, y] = item(id).local2Scr([15, 15])
      h.tap(x, y)
      h.tick(3)
    }
  }
  return {
    h,
    editor,
    item,
    click,
    /** Presses at the first point of the table, and lets go at the last. */
    drag(...points: V3[]) {
      for (const [i, [x, y]] of points.map(onPage).entries()) {
        h.input({ kind: i ? 'move' : 'press', pen: 0, x, y })
        if (i === points.length - 1) h.input({ kind: 'lift', pen: 0, x, y })
        h.tick(2)
      }
    },
    /** Returns what the field shows afterwards. */
    type(id: string, text: string) {
      const edit = item(id).requireItem<Edit>('Value')
      edit.setText(text)
      edit.OnEditUpdate?.()
      return edit.getText()
    },
    save(name: string) {
      h.answers.saveToFile.push(name)
      click('BtnSave')
    },
    load(name: string, text?: string) {
      h.answers.openFile.push({ name, text })
      click('BtnLoad')
    },
    lastAlert: () => h.dialogs.findLast(({ name }) => name === 'alert')?.args[0],
    /** The second window, once its stage can be played or it has said why not. */
    async testPlay() {
      click('BtnAim')
      const page = h.device.findLast(({ name }) => name === 'openPage')?.args[0]
      const second = await createHeadless({ scripts, page: String(page), storage: h.storage })
      second.until(() => stateOf(second)?.curState || second.dialogs.length, 20_000)
      return second
    },
  }
}
