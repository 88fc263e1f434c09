/** A button that counts its clicks and an edit box; what was clicked and typed is kept on the device. */
import type { Edit } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'

export default (page: Page) => {
  page.init = () => {
    const base = page.form.getLayer('base')
    const kept = (key: string) => page.getCookie('Touch', key)
    // An empty or missing count shows as 0.
    const text = { type: 'text', text: kept('clicks') || '0', font: 'c1', font_size: 80, align_h: 1 } as const
    const count = base.addHud({ pos: [375, 300], w: 200, h: 90, anchor_h: 1, obj: text })
    base.addHud({
      type: 'key',
      pos: [275, 450],
      w: 200,
      h: 100,
      state_up: { type: 'box', color: [0.13, 0.68, 0.53], coner: 24 },
      OnClick(msg: number) {
        if (msg !== 1) return
        // The count is read back from the store at each click and not held in a variable, so it
        // goes on from the last visit: a kept 4 becomes 5, and the label then shows what was
        // stored.
        page.setCookie('Touch', 'clicks', String(Number(kept('clicks')) + 1), 0)
        count.setText(kept('clicks'))
      },
    })
    const edit = base.addHud<Edit>({
      type: 'edit',
      pos: [175, 650],
      w: 400,
      h: 60,
      font_size: 40,
      text: kept('name'),
      hint: 'name',
      limit: 4,
      OnEdit: () => page.setCookie('Touch', 'name', edit.getText(), 0),
      // `next` is declared further down; the arrow reads it only when this box reports a tab, by
      // which time it exists.
      OnEditTab: () => next.startEdit(),
    })
    const next = base.addHud<Edit>({ type: 'edit', pos: [175, 750], w: 400, h: 60, font_size: 40 })
    next.OnEdit = () => page.setCookie('Touch', 'next', next.getText(), 0)
    page.form.setDisplay(1)
  }
}
