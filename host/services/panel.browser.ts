/** Texts of the host's own panels, by the property "Language". */
const TEXTS = {
  CN: {
    ok: '确定',
    cancel: '取消',
    pick: '选择图片',
    shoot: '拍照',
    close: '关闭',
    open: '在新窗口打开',
    saveAs: '另存为',
    disk: '浏览…',
    bad: '无法读取图片',
  },
  TW: {
    ok: '確定',
    cancel: '取消',
    pick: '選擇圖片',
    shoot: '拍照',
    close: '關閉',
    open: '在新視窗開啟',
    saveAs: '另存為',
    disk: '瀏覽…',
    bad: '無法讀取圖片',
  },
  EN: {
    ok: 'OK',
    cancel: 'Cancel',
    pick: 'Choose a picture',
    shoot: 'Take picture',
    close: 'Close',
    open: 'Open in a new window',
    saveAs: 'Save as',
    disk: 'Browse...',
    bad: 'This picture cannot be read',
  },
}
type PanelTexts = (typeof TEXTS)['EN']
/**
 * A language without texts falls back to CN, and so does a missing one.
 */
export const panelTexts = (language = 'CN'): PanelTexts => TEXTS[language as keyof typeof TEXTS] ?? TEXTS.CN

/**
 * Put into each panel when it is shown, so it leaves the page together with the panel.
 */
const STYLE = `
.panel { position: fixed; inset: 0; margin: auto; box-sizing: border-box; width: min(92vw, 400px); height: fit-content;
  max-height: 92vh; padding: 20px; border: 1px solid #a9722f; border-radius: 18px; color: #f7f0df; background: linear-gradient(#46332a, #241912 34px, #241912 80%, #17100c); color-scheme: dark; font: 17px/1.5 plain, sans-serif }
.panel::backdrop { background: #000a }
.panel h2 { margin: 0 0 14px; font-size: 18px; text-align: center }
.panel input, .panel select, .panel video { width: 100%; box-sizing: border-box; margin-bottom: 14px; font: inherit }
.panel input, .panel select { padding: 8px 12px; border: 1px solid #7a4b1c; border-radius: 10px; outline: 0; color: inherit; background: #140e0b }
.panel input:focus, .panel select:focus { border-color: #e9c27a }
.panel option:checked { background: #178468 }
.panel nav { display: flex; gap: 10px }
.panel button { flex: 1; padding: 10px; border: 1px solid #fbe6b466; border-radius: 24px; color: inherit;
  background: linear-gradient(#86766a, #54463c 45%, #3a2d25); font: inherit; font-weight: 700 }
.panel button:first-child { background: linear-gradient(#62c9ac, #178468 45%, #0a5a47) }
.panel.wide { width: min(96vw, 760px); height: 92vh; display: flex; flex-direction: column }
.panel iframe { flex: 1; margin-bottom: 14px; border: 0; background: #fff }
`

interface Key {
  text: string
  /** A result of false keeps the panel open. */
  press(): unknown
}

/** A small panel above the page. Escape and a tap beside it cancel. One at a time: others wait their turn. */
export class Panels {
  /**
   * Settles once the last panel queued so far has closed.
   */
  #queue: Promise<void> = Promise.resolve()

  /**
   * Fills the panel only when its turn comes, and returns a function that closes it. That function
   * does not call cancelled; Escape and a tap beside the panel do.
   */
  open(
    title: string,
    content: HTMLElement | null,
    keys: readonly Key[],
    cancelled: () => void,
    wide = false,
  ) {
    const panel = document.createElement('dialog')
    const closed = new Promise<void>(done => panel.addEventListener('close', () => done()))
    // Set by close, even before the panel is shown: show then returns at once and the next panel
    // gets its turn.
    let over = false
    const close = () => {
      over = true
      panel.close()
    }
    const show = () => {
      if (over) return
      panel.className = wide ? 'panel wide' : 'panel'
      const style = document.createElement('style')
      style.textContent = STYLE
      const heading = document.createElement('h2')
      heading.textContent = title
      const row = document.createElement('nav')
      for (const { text, press } of keys) {
        const key = document.createElement('button')
        key.textContent = text
        key.onclick = () => {
          if (press() !== false) close()
        }
        row.append(key)
      }
      panel.append(style, ...(title ? [heading] : []), ...(content ? [content] : []), row)
      // Enter in a field or a list presses the first button.
      content?.addEventListener('keydown', event => {
        // While an input method composes, Enter confirms its text and must not press the button.
        if (event.key !== 'Enter' || event.isComposing) return
        event.preventDefault()
        row.querySelector('button')?.click()
      })
      // The tap that opens the panel may end with a click on it.
      let pressed = false
      panel.addEventListener('pointerdown', () => {
        pressed = true
      })
      // Runs in the capture phase, before the buttons' handlers, and stops a click that had no
      // pointerdown on this panel. Clicks from keys or from click() have a detail of 0 and pass.
      panel.addEventListener(
        'click',
        event => event.detail && !pressed && event.stopImmediatePropagation(),
        true,
      )
      // Escape closes a modal dialog by itself after this event, so close is not called here.
      panel.addEventListener('cancel', cancelled)
      panel.addEventListener('click', event => {
        // A click on the backdrop has the dialog as its target, but so has one on its padding; the
        // position tells them apart.
        if (event.target !== panel || inside(panel, event)) return
        cancelled()
        close()
      })
      document.body.append(panel)
      panel.showModal()
      // The queue waits for this promise, so the next panel is shown after this one has left the
      // page.
      return closed.then(() => panel.remove())
    }
    this.#queue = this.#queue.then(show)
    return close
  }
}

function inside(panel: HTMLElement, { clientX, clientY }: MouseEvent) {
  // Both sides are in viewport coordinates. A 400 px panel centred in 1000 px spans 300 to 700, so
  // x = 299 is outside and 300 inside.
  const { left, right, top, bottom } = panel.getBoundingClientRect()
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
}
