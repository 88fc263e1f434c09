/*
 * Defines a person with a `Bust` for a head, nothing on it, and one rough grey garment.
 */
import type { Person } from '../craft/person.ts'
import { rgb } from '../craft/stuff.ts'
import { Bust } from '../wardrobe/bare.ts'

export const person: Person = {
  ground: '#3b3631',
  turn: -0.2,
  face: { lips: 0.5, neck: 0.28, slim: 0.95 },
  head: face => new Bust(face),
  onHead: () => [],
  onBody: ({ body }) => [body.garment(0, { colour: rgb('#85807b'), rough: 0.55, shine: 0.04, fuzz: 0.15 })],
}
