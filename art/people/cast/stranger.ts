/*
 * Defines a bare bust that holds a cue.
 */
import type { Person } from '../craft/person.ts'
import { rgb, type Stuff } from '../craft/stuff.ts'
import { Bust } from '../wardrobe/bare.ts'
import { dull } from '../wardrobe/body.ts'
import { heldCue } from '../wardrobe/cue.ts'

/**
 * Shared by the garment and the cue's first argument, so both match; the `dull` colour below
 * repeats its hex value and must be changed with it.
 */
const stone: Stuff = { colour: rgb('#85807b'), rough: 0.55, shine: 0.04, fuzz: 0.15 }

export const person: Person = {
  ground: '#2c4a52',
  turn: 0.24,
  face: { lips: 0.5, neck: 0.28, slim: 0.95 },
  head: face => new Bust(face),
  onHead: () => [],
  onBody: ({ body }) => [
    body.garment(0, stone),
    ...heldCue(stone, dull('#85807b'), { x: 1.12, grip: -1.36, top: 1.34 }),
  ],
}
