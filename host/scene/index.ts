import { CameraRig } from './cameraRig.ts'
import { SceneGame } from './game.ts'
import { Lamps } from './lamps.ts'
import { TouchDispatcher } from './touch.ts'
import type { Game, ScenePorts, Scenes, ViewPicture } from './types.ts'
import { SceneCamera, SceneView } from './view.ts'
import type { SceneContext } from './world.ts'

export type * from './types.ts'

const nothing: readonly ViewPicture[] = []

/** All 3D games of a page. The newest one runs, is drawn and gets the touches. */
export function createScenes(ports: ScenePorts): Scenes {
  const context: SceneContext = { ports, tick: 0, keys: 0, tags: 0, lamps: new Lamps(), silent: false }
  const games: SceneGame[] = []
  const newest = () => games[games.length - 1] as SceneGame | undefined
  const touch = (msg: number, x: number, y: number) => {
    const game = newest()
    return game ? TouchDispatcher.touch(SceneGame.world(game).touch, msg, x, y) : false
  }
  return {
    light: context.lamps,
    camera: new SceneCamera(new CameraRig(), ports),
    createGame() {
      const game = new SceneGame(context)
      games.push(game)
      return game
    },
    freeGame(game: Game) {
      const i = games.indexOf(game as SceneGame)
      if (i < 0) return
      SceneGame.free(games.splice(i, 1)[0])
    },
    tick() {
      context.tick++
      context.lamps.tick()
      const game = newest()
      if (game) SceneGame.tick(game)
    },
    silence() {
      context.silent = true
    },
    loaded(url, ok) {
      let wanted = false
      for (const game of games) if (SceneGame.world(game).pendingFiles.delete(url)) wanted = true
      if (wanted && !ok) ports.report(new Error(`The file "${url}" is missing`), 'scene description')
    },
    press: (x, y) => touch(0, x, y),
    move: (x, y) => touch(1, x, y),
    lift: (x, y) => touch(2, x, y),
    cancel: (x, y) => touch(3, x, y),
    walkControls() {
      const game = newest()
      return (game && SceneView.state(SceneGame.world(game).views[0]).ar?.controls) ?? null
    },
    current: () => newest() ?? null,
    views() {
      const game = newest()
      if (!game) return nothing
      const world = SceneGame.world(game)
      return world.picture.views(world)
    },
  }
}
