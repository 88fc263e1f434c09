import { Body, type Build } from '../parts/body.ts'
import { type Face, Head, plainFace } from '../parts/head.ts'
import { Figure } from './figure.ts'
import type { Material, Part } from './material.ts'
import type { Vec3 } from './sdf.ts'

/** What hair, clothes and props are fitted to. */
export interface Fitting {
  head: Head
  body: Body
  skin: Material
}

/** The description of one character. */
export interface Person {
  /** Colour behind the head. */
  background: string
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
  const fit: Fitting = { head, body, skin: parts[0].material }
  const turn: Vec3 = [person.nod ?? 0.03, person.turn ?? 0.25, person.lean ?? 0]
  return new Figure([
    { parts: [...parts, ...person.onHead(fit)], turn, about: [0, -0.75, -0.1], slim: face.slim },
    { parts: person.onBody(fit), move: [0, 0.27 - (person.tall ?? 0), 0] },
  ])
}

/** Each character has a file in `characters`. */
export async function loadPerson(name: string): Promise<Person> {
  const { person } = (await import(`../characters/${name}.ts`)) as { person: Person }
  return person
}
