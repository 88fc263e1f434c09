/*
 * Drives the photo viewers with simulated fingers and wheel against a test server, and checks
 * where the pager rests, when pictures are freed and what the album's menu does. The tests share
 * one server and the player `ann`, so what one leaves behind is there for the next. That is why
 * the viewer tests end with a press that closes the viewer.
 */
import { readFileSync } from 'node:fs'
import { afterAll, expect, test, vi } from 'vitest'
import { testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { playerAtScreen } from '../../forms/fixture.ts'
import type { PictureScreen } from './pictureScreen.ts'

const server = await testServer()
afterAll(() => server.close())
const ann = await playerAtScreen(server)
const { h, app } = ann
const { tips } = app().cssLib.txt
const pics = ['avt/user1', 'avt/user2', 'avt/user3']

const pager = () => (app().getTopAppUI() as PictureScreen).pager
const finger = (kind: 'press' | 'move' | 'lift', x: number) => h.input({ kind, pen: 0, x, y: 600 })
function drag(dx: number, ticks: number) {
  const start = dx > 0 ? 100 : 700
  finger('press', start)
  for (let i = 1; i <= ticks; i++) {
    h.tick()
    finger('move', start + (dx * i) / ticks)
  }
  finger('lift', start + dx)
  h.tick(60)
}
/**
 * A press is long from 60 ticks on. `curPmt` is read before the lift, so the result tells a menu
 * that opens during the hold from one that opens on release.
 */
function hold(ticks: number) {
  finger('press', 300)
  h.tick(ticks)
  const atHold = app().curPmt
  finger('lift', 300)
  h.tick(40)
  return atHold
}

// 200 in 5 ticks is about 40 units a tick: a flick for `uiPicView`, but too slow for `uiPreview`,
// which turns in the 500 case by distance. Drags past the first or last picture come back.
test.each([
  // Screen, first picture, distance, ticks, picture at the end
  ['uiPicView', 1, -500, 60, 2],
  ['uiPicView', 1, -200, 60, 1],
  ['uiPicView', 1, 200, 5, 0],
  ['uiPicView', 0, 600, 5, 0],
  ['uiPicView', 2, -600, 5, 2],
  ['uiPreview', 1, 200, 5, 1],
  ['uiPreview', 1, 500, 60, 0],
] as const)('%s at %i, dragged by %i in %i ticks, rests on %i', async (name, idx, dx, ticks, end) => {
  await ann.open(name, { pics, infos: pics, idx, userId: 'other', imgIds: [] })
  drag(dx, ticks)
  expect(pager()).toMatchObject({ curPicIdx: end, isMoving: false, current: { pose: { x: 0, y: 0 } } })
  expect(pager().current.picURL).toContain(`${pics[end]}.jpg`)
  hold(90)
  expect(ann.screen()).toBe('uiMainDock')
})

test.each([
  ['uiPicView', 2],
  ['uiPreview', 2.5],
] as const)('%s zooms up to %d by pinch and out by wheel', async (name, scale) => {
  await ann.open(name, { pics, infos: pics, idx: 1, userId: 'other', imgIds: [] })
  // A factor of 3 is above both limits, so the picture has to settle back to the screen's own
  // largest scale.
  for (const state of [1, 2] as const) h.input({ kind: 'pinch', x: 740, y: 600, factor: 3, state })
  h.tick(60)
  expect([pager().curPicIdx, pager().current.pose.scale]).toEqual([1, scale])
  // Nine notches shrink by 1.25 ** 9, about 7.5, which would end below 1 from either scale, so the
  // zoom stops at 1.
  h.input({ kind: 'wheel', x: 100, y: 100, notches: 9, sideways: false, shift: false })
  h.tick()
  expect(pager().current.pose).toMatchObject({ x: 0, y: 0, scale: 1 })
  hold(1)
})

test('a missing picture leaves a mark, and pictures are freed after the viewer has closed', async () => {
  const freePicture = vi.fn()
  Object.assign(h.running.platform.loader, { freePicture })
  await ann.open('uiPicView', { pics: ['nte/gone', 'avt/user9'], idx: 0, picSize: '512' })
  // Frame 2 is the right neighbour, which loads `avt/user9` while the missing picture is the
  // current one.
  await waitInRealTime(h, () => ann.has('Broken') && pager().picFrames[2].picLoaded)
  const shown = pager().picFrames[2].picURL
  h.tick(400)
  expect(freePicture).not.toHaveBeenCalledWith(shown)
  hold(1)
  h.tick(400)
  expect(freePicture).toHaveBeenCalledWith(shown)
})

test('a photo is added to the album, made the avatar and deleted', async () => {
  const me = app().data.editUserInfo.myUserInfo!
  await ann.open('uiUserPhotos', { id: me.userId, photo: me.photo })
  h.answers.choosePhoto.push(null, { w: 256, h: 256, bytes: readFileSync('public/images/avt/user5_256.jpg') })
  // The first choice is answered with null and adds nothing; the second adds the photo.
  for (const count of [0, 1]) {
    await ann.tap('framesKey7')
    await ann.choose(1)
    expect([me.albumPhotos.length, app().curPmt]).toEqual([count, null])
  }
  const { url } = me.albumPhotos[0]!

  const bob = await playerAtScreen(server, { seed: 2 })
  await bob.open('uiUserPhotos', { id: me.userId, photo: '' })
  await waitInRealTime(bob.h, () => bob.has('framesKey7'))
  expect(bob.has('framesKey1')).toBe(false)

  // The two successes close the viewer and the refusal leaves it open, so `uiBrowsePhotos` is
  // still the screen at the end.
  for (const [slot, choice, message] of [
    [7, 0, tips.设置头像成功],
    [7, 1, tips.删除照片成功],
    [0, 1, tips.头像不可删除],
  ] as const) {
    await ann.tap(`framesKey${slot}`)
    expect(hold(62)).toBe(app().dlgMenu)
    await ann.choose(choice)
    expect(await ann.message()).toBe(message)
    h.tick(40)
  }
  expect([me.photo, me.albumPhotos, ann.screen()]).toEqual([url, [], 'uiBrowsePhotos'])

  await ann.open('uiPreview', {
    infos: [url],
    idx: 0,
    userId: me.userId,
    imgIds: [{ url, id: 0 }],
    isOpenPmt: 1,
  })
  // The elements are evaluated in order: no menu during the hold, then the menu after the lift.
  expect([hold(62), app().curPmt]).toEqual([null, app().dlgMenu])
})
