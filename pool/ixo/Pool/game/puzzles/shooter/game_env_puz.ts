/*
 * Builds the table of the ball shooter and connects it to the puzzle's logic. The scene describes
 * the field's grid and adds a top bar and two side walls; placing the table then puts these parts
 * down by their position in `objs`, hands the bar to the puzzle map and routes lost balls to
 * `lgcPuz`.
 */
import type { AimTool, SceneVO, Shape, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../ixo.ts'
import { fixed } from '../../scenes/parts.ts'
import type { SceneSetting, TablePart } from '../../table/gameEnv.ts'
import { OwnGameEnv } from '../../table/ownGameEnv.ts'
import { fieldScene } from '../fieldScene.ts'

export interface TopBar extends TablePart {
  topLine?: 1
}

/**
 * Key in the scene's `objs` and argument of `placePart`; the two uses must agree.
 */
const TOP_BAR = 5
const SIDE_WALLS = 23
/** Multiplied by the balls' 0.25 this is 1, so that a ball leaves a wall at the angle at which it came. */
const WALL = { restitution: 4 }

/**
 * The matrix is an unrotated 3x3 basis followed by the offset.
 */
const box = (size: V3, [x, y, z]: V3) => ({
  tm: [1, 0, 0, 0, 1, 0, 0, 0, 1, x, y, z],
  shape: { type: 'box', size } satisfies Shape,
})

/** The table of the ball shooter: a field that comes from under the far cushion, between two walls. */
class ShooterEnv extends OwnGameEnv {
  constructor(ixo: Ixo) {
    super(ixo, 'puzzle')
  }

  protected override startMusic() {
    this.appEnv.switchMusic('game.mp3')
  }
  /**
   * Without a `lastMusic` no switch is made.
   */
  protected override restoreMusic() {
    const { appEnv } = this
    if (appEnv.lastMusic) appEnv.switchMusic(appEnv.lastMusic)
  }

  protected scene(set: SceneSetting): SceneVO {
    const wall = (name: string, subShapes: ReturnType<typeof box>[], ani_body?: string) =>
      fixed(set, name, 'Static', { type: 'cmpd', subShapes }, WALL, {
        cld_audio_grp: set.sndGrp.Static,
        ani_body,
      })
    // Two boxes mirrored about y = 0, joined in one compound body, so that a single part places
    // both.
    const sides = [-8.25, 8.25].map(y => box([40, 0.5, 2], [-2, y, 0.5]))
    return fieldScene(set, {
      cells: {
        first_x: 34.6,
        first_y: 43.6,
        col_gap: 1.6,
        stagger: 0.8,
        max_y: 57.5,
        shown_x: 32.8,
        solid_x: 33.9,
      },
      ballScale: 1.24,
      meshes: ['obj_shooter'],
      objs: {
        [TOP_BAR]: wall('top_bar', [box([0.5, 17, 2], [-16.25, 0, 0.5])]),
        [SIDE_WALLS]: wall('side_walls', sides, 'obj_shooter'),
      },
    })
  }

  protected override placeTable() {
    const { stage, game, ixo } = this
    // `lgcPuz` is looked up only when a ball drops. Firing empties `aimBall`, and for a ball that
    // leaves the table this call loads the next one; without it `shootBall` would keep returning
    // early.
    game.OnShootBallDrop = () => ixo.lgcPuz.OnShootBallDrop()
    this.placeRoom()
    this.tableObj = stage.addLargeObj(0, [50, 50, -0.1], 0)
    this.placePart(2, 0)
    const bar: TopBar = this.placePart(TOP_BAR, 0)
    bar.topLine = 1
    stage.getPuzMap().setTopBarObj(bar)
    this.placePart(SIDE_WALLS, 0, 'wall')
    this.placePart(4, -5, 'floor')
    this.aimObj = this.placeTool<AimTool>(1)
  }
}

export default (ixo: Ixo) => ixo.addEnv(new ShooterEnv(ixo))
