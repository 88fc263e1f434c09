/*
 * Worker thread that builds one person's figure, room and three views once, then answers each
 * order with the rendered rows.
 */
import { parentPort, workerData } from 'node:worker_threads'
import { bust, Camera, portrait, waist } from './camera.ts'
import { figureOf, personCalled } from './person.ts'
import { Room } from './room.ts'

/** Some rows of a picture, asked for by the studio. */
export interface Order {
  shows: 'waist' | 'head' | 'bust'
  size: number
  from: number
  to: number
}

const figure = figureOf(await personCalled(workerData as string))
const room = new Room(figure)
const views = { waist: waist(figure), head: portrait(figure), bust: bust(figure) }
parentPort!.on('message', ({ shows, size, from, to }: Order) => {
  const colours = new Camera(figure, room, views[shows], size).rows(from, to)
  // The buffer is transferred, not copied, so colours must not be touched here after posting.
  parentPort!.postMessage({ from, colours }, [colours.buffer as ArrayBuffer])
})
