import { expect, test } from 'vitest'
import { openPage, started } from './open.ts'

test('a page draws, takes touches and typing, and finds them again after a reload', async () => {
  const { page, tick, shot } = await openPage('touch')
  const kept = () =>
    page.evaluate(() => ['clicks', 'name'].map(key => window.host!.running.page.getCookie('Touch', key)))
  await tick(2)
  const before = await shot()
  // The page is 750 wide, the window 375.
  await page.mouse.click(187, 250)
  await tick(2)
  await page.mouse.click(187, 340)
  await tick(2)
  // The letters of a word that is being composed may be more than the box takes.
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['yi', 'yi gan']) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: -1 })
    await tick(2)
  }
  await keyboard.send('Input.insertText', { text: '逸杆' })
  await tick(2)
  expect(await kept()).toEqual(['1', '逸杆'])
  await page.keyboard.press('Backspace')
  await page.mouse.click(187, 250)
  await tick(2)
  expect(before.equals(await shot('/tmp/touch.png'))).toBe(false)

  await page.reload()
  await started(page)
  expect(await kept()).toEqual(['2', '逸'])
})

test('what is typed right after Tab never carries one box into the next', async () => {
  const { page, tick } = await openPage('touch')
  await tick(2)
  await page.mouse.click(187, 340)
  await tick(2)
  await page.keyboard.type('abc')
  await page.keyboard.press('Tab')
  // The tick that moves the focus is still to come.
  await page.keyboard.type('d')
  await tick(2)
  await page.keyboard.type('e')
  await tick(2)
  expect(await page.evaluate(() => window.host!.running.page.getCookie('Touch', 'next'))).toBe('e')
})
