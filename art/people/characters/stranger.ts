import { dull } from '../parts/body.ts'
import { heldCue } from '../parts/cue.ts'
import { Bust } from '../parts/placeholders.ts'
import { type Material, rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'

const stone: Material = { colour: rgb('#85807b'), rough: 0.55, shine: 0.04, fuzz: 0.15 }

export const person: Person = {
  background: '#2c4a52',
  turn: 0.24,
  face: { lips: 0.5, neck: 0.28, slim: 0.95 },
  head: face => new Bust(face),
  onHead: () => [],
  onBody: ({ body }) => [
    body.garment(0, stone),
    ...heldCue(stone, dull('#85807b'), { x: 1.12, grip: -1.36, top: 1.34 }),
  ],
}
