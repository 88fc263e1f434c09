/**
 * The 2D interface as the game's scripts see it: descriptions that they hand over, items that they get back.
 *
 * Items are open objects. A script that adds its own members to an item says so with a type:
 * `interface Row extends Item { user: User }`, `list.findItemById<Row>('row')`, and `DescOf<Row>` for its description.
 */

export type * from './types/animation.ts'
export type * from './types/drawable.ts'
export type * from './types/form.ts'
export type * from './types/host.ts'
export type * from './types/item.ts'
export type * from './types/picture.ts'
