import { HudItem } from '../item.ts'
import type { TypeRegistry } from '../registry.ts'
import { AutoSizeItem } from './autosize.ts'
import { KeyItem } from './key.ts'
import { ListItem, TapListItem } from './list.ts'
import { MemoItem } from './memo.ts'
import { SwapItem } from './swapbox.ts'
import { TextureItem } from './texture.ts'

/** What descriptions of items may name as `type`. */
export const itemKinds: TypeRegistry['items'] = {
  item: HudItem,
  icon: HudItem,
  key: KeyItem,
  autosize: AutoSizeItem,
  memo: MemoItem,
  scrollbox: ListItem,
  listbox: TapListItem,
  swapbox: SwapItem,
  r2tex: TextureItem,
}
