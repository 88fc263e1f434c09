/*
 * Reads system properties to choose mesh detail and cube mapping; a processor on the list counts
 * as slow whatever speed is reported.
 */
import type { Tqz } from '#host/types.ts'

const SLOW = ['MT6592', 'MT6795T', 'MT6795M', 'SMDK4x12', 'MT6753', 'MT6755', 'MT6572', 'MT8382']

/** 1 on a device that draws the fine meshes. */
export function fastDevice({ System }: Tqz): 0 | 1 {
  if (SLOW.includes(System.getProperty('CPUInfo'))) return 0
  return System.getProperty('DeviceSpeed') === '3' ? 1 : 0
}
export const usesCubeMap = ({ System }: Tqz) => System.getProperty('SUPPORT_CUBEMAP') === '1'
