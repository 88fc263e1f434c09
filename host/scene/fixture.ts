/*
 * Builds a small scene and runs it with recording ports instead of a page. `sceneOf` supplies the
 * description; `openScene` applies it, starts the simulation and returns helpers that place
 * objects and run ticks. The returned `errors`, `sounds` and `asked` arrays are the ones the ports
 * write to, so they go on filling while a test runs.
 */
import { ballEx } from '#pool/ixo/Pool/game/scenes/balls.ts'
import { createScenes } from './index.ts'
import type { ObjDef, ScenePorts, SceneVO } from './types.ts'

/** A small scene without a page, for tests: floor, cue ball, ball, coin, wall, tools, mark. */

const ball = (type: 'pool_ball' | 'pool_cue', cld_grp: number): ObjDef => ({
  name: type,
  type,
  ani_body: 'ball',
  ani_shdw: 'shadow',
  shadow_z: 0.55,
  cld_audio_grp: 2,
  cld_audios: [{ grp: 2, audios: ['click'] }],
  sim: {
    cld_grp,
    cld_msk: 4 | 2 | 512 | 1024,
    bt_info: { mass: 5, restitution: 0.99 },
    shape: { type: 'ball', r: 0.55 },
  },
  ex_physics: ballEx,
})

/**
 * These numbers are positions in the `objs` list of `sceneOf` and must follow its order; an object
 * appended by a test gets 8.
 */
export const CUE = 0
export const BALL = 1
export const COIN = 2
export const WALL = 3
export const AIM = 4
export const LINES = 5
export const MARK = 6
export const ROOM = 7

/**
 * Builds new lists on each call, so a test may push to them. `more` replaces whole top-level
 * members: passing `objs` drops the standard objects.
 */
export function sceneOf(more: Partial<SceneVO> = {}): SceneVO {
  return {
    audios: [{ name: 'click', audio: 'click.wav', vol_min: 20, vol_max: 256, vol_max_speed: 15, cd_time: 3 }],
    anis: ['ball', 'shadow', 'coin', 'room', 'simple'].map(name => ({ name, x3d: `${name}.x3d` })),
    marks: [{ name: 'spot', spl: 'marks.spl', sprite: 'spot', scale: 0.01, fade: 0.05 }],
    objs: [
      ball('pool_cue', 512),
      ball('pool_ball', 4),
      {
        name: 'coin',
        type: 'dyna',
        ani_body: 'coin',
        sim: { cld_grp: 1024, cld_msk: 516, trigger: 1, shape: { type: 'ball', r: 0.7 } },
      },
      {
        name: 'wall',
        type: 'dyna',
        sim: {
          cld_grp: 2,
          cld_msk: 516,
          bt_info: { restitution: 0.9 },
          shape: { type: 'box', size: [1, 20, 2] },
        },
      },
      {
        name: 'aim',
        type: 'aim_pool',
        mesh_cue: 'cue.x3d',
        node_ring: 'ring.x3d',
        node_head: 'head.x3d',
        dot_spl: 'fx.spl',
        dot_sp_name: 'dot',
        sim: { cld_grp: 256, cld_msk: 6, test_obj: 1, shape: { type: 'ball', r: 0.55 } },
      },
      { name: 'lines', type: 'tool_line', node_head: 'head.x3d' },
      { name: 'spot', type: 'mark', mark: 'spot' },
      { name: 'room', type: 'obj', ani_body: 'room', ex_ani: [null, { body: 'simple' }] },
    ],
    stage: { view: { active: 1, cam_spring: 0.1 }, cam_spring: 0.1, sim_feild: { g_force: 15 } },
    ...more,
  }
}

/**
 * With 'there' or 'missing' a file is answered inside the request itself; with 'late' the test
 * must call `scenes.loaded` for the addresses in `asked`.
 */
export function openScene(
  more: Partial<SceneVO> = {},
  files: 'there' | 'missing' | 'late' = 'there',
  createARTracker?: ScenePorts['createARTracker'],
) {
  const errors: Error[] = []
  const sounds: { address: string; volume: number }[] = []
  const asked: string[] = []
  const ports: ScenePorts = {
    playSound(address, volume) {
      sounds.push({ address, volume })
      return null
    },
    report: error => errors.push(error as Error),
    load(url) {
      asked.push(url)
      if (files !== 'late') scenes.loaded(url, files === 'there')
    },
    // A constant keeps runs repeatable and picks the middle of a random range.
    random: () => 0.5,
    bones: mesh => (mesh === 'coin.x3d' ? { 1: [0, 0, 0.2] } : null),
    createARTracker,
    pageW: 750,
    pageH: 1334,
  }
  const scenes = createScenes(ports)
  const game = scenes.createGame()
  game.applyFrom(sceneOf(more))
  // Has to follow `applyFrom`, which replaces the simulation and stage objects; ones fetched
  // earlier would belong to the discarded world.
  game.getSimFeild().initSim()
  const stage = game.getStage()
  // The height equals the balls' radius, so they touch the floor. Without the commit the object
  // would have no body to shoot.
  const place = (def: number, x: number, y: number) => {
    const placed = stage.addActiveObj(def, [x, y, 0.55], 0)
    stage.commitActiveObjCldInfo(placed)
    return placed
  }
  const run = (ticks: number) => {
    for (let i = 0; i < ticks; i++) scenes.tick()
  }
  return { scenes, game, stage, place, run, errors, sounds, asked }
}
