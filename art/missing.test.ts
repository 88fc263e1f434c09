import { expect, test } from 'vitest'
import { findMissing } from './missing.ts'

/** They show the game itself, so they are recorded when it is complete: films of results, clips of famous matches. */
const later = ['ixo/Pool/video/hiscore*.mp4', 'ixo/Pool/video/**.mp4', 'video/*.mp4']

test('every picture and sound that the game names is there', async () => {
  const missing = await findMissing()
  for (const name of later) missing.delete(name)
  expect(Object.fromEntries(missing)).toEqual({})
})
