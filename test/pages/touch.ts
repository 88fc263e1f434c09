/** A key that counts its clicks, an edit box, and a picture of what the host can show. */
import type { Page } from '../../host/types.ts'

export default (page: Page) => {
  page.init = () => {
    const base = page.form.getLayer('base')
    let clicks = 0
    const count = base.addHud({
      id: 'count',
      pos: [375, 300],
      anchor_h: 1,
      obj: { type: 'text', text: '0', font_size: 80, align_h: 1 },
    })
    base.addHud({
      type: 'key',
      id: 'key',
      pos: [275, 450],
      w: 200,
      h: 100,
      state_up: { type: 'box', color: [0.13, 0.68, 0.53], coner: 24 },
      OnClick(msg: number) {
        if (msg === 1) count.setText(++clicks)
      },
    })
    base.addHud({ type: 'edit', id: 'edit', pos: [175, 650], w: 400, h: 60, font_size: 40, hint: 'name' })
    page.form.setDisplay(1)
  }
}
