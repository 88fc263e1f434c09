import type { Face } from './head.ts'

/** What the faces of young women share. */
export const girl: Partial<Face> = {
  slim: 0.94,
  jaw: 0.9,
  eye: 0.23,
  lash: 0.5,
  nose: 0.78,
  noseLong: 0.8,
  lips: 0.65,
  neck: 0.225,
}
