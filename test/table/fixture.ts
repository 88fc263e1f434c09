import { createScenes, type Game, type Placed, type ScenePorts, type Scenes } from '#host/scene/index.ts'
import { setting } from '#pool/ixo/Pool/game/scenes/fixture.ts'
import { poolScene } from '#pool/ixo/Pool/game/scenes/poolScene.ts'
import { snookerScene } from '#pool/ixo/Pool/game/scenes/snookerScene.ts'

/** A 3D game with a whole table, without a page around it. */
interface Table {
  scenes: Scenes
  game: Game
  errors: unknown[]
  sounds: { address: string; volume: number }[]
  ball(def: number, x: number, y: number): Placed
}

/** Cloth, cushions, jaws, pockets and floor. */
export function addTableParts(game: Game, kind: 'standard' | 'snooker') {
  const stage = game.getStage()
  const parts = [
    [2, 0],
    [0, kind === 'snooker' ? -0.1 : 0],
    [23, 0],
    [3, 0],
    [4, -5],
  ]
  for (const [def, z] of parts) stage.commitActiveObjCldInfo(stage.addLargeObj(def, [50, 50, z], 0))
}

export function openTable(kind: 'standard' | 'snooker' = 'standard', pageH = 1334): Table {
  const errors: unknown[] = []
  const sounds: Table['sounds'] = []
  let seed = 1
  const ports: ScenePorts = {
    playSound(address, volume) {
      sounds.push({ address, volume })
      return null
    },
    report: error => errors.push(error),
    // Answers at once, with no real loading. `scenes` is assigned only after `createScenes`
    // returns, so a load during that call would throw.
    load: url => scenes.loaded(url, true),
    random() {
      seed = (seed * 16807) % 2147483647
      return seed / 2147483647
    },
    bones: () => ({ 1: [0, 0, 0], 101: [-16, -8, 0] }),
    pageW: 750,
    pageH,
  }
  const scenes = createScenes(ports)
  const game = scenes.createGame()
  game.applyFrom(
    kind === 'snooker' ? snookerScene(setting(kind, { h: pageH })) : poolScene(setting(kind, { h: pageH })),
  )
  game.getSimFeild().initSim()
  addTableParts(game, kind)
  const stage = game.getStage()
  const height = kind === 'snooker' ? 0.395 : 0.55
  const ball = (def: number, x: number, y: number) => {
    const placed = stage.addActiveObj(def, [x, y, height], 0)
    stage.commitActiveObjCldInfo(placed)
    return placed
  }
  return { scenes, game, errors, sounds, ball }
}

/** Uniform random numbers from 0 to 1, the same at each run. */
export function seededRandom(seed: number): () => number {
  // Must not be 0 or a multiple of 2147483647, or every number would be 0. The product stays far
  // below 2 ** 53, so it is exact.
  let state = seed
  return () => {
    state = (state * 48271) % 2147483647
    return state / 2147483647
  }
}
