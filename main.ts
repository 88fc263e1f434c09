import { startBrowser } from './host/browser.ts'
import { scripts } from './pool/scripts.ts'

startBrowser({
  scripts,
  canvas: document.querySelector<HTMLCanvasElement>('#game')!,
  splash: document.querySelector<HTMLElement>('#splash')!,
})
