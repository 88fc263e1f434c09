/**
 * `npx tsx art/people/look.ts waist 400 mary duke` takes pictures of people (waist, bust or head) and lays them on one
 * sheet in the system's folder for passing files, to be judged by eye. Without names everybody comes.
 */
import { readdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import sharp from 'sharp'
import type { Order } from './craft/hand.ts'
import { personCalled } from './craft/person.ts'
import { onGround, photograph } from './craft/studio.ts'

const [shows = 'waist', side = '300', ...asked] = process.argv.slice(2)
const size = Number(side)
const names = asked.length ? asked : readdirSync('art/people/cast').map(file => file.slice(0, -3))
const across = Math.min(names.length, Math.max(1, Math.floor(1800 / size)))
const tiles = []
for (const [i, name] of names.entries()) {
  const [picture] = await photograph(name, [{ shows: shows as Order['shows'], size }])
  const card = await onGround(picture, size, (await personCalled(name)).ground)
  tiles.push({
    input: await card.png().toBuffer(),
    left: (i % across) * size,
    top: Math.floor(i / across) * size,
  })
}
const height = Math.ceil(names.length / across) * size
const sheet = `${tmpdir()}/people-${names[0]}.png`
await sharp({ create: { width: across * size, height, channels: 3, background: '#000' } })
  .composite(tiles)
  .toFile(sheet)
console.log(sheet)
