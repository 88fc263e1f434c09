import type { Color, DrawableDesc, Flag, TextFields } from './drawable.ts'

/** Fields of descriptions that only some types of items read. */

/** Fields of "scrollbox" and "listbox" items. */
export interface ListFields {
  /** 1: the rows lie side by side. */
  layout?: number
  top_space?: number
  bottom_space?: number
  side_space?: number
  gap?: number
  max_speed?: number
  audio?: string
  audio_gap?: number
  audio_vol?: number
  line_h?: number
}

/** Fields of "autosize" items. */
export interface AutoFields {
  auto_obj?: string
  auto_w?: Flag
  auto_h?: Flag
  auto_x?: number
  auto_y?: number
  auto_dw?: number
  auto_dh?: number
  min_w?: number
  max_w?: number
  min_h?: number
  max_h?: number
}

/** Fields of "key" items. */
export interface KeyFields {
  state_up?: DrawableDesc
  state_down?: DrawableDesc
  state_disabled?: DrawableDesc
  state_checked?: DrawableDesc
  kind?: number
  checked?: Flag
  down_scale?: number
  down_scale_speed?: number
  audio_down?: string
  audio_up?: string
}

/** Fields of "edit" items. */
export interface EditFields extends Omit<TextFields, 'text'> {
  color?: Color
  hint?: string | number | null
  hint_color?: Color
  password?: Flag
  /** Longest text, in UTF-16 units; 0 for no limit. */
  limit?: number
  auto_resize?: Flag
  return_key_type?: number
  input_mode?: string
  autocomplete?: string
}

/** Text of a "memo" item. */
export interface MemoText extends TextFields {
  type?: 'text'
  color?: Color
}

/** Fields of "dragbox" items. */
export interface DragFields {
  drag_gap_x?: number
  drag_gap_y?: number
  factor_x?: number
  factor_y?: number
  min_dx?: number
  max_dx?: number
  min_dy?: number
  max_dy?: number
  limit_spring?: number
  inertia?: number
  slider?: Flag
  min_scale?: number
  max_scale?: number
  audio_x_gap?: number
  allow_pinch?: Flag
}

/** Fields of "swapbox" items. */
export interface SwapFields {
  right_space?: number
  right_gap?: number
}

/** Fields of "r2tex" items. */
export interface TextureFields {
  use_r2tex?: Flag
  clear_color?: Color
  use_depth?: Flag
  snap_url?: string
  update?: Flag
}
