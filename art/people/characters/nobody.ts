import { Bust } from '../parts/placeholders.ts'
import { rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#3b3631',
  turn: -0.2,
  face: { lips: 0.5, neck: 0.28, slim: 0.95 },
  head: face => new Bust(face),
  onHead: () => [],
  onBody: ({ body }) => [body.garment(0, { colour: rgb('#85807b'), rough: 0.55, shine: 0.04, fuzz: 0.15 })],
}
