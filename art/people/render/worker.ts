/*
 * Builds the figure named by the thread's start data once, with its distance grid and views, then
 * answers each job with the colours of the requested rows.
 */
import { parentPort, workerData } from 'node:worker_threads'
import { bust, Camera, portrait, waist } from './camera.ts'
import { DistanceGrid } from './distanceGrid.ts'
import { figureOf, loadPerson } from './person.ts'

/** Rows of a picture for a worker thread to render. */
export interface RenderJob {
  shows: 'waist' | 'head' | 'bust'
  size: number
  from: number
  to: number
}

const figure = figureOf(await loadPerson(workerData as string))
const room = new DistanceGrid(figure)
const views = { waist: waist(figure), head: portrait(figure), bust: bust(figure) }
parentPort!.on('message', ({ shows, size, from, to }: RenderJob) => {
  const colours = new Camera(figure, room, views[shows], size).rows(from, to)
  // Transfers the buffer instead of copying it, which leaves it unusable here.
  parentPort!.postMessage({ from, colours }, [colours.buffer as ArrayBuffer])
})
