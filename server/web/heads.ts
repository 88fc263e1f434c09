/** The built-in head pictures: animals with a cue, and a plain head for who has none. Drawn on 512 by 512. */
interface Head {
  /**
   * Colour at the centre of the background, which darkens towards the edges.
   */
  ground: string
  /**
   * Colour of the head and, for most shapes, the outer ears. A plain head also has its neck in
   * this colour.
   */
  fur: string
  /** Muzzle, inner ears, cheeks. */
  light: string
  /**
   * Each value needs an entry in earShapes, which the Record type there enforces.
   */
  ears: 'none' | 'point' | 'round' | 'long' | 'tuft' | 'deer'
  /**
   * Colour of the iris; brown when left out.
   */
  eyes?: string
  /**
   * Draws a beak in place of the snout, so muzzle has no effect then.
   */
  beak?: boolean
  /** Only an outline, without a face. */
  plain?: boolean
  /**
   * Colour of the snout alone, for heads where it should differ from light. Defaults to light.
   */
  muzzle?: string
  /** Drawn on the fur, below eyes and muzzle. */
  marks?: string
}

/**
 * The first path draws three stripes on the forehead, the second two on each side of the face. It
 * already covers both halves, so it must not go through both.
 */
const stripes = [
  'M256 118v58M216 126l8 44M296 126l-8 44',
  'M116 250l44 8M114 292l42-4M396 250l-44 8M398 292l-42-4',
].map(path => `<path d="${path}" stroke="#2a1a12" stroke-width="15" stroke-linecap="round" fill="none"/>`)
/**
 * Adds the mirror image of a shape drawn for the left half. The matrix maps x to 512 - x, so a
 * point at 196 appears again at 316.
 */
const both = (left: string) => `${left}<g transform="matrix(-1 0 0 1 512 0)">${left}</g>`
/**
 * The left cheek starts at x = 256, the mirror axis, so it joins its reflection without a gap.
 */
const cheeks = (colour: string) =>
  both(`<path d="M256 250c-50 10-120 0-138 40 16 70 78 112 138 112z" fill="${colour}"/>`)

/**
 * The keys are the picture names without the prefix avt/. The key 5 is also compared by name in
 * headPicture, where it is the only one drawn without a cue.
 */
const heads: Record<string, Head> = {
  '5': { ground: '#3b3631', fur: '#a9a29a', light: '', ears: 'none', plain: true },
  user: { ground: '#2c4a52', fur: '#b5b1ac', light: '', ears: 'none', plain: true },
  user1: { ground: '#0a5a47', fur: '#e5752a', light: '#fff3e2', ears: 'point', marks: cheeks('#fff3e2') },
  user2: {
    ground: '#3a6b35',
    fur: '#f4f1ea',
    light: '#ffffff',
    ears: 'round',
    marks: both('<ellipse cx="196" cy="248" rx="44" ry="54" transform="rotate(24 196 248)" fill="#221d1b"/>'),
  },
  user3: { ground: '#5a2a5e', fur: '#8f8a94', light: '#ece8ee', ears: 'point', eyes: '#8ac24a' },
  user4: {
    ground: '#1d3559',
    fur: '#8a5a33',
    light: '#f0d9b0',
    ears: 'tuft',
    eyes: '#f2b010',
    beak: true,
    marks: both('<circle cx="198" cy="248" r="70" fill="#f0d9b0"/>'),
  },
  user5: { ground: '#0c5460', fur: '#f0942e', light: '#fff1d8', ears: 'round', marks: stripes.join('') },
  user6: { ground: '#7c3a14', fur: '#7a4a2b', light: '#d9b48a', ears: 'round' },
  user7: { ground: '#a13a5a', fur: '#f3ece6', light: '#f7b9c0', ears: 'long', muzzle: '#fff' },
  user8: {
    ground: '#27324a',
    fur: '#6c7684',
    light: '#dfe5ec',
    ears: 'point',
    eyes: '#f2b010',
    marks: cheeks('#dfe5ec'),
  },
  user9: { ground: '#2f5d3a', fur: '#b87642', light: '#f5dfc2', ears: 'deer' },
  user10: {
    ground: '#2474a8',
    fur: '#20242c',
    light: '#ffffff',
    ears: 'none',
    beak: true,
    marks: both('<ellipse cx="212" cy="286" rx="72" ry="98" fill="#fff"/>'),
  },
}

/**
 * Each function draws the left ear only; headPicture mirrors it.
 */
const earShapes: Record<Head['ears'], (fur: string, light: string) => string> = {
  none: () => '',
  point: (fur, light) =>
    `<path d="M128 232C104 160 104 96 122 70c40 12 88 58 104 92z" fill="${fur}"/><path d="M142 190c-12-42-10-70-4-88 22 12 48 38 60 60z" fill="${light}"/>`,
  // Ears of this shape turn dark on fur of exactly this colour. If the fur colour of user2
  // changes, both comparisons must change with it, or its ears take the colour of the fur.
  round: (fur, light) =>
    `<circle cx="146" cy="150" r="54" fill="${fur === '#f4f1ea' ? '#221d1b' : fur}"/><circle cx="150" cy="156" r="28" fill="${fur === '#f4f1ea' ? '#3a3230' : light}"/>`,
  long: (fur, light) =>
    `<ellipse cx="186" cy="104" rx="40" ry="100" transform="rotate(-10 186 104)" fill="${fur}"/><ellipse cx="188" cy="112" rx="20" ry="74" transform="rotate(-10 188 112)" fill="${light}"/>`,
  // This shape has no inner ear and so ignores the light colour.
  tuft: fur => `<path d="M128 214C110 150 106 110 96 84c52 6 102 30 132 64z" fill="${fur}"/>`,
  // The antler comes first, in a fixed colour, so the ear lies over it where they meet.
  deer: (fur, light) =>
    `<path d="M188 150c-20-30-24-56-20-100m2 52c-22-6-40-24-46-46" stroke="#e8cfa4" stroke-width="17" stroke-linecap="round" fill="none"/><ellipse cx="106" cy="186" rx="60" ry="28" transform="rotate(24 106 186)" fill="${fur}"/><ellipse cx="110" cy="188" rx="36" ry="14" transform="rotate(24 110 188)" fill="${light}"/>`,
}

function eye(colour: string): string {
  // Iris and pupil sit about 5 units right of the centre of the white. After mirroring, both eyes
  // look slightly towards the nose.
  return `<ellipse cx="200" cy="248" rx="33" ry="38" fill="#fffdf6"/><circle cx="205" cy="251" r="25" fill="${colour}"/>
<circle cx="206" cy="252" r="15" fill="#0f0b09"/><circle cx="197" cy="241" r="8" fill="#fff"/>`
}

/**
 * Snout and beak are drawn around x = 256 and are symmetrical already, so they are added once and
 * not mirrored.
 */
const snout = (light: string) =>
  `<ellipse cx="256" cy="326" rx="64" ry="48" fill="${light}"/><path d="M232 300q24-14 48 0-6 26-24 28-18-2-24-28z" fill="#2a1c18"/>
<path d="M256 328v14m-30 2q14 16 30 0 16 16 30 0" stroke="#2a1c18" stroke-width="7" stroke-linecap="round" fill="none"/>`
const beak =
  '<path d="M220 300q36-22 72 0-8 44-36 62-28-18-36-62z" fill="#f2a52a"/><path d="M224 312q32 12 64 0" stroke="#a9611a" stroke-width="5" fill="none"/>'

/** A built-in picture as SVG, or nothing when there is none of that name. */
export function headPicture(name: string): string | undefined {
  const key = name.replace('avt/', '')
  // Only the table's own keys count. A plain lookup would also find inherited names such as
  // toString and go on with a function in place of a head.
  if (!Object.hasOwn(heads, key)) return undefined
  // The field beak is renamed because the constant beak with the drawing is needed below.
  const {
    ground,
    fur,
    light,
    ears,
    eyes = '#5a3216',
    beak: hasBeak,
    marks = '',
    plain,
    muzzle = light,
  } = heads[key]
  // Used twice, for the fur and for the shading on top, so both have the same outline. A plain
  // head is narrower and sits higher, which leaves room for the neck.
  const head = plain ? 'cx="256" cy="232" rx="104" ry="128"' : 'cx="256" cy="268" rx="148" ry="138"'
  // Later shapes cover earlier ones, so the order matters. The head hides the base of the ears,
  // the marks lie on the fur, and the shading covers both. Eyes and snout or beak follow unshaded,
  // and the cue is in front of everything. Marks aren't clipped, so they have to stay within the
  // head's outline. The requested name isn't written into the markup; it only selects an entry.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512" width="512" height="512">
<defs>
<radialGradient id="g" cx="50%" cy="38%" r="75%"><stop offset="0" stop-color="${ground}"/><stop offset="1" stop-color="#140e0b"/></radialGradient>
<radialGradient id="s" cx="38%" cy="24%" r="85%"><stop offset="0" stop-color="#fff" stop-opacity=".32"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#1a0c06" stop-opacity=".5"/></radialGradient>
<linearGradient id="c"><stop offset="0" stop-color="#fff0c8"/><stop offset=".5" stop-color="#d8a85a"/><stop offset="1" stop-color="#7a4b1c"/></linearGradient>
</defs>
<rect width="512" height="512" fill="url(#g)"/>
${plain ? `<rect x="216" y="300" width="80" height="140" rx="34" fill="${fur}"/>` : ''}
<path d="M72 512c10-92 80-124 184-124s174 32 184 124z" fill="#241912"/>
<path d="M196 398l60 70 60-70-60 14z" fill="#f7f0df"/>
${plain ? '' : '<path d="M222 424l34 16 34-16v34l-34-12-34 12z" fill="#c41f1a"/>'}
${both(earShapes[ears](fur, light))}
<ellipse ${head} fill="${fur}"/>
${marks}
<ellipse ${head} fill="url(#s)"/>
${plain ? '' : both(eye(eyes)) + (hasBeak ? beak : snout(muzzle))}
${key === '5' ? '' : '<g transform="rotate(9 430 300)"><rect x="421" y="30" width="18" height="500" rx="5" fill="url(#c)"/><rect x="421" y="30" width="18" height="26" fill="#fffdf0"/><rect x="421" y="18" width="18" height="14" rx="5" fill="#5cc6ce"/></g>'}
</svg>`
}
