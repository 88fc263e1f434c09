/*
 * Compares with an empty object, so a failure lists each missing name with its script.
 */
import { expect, test } from 'vitest'
import { findMissing } from './missing.ts'

test('every picture and sound that the game names is there', async () => {
  expect(Object.fromEntries(await findMissing())).toEqual({})
})
