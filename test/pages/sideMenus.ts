/** The game with the side menus as its entry screen. */
import { gameWithEntry } from '../entries/hosting.ts'

export { imports } from '#pool/qev_kestrom.ts'
export default gameWithEntry('uiPoolMain')
