import type { Family } from '../forms'
import { nap } from './cloth'
import { lounge } from './lounge'
import { walnut } from './walnut'

/** Surfaces of the table and its room. The shapes themselves are made by the painter when it starts. */
export const surfaces: Family = {
  name: 'surfaces',
  sources: ['art/mesh'],
  async build(out) {
    await out.file('ixo/Pool/mesh/look/nap.webp', await nap())
    await out.file('ixo/Pool/mesh/look/walnut.webp', await walnut())
    const room = await lounge()
    await out.file('ixo/Pool/mesh/look/lounge.webp', room.large)
    await out.file('ixo/Pool/mesh/look/lounge_small.webp', room.small)
  },
}
