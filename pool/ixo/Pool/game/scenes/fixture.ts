import { ballBT, ballEx } from './balls.ts'
import { collisions } from './groups.ts'
import type { PoolSetting } from './poolScene.ts'

/** Settings of a table's scene, for tests that have no page. */
export const setting = (kind: 'standard' | 'snooker', more: Partial<PoolSetting> = {}): PoolSetting => ({
  ...collisions(kind),
  kind: 'standard',
  url: path => `pool://${path}`,
  w: 750,
  h: 1334,
  fastDevice: 1,
  useCubeMap: 1,
  ballBT,
  ballEx,
  OnResLoaded() {},
  ...more,
})
