/**
 * `npx tsx art/people/preview.ts waist 400 mary duke` takes pictures of people (waist, bust or head) and lays them on one
 * sheet in the system's temporary folder, to be judged by eye. Without names everybody comes.
 */
import { readdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import sharp from 'sharp'
import { loadPerson } from './render/person.ts'
import { onBackground, renderPortraits } from './render/portrait.ts'
import type { RenderJob } from './render/worker.ts'

const [shows = 'waist', side = '300', ...asked] = process.argv.slice(2)
const size = Number(side)
const names = asked.length ? asked : readdirSync('art/people/characters').map(file => file.slice(0, -3))
const across = Math.min(names.length, Math.max(1, Math.floor(1800 / size)))
const tiles = []
for (const [i, name] of names.entries()) {
  const [picture] = await renderPortraits(name, [{ shows: shows as RenderJob['shows'], size }])
  const card = await onBackground(picture, size, (await loadPerson(name)).background)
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
