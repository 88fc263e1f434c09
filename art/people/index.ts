import type { Sharp } from 'sharp'
import type { Output, Target } from '../target.ts'
import { loadPerson } from './render/person.ts'
import { onBackground, renderPortraits } from './render/portrait.ts'

const STORY = 'ixo/Pool/images/Story'

/** Story characters: the name of their pictures, and who they are. */
const characters: [code: string, name: string][] = [
  ['Ch1', 'baoni'],
  ['Ch2', 'pandong'],
  ['Ch3', 'shanshan'],
  ['Ch4', 'haotian'],
  ['Ch5', 'lisa'],
  ['Ch6', 'xiaobao'],
  ['Ch7', 'mandy'],
  ['Ch8', 'liu'],
  ['Ch9', 'diris'],
  ['Ch10', 'wang'],
  ['Ch11', 'feifei'],
  ['Ch12', 'linhao'],
  ['Ch13', 'yaoyao'],
  ['Ch14', 'jake'],
  ['Ch15', 'mary'],
  ['Ch16', 'duke'],
  ['Ch17', 'william'],
  ['Ch18', 'emma'],
  ['Ch19', 'liang'],
  ['Ch20', 'xiaoman'],
  ['Dostrel', 'yuheng'],
]

/** The avatars that a player can choose, in the order of the server's list. */
const avatars = [
  'stranger',
  'fox',
  'panda',
  'cat',
  'owl',
  'tiger',
  'bear',
  'rabbit',
  'wolf',
  'deer',
  'penguin',
]

/** Made-up players who run past while an opponent is sought. */
const guests = ['guest1', 'guest2', 'guest3', 'guest4', 'guest5']

const target = (name: string, build: (out: Output) => Promise<void>): Target => ({
  name: `people-${name}`,
  sources: [
    'art/people/render',
    'art/people/parts',
    'art/people/index.ts',
    `art/people/characters/${name}.ts`,
  ],
  build,
})

const jpg = (picture: Sharp, side: number) =>
  picture
    .clone()
    .resize(side)
    .jpeg({ quality: side > 256 ? 84 : 88, mozjpeg: true })
    .toBuffer()

/** Pictures that the game server hands out as photos: the plain name is 512 large, the others say their size. */
async function writePhotos(name: string, photo: string, out: Output): Promise<void> {
  const [picture] = await renderPortraits(name, [{ shows: 'bust', size: 512 }])
  const card = await onBackground(picture, 512, (await loadPerson(name)).background)
  await out.file(`../images/${photo}.jpg`, await jpg(card, 512))
  for (const side of [256, 128, 64]) await out.file(`../images/${photo}_${side}.jpg`, await jpg(card, side))
}

/** One target per person, so that only changed ones are rendered again. */
export const people: Target[] = [
  ...characters.map(([code, name]) =>
    target(name, async out => {
      const [waist, head] = await renderPortraits(name, [
        { shows: 'waist', size: 1024 },
        { shows: 'head', size: 256 },
      ])
      // Named as the game asks for them, whatever they are inside: as PNG they would be five times as large.
      const webp = (picture: Sharp) => picture.withMetadata({ density: 144 }).webp({ quality: 85 }).toBuffer()
      await out.file(`${STORY}/${code}_512.png`, await webp(waist))
      const small = await onBackground(head.resize(128), 128, (await loadPerson(name)).background)
      await out.file(`${STORY}/${code}_64.png`, await webp(small))
    }),
  ),
  ...avatars.map((name, i) => target(name, out => writePhotos(name, `avt/user${i || ''}`, out))),
  target('nobody', out => writePhotos('nobody', '5', out)),
  ...guests.map((name, i) =>
    target(name, async out => {
      const [head] = await renderPortraits(name, [{ shows: 'head', size: 512 }])
      const card = await onBackground(head, 512, (await loadPerson(name)).background)
      await out.file(`images/photo/${i + 1}_256.JPG`, await jpg(card, 256))
    }),
  ),
]
