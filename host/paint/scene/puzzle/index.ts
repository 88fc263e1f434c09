import { type Make, solid } from '../props.ts'
import { BIRD } from './bird.ts'
import { gridTray, shooterFittings } from './fittings.ts'

/** The meshes of the puzzles. This module is fetched when a scene first names one of them. */

export { Marbles } from './marbles.ts'

export const PUZZLE_PROPS: Readonly<Record<string, Make>> = {
  obj_bird: solid(BIRD),
  obj_shooter: solid({ 0: shooterFittings }),
  obj_tray: solid({ 0: gridTray }),
}
