/*
 * Exports the pool game's benchmarks, here computerThinks alone, as one list.
 */
import { computerThinks } from './ixo/Pool/game/ai/bench.ts'

export const benches = [computerThinks]
