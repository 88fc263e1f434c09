/*
 * Looks over the drawn page for faults that need no knowledge of the screen: absent sprites,
 * pictures and sounds, broken or untranslated texts, and texts that do not fit. It walks the
 * picture from layers through items to drawables and text lines, and every check adds to one
 * shared list. Traps are emptied out of the log on the way, so a caller that looks after each step
 * gets each trap once.
 */
import { existsSync } from 'node:fs'
import type { Headless } from '#host/headless.ts'
import type { DrawablePicture, GlyphLine, ItemPicture, Source } from '#host/hud/types.ts'
import { PAGE_W } from '#host/page.ts'
import { PACKAGE_FOLDER } from '#host/services/devices.headless.ts'

/** What a missing value leaves in a text. */
const BROKEN = /\bundefined\b|\bNaN\b|\bnull\b|\[object /
const CHINESE = /\p{Script=Han}/u
/** A text may reach so far beyond its box, page units. */
const SLACK = 4

const packaged = (address: string) => address.replace(/^pool(:\/)?\//, '')
/**
 * Any other address, such as one on a server, never counts as missing.
 */
const isPackaged = (address: string) => /^(images|ixo|audio)\//.test(packaged(address))
const isMissing = (address: string) =>
  isPackaged(address) && !existsSync(`${PACKAGE_FOLDER}/${packaged(address)}`)

/** What is wrong on the page now, and what has gone wrong since the last look. */
export function faultsOf(h: Headless, isOnline: boolean): string[] {
  const { appEnv } = h.page
  const { measures, properties } = h.running.platform
  const faults = h.log.traps.splice(0).map(trap => `trap: ${trap}`)
  const networkError = appEnv.cssLib.txt.error.网络错误

  const checkSource = ({ sheet, sprite, url }: Source) => {
    if (sheet && sprite && !measures.sprite(sheet, sprite)) faults.push(`no sprite ${sprite} in ${sheet}`)
    if (url && isMissing(url)) faults.push(`no picture ${url}`)
  }
  const checkLine = (
    { text, x, w }: GlyphLine,
    { rect }: DrawablePicture,
    item: ItemPicture,
    isClipped: boolean,
  ) => {
    if (BROKEN.test(text)) faults.push(`broken text "${text}"`)
    if (isOnline && text === networkError) faults.push('a network error while the server is up')
    if (properties.Language === 'EN' && CHINESE.test(text) && !isOnline) faults.push(`not English: "${text}"`)
    // A box without a width sets no limit. In one of 100 units a line may run from -4 to 104.
    if (rect.w > 0 && (x < -SLACK || x + w > rect.w + SLACK)) faults.push(`outside its box: "${text}"`)
    // Takes the horizontal scale and the x offset from the matrix. An item that starts at or
    // beyond the right edge of the page is let off.
    const [scale, , , , left] = item.matrix
    if (!isClipped && w * scale > PAGE_W && left < PAGE_W) faults.push(`wider than the page: "${text}"`)
  }
  const checkDrawable = (drawable: DrawablePicture, item: ItemPicture, isClipped: boolean) => {
    if ('source' in drawable) checkSource(drawable.source)
    if (drawable.kind === 'video') checkSource(drawable)
    if (drawable.kind !== 'text') return
    for (const line of drawable.lines) checkLine(line, drawable, item, isClipped)
    // A text can hold drawables of its own, which get the same checks.
    for (const object of drawable.objects) checkDrawable(object, item, isClipped)
  }
  const checkItem = (item: ItemPicture, isClipped: boolean) => {
    // Children of an invisible item are skipped with it, whatever their own alpha.
    if (item.alpha <= 0) return
    for (const drawable of item.drawables) checkDrawable(drawable, item, isClipped || item.clip)
    // Clipping is inherited: one clipping ancestor excuses all texts below it from the page's
    // width.
    for (const child of item.children) checkItem(child, isClipped || item.clip)
  }

  for (const layer of h.hud.picture().layers) for (const item of layer.items) checkItem(item, false)
  for (const { address } of h.takeSounds()) if (isMissing(address)) faults.push(`no sound ${address}`)
  return faults
}
