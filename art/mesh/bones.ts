type Bones = Record<number, readonly [x: number, y: number, z: number]>

/** Numbers, from 101 on, go along the table, then across it. */
const rims = (x: number, y: number, middle: number, z = 0): Bones => ({
  101: [-x, -y, z],
  102: [-x, y, z],
  103: [0, -middle, z],
  104: [0, middle, z],
  105: [x, -y, z],
  106: [x, y, z],
})
const pool = rims(17, 8.95, 9.45)
const snooker = rims(16.55, 8.55, 9, 0.1)
const coin: Bones = { 1: [0, 0, 0], 2: [0, 0, -0.5] }
const thing: Bones = { 1: [0, 0, 0] }
/** Bowls of fire round the table, on the room's floor. */
const fires: Bones = {
  201: [-27, -19, 7.2],
  202: [-27, 19, 7.2],
  203: [27, -19, 7.2],
  204: [27, 19, 7.2],
}
/** In the bowls of the lounge's four oil lamps. */
const lamps: Bones = {
  201: [-19, -35, 9.8],
  202: [-19, 35, 9.8],
  203: [19, -35, 9.8],
  204: [19, 35, 9.8],
}
const marks: Bones = Object.fromEntries(Array.from({ length: 10 }, (_, i) => [101 + i, [0, 0, 0] as const]))

/** The movable parts of the meshes and their positions, which the headless game needs too. */
export const bones: Record<string, Bones> = {
  'ixo/Pool/mesh/gdw/goldwing.x3d': pool,
  'ixo/Pool/mesh/objs/pool_table.x3d': pool,
  'ixo/Pool/mesh/objs/table2.x3d': pool,
  'ixo/Pool/mesh/objs/obj_tab_ar.x3d': pool,
  'ixo/Pool/mesh/wd/table_wendor.x3d': pool,
  'ixo/Pool/mesh/wd/table_wendor_low.x3d': pool,
  'ixo/Pool/mesh/snk/tab_snk.x3d': snooker,
  'ixo/Pool/mesh/snk/tab_snk_xs.x3d': snooker,
  'ixo/Pool/mesh/objs/room.x3d': lamps,
  'ixo/Pool/mesh/objs/obj_room.x3d': lamps,
  'ixo/Pool/mesh/wd/room_wd.x3d': fires,
  'ixo/Pool/mesh/coins/obj_coin.x3d': coin,
  'ixo/Pool/mesh/coins/obj_bomb.x3d': thing,
  'ixo/Pool/mesh/coins/obj_block.x3d': thing,
  'ixo/Pool/mesh/diff/obj_bird.x3d': marks,
}
