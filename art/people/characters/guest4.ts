/*
 * Defines a broad man with a shaven head, glasses and a pale linen shirt.
 */
import { glasses } from '../parts/accessories.ts'
import { cloth, gloss } from '../parts/body.ts'
import { collar } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'

/** Shaven head, dark glasses frame, a calm smile. */
export const person: Person = {
  background: '#2a4a8a',
  turn: -0.25,
  face: {
    skin: '#6e3f28',
    jaw: 1.05,
    iris: '#2a160c',
    lid: 0.46,
    brows: '#100a08',
    brow: [0.335, 0.37, 0.29, 0.042],
    nose: 1.3,
    lips: 0.9,
    smile: 1.1,
    wide: 0.26,
    stubble: 0.5,
    neck: 0.33,
  },
  build: { wide: 1.1 },
  // With no locks in the list, only the crop remains, and its tiny 0.006 makes it look like a
  // shadow of hair.
  onHead: ({ head }) => [
    new Hair([], crop(0.006, hairline(0.7, 0.36, -0.05))).part('#1a100c'),
    ...glasses(head, gloss('#15110f', 0.15), { size: 0.25, thick: 0.03 }),
  ],
  onBody({ body }) {
    // One material serves shirt and collar, so they cannot differ in colour.
    const linen = cloth('#e9eef2')
    return [body.skin('#6e3f28'), body.garment(0.03, linen), ...collar(body, linen)]
  },
}
