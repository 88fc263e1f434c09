/*
 * Turns the file name of a mesh into a description of what to draw, such as a ball with its colour
 * or a table with its layout. `kindOf` strips path and ending, then tries exact names, numbered
 * balls, plain colours, marbles and finally the caller's `props`; the first match wins. Entries
 * for exact names are built once and handed out as they are, some under several names, so a caller
 * must not change them.
 */
import type { Shape } from './aimOverlay.ts'
import { poolLayout, snookerLayout, type TableLayout } from './tableLayouts.ts'

/** What a mesh file's name resolves to. */
export type Kind =
  | { kind: 'ball'; number: number; colour: string; radius: number }
  | { kind: 'table'; frame: TableLayout; cloth: string; wood: string; legs: boolean; rise: number }
  | { kind: 'room'; isPalace: boolean }
  | { kind: 'sign'; shape: Shape }
  | { kind: 'prop'; name: string }
  /** A ball of the puzzles. */
  | { kind: 'marble'; name: string }
  /** Ball shadows are drawn by the ball renderer and need no mesh. */
  | { kind: 'shadow' }

const POOL_RADIUS = 0.55
const SNOOKER_RADIUS = 0.395

/** Cue ball, then 1 to 8; 9 to 15 have the colours of 1 to 7. */
const POOL = ['#fff', '#f2b010', '#1546a0', '#cf1f23', '#4a2486', '#f0641a', '#0c7a43', '#7c141d', '#101012']
/** Cue ball, red, then yellow to black. */
const SNOOKER = ['#fff', '#b8080e', '#f0b90c', '#05603c', '#5c2c12', '#1a4fc0', '#e8708c', '#101012']

const PLAIN: Record<string, string> = {
  blue: '#1650c8',
  red: '#c81218',
  green: '#0e8a42',
}

const EMERALD = '#0a5a4c'
/**
 * `more` is spread last, so it overrides the emerald pool table with legs that the other lines
 * describe.
 */
const table = (more: Partial<Extract<Kind, { kind: 'table' }>>): Kind => ({
  kind: 'table',
  frame: poolLayout,
  cloth: EMERALD,
  wood: '#fff',
  legs: true,
  rise: 0,
  ...more,
})
const snooker = table({ frame: snookerLayout, cloth: '#175334', wood: '#ffd2b8', rise: 0.1 })
const palace = table({ cloth: '#5a1420', wood: '#ff9f78' })

const NAMED: Record<string, Kind> = {
  goldwing: table({}),
  pool_table: table({}),
  table_s: table({}),
  obj_tab_ar: table({ legs: false }),
  table2: table({ cloth: '#12306f', wood: '#ffffff' }),
  tab_snk: snooker,
  tab_snk_xs: snooker,
  table_wendor: palace,
  table_wendor_low: palace,
  table_wendor_cam: palace,
  room: { kind: 'room', isPalace: false },
  obj_room: { kind: 'room', isPalace: false },
  room_wd: { kind: 'room', isPalace: true },
  obj_ball_shdw: { kind: 'shadow' },
  obj_snkball_shdw: { kind: 'shadow' },
  tool_dot: { kind: 'sign', shape: 'dot' },
  tool_ring: { kind: 'sign', shape: 'ring' },
  tool_head: { kind: 'sign', shape: 'head' },
  tool_head2: { kind: 'sign', shape: 'slimHead' },
  tool_cue: { kind: 'sign', shape: 'cue' },
  obj_surface: { kind: 'sign', shape: 'grid' },
  obj_ball_cue: { kind: 'ball', number: 0, colour: POOL[0], radius: POOL_RADIUS },
  obj_snkball_cue: { kind: 'ball', number: 0, colour: SNOOKER[0], radius: SNOOKER_RADIUS },
}

/**
 * Without a slash `lastIndexOf` gives -1, and the name is kept from its start. `a/obj_ball_09.x3d`
 * becomes `obj_ball_09`.
 */
export const baseName = (file: string) => file.slice(file.lastIndexOf('/') + 1).replace(/\.x3d$/, '')

/** What a mesh file stands for; null when no such mesh is known. */
export function kindOf(file: string, props: Readonly<Record<string, unknown>>): Kind | null {
  const name = baseName(file)
  const named = NAMED[name]
  if (named) return named
  const pool = /^obj_ball_(\d\d)$/.exec(name)
  if (pool) {
    const number = Number(pool[1])
    // Numbers above 8 go through the palette again from 1: 12 takes colour 12 - 8 = 4, while 8
    // keeps its own.
    return { kind: 'ball', number, colour: POOL[number > 8 ? number - 8 : number], radius: POOL_RADIUS }
  }
  const snk = /^obj_snkball_(\d\d)$/.exec(name)
  // The digits, 00 to 07, pick the colour alone; -1 leaves the ball without a printed number.
  if (snk) return { kind: 'ball', number: -1, colour: SNOOKER[Number(snk[1])], radius: SNOOKER_RADIUS }
  // Matches a bare `red` as well as `obj_ball_red`, since `replace` changes nothing when the
  // prefix is absent.
  const plain = PLAIN[name.replace('obj_ball_', '')]
  if (plain) return { kind: 'ball', number: -1, colour: plain, radius: POOL_RADIUS }
  if (name.startsWith('marble_')) return { kind: 'marble', name }
  // Asked last, so a prop whose name fits one of the patterns above is not reached.
  return props[name] ? { kind: 'prop', name } : null
}
