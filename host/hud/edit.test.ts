/*
 * Tests edit boxes on a page from the fixture. Each hook logs its name and arguments, joined by
 * slashes, and the tests compare what `take` hands back since it was last called, which checks the
 * order of the callbacks as well as their number.
 */
import { describe, expect, it } from 'vitest'
import { openTouches } from './fixture.ts'
import type { Edit, ItemDesc } from './types.ts'

describe('edit boxes', () => {
  const setUpEdit = (fields: ItemDesc = {}) => {
    const page = openTouches()
    const hook = (name: string) => ({
      [name]: (...args: unknown[]) => page.events.push([name, ...args].join('/')),
    })
    const names = 'OnEditStart OnEdit OnEditUpdate OnEditEnd OnShowKeyBoard OnKeyBoardSize OnHideKeyBoard'
    const hooks = Object.assign({}, ...`${names} OnEditBoxSize`.split(' ').map(hook))
    // The fields of a test come last, so they can override the defaults and the hooks.
    const edit = page.base.addHud<Edit>({ type: 'edit', w: 100, h: 30, font_size: 20, ...hooks, ...fields })
    return { ...page, edit }
  }
  it('opens with a tap, types, and ends with the next touch elsewhere', () => {
    const page = setUpEdit()
    page.tap(10, 10)
    page.hud.keyboard(500)
    page.hud.editInput('ab')
    page.hud.editReturn()
    // A second tap in the open box must not start it again: the log below holds a single
    // OnEditStart.
    page.tap(10, 10)
    expect([page.hud.editing()?.text, page.edit.getText()]).toEqual(['ab', 'ab'])
    page.tap(700, 700)
    expect(page.take()).toBe(
      'OnEditStart OnShowKeyBoard/0/0 OnShowKeyBoard/500/0 OnEdit OnEditUpdate OnEditEnd OnHideKeyBoard/0',
    )
    expect(page.hud.editing()).toBeNull()
  })
  it.each<[string, (edit: Edit, page: ReturnType<typeof setUpEdit>) => void]>([
    ['endEdit', edit => edit.endEdit()],
    ['hidden', edit => edit.setDisplay(0)],
    ['layer hidden', (_edit, page) => page.base.setDisplay(0)],
    ['keyboard closed', (_edit, page) => page.hud.editClosed()],
  ])('ends by %s', (_name, act) => {
    const page = setUpEdit()
    page.edit.startEdit(1)
    // Callbacks of `startEdit` go through the world's clock, so they need ticks to arrive.
    page.run(2)
    expect(page.take()).toBe('OnEditStart OnShowKeyBoard/0/1')
    act(page.edit, page)
    page.run(2)
    expect(page.take()).toBe('OnEditEnd OnHideKeyBoard/1')
  })
  it('keeps to its limit without cutting a pair, and reports the size it wants', () => {
    const page = setUpEdit({ limit: 3, wrap: 1, auto_resize: 1 })
    page.tap(10, 10)
    page.take()
    // The emoji takes two UTF-16 units, so a limit of 3 would keep half of it; the whole pair
    // goes.
    page.hud.editInput('ab😀')
    expect([page.edit.getText(), page.take()]).toEqual(['ab', 'OnEdit'])
    // The limit is raised first, or the new text would be cut to three units.
    page.edit.setLimit(100)
    page.edit.setText('long enough for a second line')
    page.run(2)
    // Setting text from a script logs no OnEdit, only the new size.
    expect(page.take()).toMatch(/^OnEditBoxSize\/100\/\d+$/)
  })
})
