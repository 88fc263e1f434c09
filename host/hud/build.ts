import type { HudItem } from './item.ts'
import type { ItemDesc } from './types.ts'
import { otherSpelling, type World } from './world.ts'

type AnyFields = Record<string, unknown>
type Hook = (this: unknown) => void

/** Merges a description over those in its `css`. All lifecycle hooks run, the inner ones first. */
function merge(desc: ItemDesc): ItemDesc {
  if (!desc.css) return desc
  const under = merge(desc.css) as AnyFields
  const out: AnyFields = { ...under }
  for (const name in desc) {
    const value = (desc as AnyFields)[name]
    if (name === 'css' || value === undefined) continue
    if (/^on[A-Z]/i.test(name)) delete out[otherSpelling(name)]
    out[name] = value
  }
  for (const hook of ['OnCreate', 'OnFree']) {
    const other = otherSpelling(hook)
    const first = (under[hook] ?? under[other]) as Hook | undefined
    const second = ((desc as AnyFields)[hook] ?? (desc as AnyFields)[other]) as Hook | undefined
    if (!first || !second) continue
    delete out[other]
    out[hook] = function (this: unknown) {
      first.call(this)
      second.call(this)
    }
  }
  return out as ItemDesc
}

/** Builds an item with all below it, then calls `OnCreate`, on children before their parent. */
export function build(world: World, source: ItemDesc, parent: HudItem, at?: number): HudItem {
  const desc = merge(source)
  const type = desc.type ?? 'item'
  let Kind = world.kinds.items[type]
  if (!Kind) {
    world.reportMisuse(`unknown item type "${type}"`, desc.id || 'item')
    Kind = world.kinds.items.item
  }
  const item = new Kind(world, desc)
  const api = item.api as unknown as AnyFields
  for (const name in desc) if (!Kind.fields.has(name)) api[name] = (desc as AnyFields)[name]
  item.createDrawables(desc)
  for (const ani of desc.anis ?? []) {
    const animation = world.createAnimation(ani)
    if (animation) item.addAnimation(animation)
  }
  parent.append(item, at)
  item.parentSized()
  for (const child of desc.children ?? []) if (child) build(world, child, item.body)
  world.call(item.api, 'OnCreate')
  // The script may have added the item to a parent that was freed meanwhile.
  if (parent.freed) parent.remove(item)
  return item
}
