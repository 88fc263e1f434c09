import type { Target } from '../target.ts'
import { bones } from './bones.ts'
import { nap } from './cloth.ts'
import { lounge } from './lounge.ts'
import { walnut } from './walnut.ts'

/** Textures of the table and its room. The renderer generates the geometry at start. */
export const surfaces: Target = {
  name: 'surfaces',
  sources: ['art/mesh'],
  async build(out) {
    await out.file('ixo/Pool/mesh/look/nap.webp', await nap())
    await out.file('ixo/Pool/mesh/look/walnut.webp', await walnut())
    await out.file('bones.json', JSON.stringify(bones))
    await out.file('ixo/Pool/mesh/look/lounge.webp', await lounge())
  },
}
