import { Body, type Build } from '../wardrobe/body.ts'
import { type Face, Head, plainFace } from '../wardrobe/head.ts'
import type { Spot } from './clay.ts'
import { Figure } from './figure.ts'
import type { Part, Stuff } from './stuff.ts'

/** What hair, dress and things in hand are made from and fitted to. */
export interface Fitting {
  head: Head
  body: Body
  skin: Stuff
}

/** One person, as a list of what makes him different. */
export interface Person {
  /** Colour behind the head. */
  ground: string
  /** How the head is turned to a side, nods, and leans. */
  turn?: number
  nod?: number
  lean?: number
  /** Length of the neck over the usual one. */
  tall?: number
  face: Partial<Face>
  /** Another kind of head than a human one. */
  head?(face: Face): Head
  build?: Partial<Build>
  onHead(fit: Fitting): Part[]
  onBody(fit: Fitting): Part[]
}

export function figureOf(person: Person): Figure {
  const face: Face = { ...plainFace, ...person.face }
  const head = person.head?.(face) ?? new Head(face)
  const body = new Body({ wide: 1, belly: 0, bust: 0, neck: face.neck, ...person.build })
  const parts = head.parts()
  const fit: Fitting = { head, body, skin: parts[0].stuff }
  const turn: Spot = [person.nod ?? 0.03, person.turn ?? 0.25, person.lean ?? 0]
  return new Figure([
    { parts: [...parts, ...person.onHead(fit)], turn, about: [0, -0.75, -0.1], slim: face.slim },
    { parts: person.onBody(fit), move: [0, 0.27 - (person.tall ?? 0), 0] },
  ])
}

/** Everybody has a file of his own in `cast`. */
export async function personCalled(name: string): Promise<Person> {
  const { person } = (await import(`../cast/${name}.ts`)) as { person: Person }
  return person
}
