import type { Person } from '../render/person.ts'
import { person as nobody } from './nobody.ts'

/** The first of the avatars to choose from. */
export const person: Person = { ...nobody, background: '#2c4a52', turn: 0.24 }
