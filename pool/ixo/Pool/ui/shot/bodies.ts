import type { Placed } from '#host/scene/types.ts'
import type { Ball } from '../../game/rules/types.ts'

/** Types of objects on the table. Each object has a flag with the name of its type. */
export type BodyKind = 'ball' | 'coin' | 'shield' | 'wall' | 'hole' | 'floor'
type Body = Placed & Partial<Record<BodyKind, 1>>

export const isKind = (body: Body | null, kind: BodyKind) => !!body?.[kind]
export const isBall = (body: Placed | null): body is Ball => isKind(body, 'ball')
export const isCushion = (body: Placed) => isKind(body, 'wall')
