import type { Stop } from './svg.ts'

export const INK = '#140E0B'
export const IVORY = '#F7F0DF'
export const WALNUT = '#3A2317'
export const RUBY = ['#FF7A5C', '#C41F1A'] as const
export const EMERALD = ['#22AD87', '#0A5A47'] as const
export const AMBER = ['#E8A63E', '#9A5516'] as const

/** Metals from top to bottom. */
export const BRASS: Stop[] = [
  [0, '#FFF0C8'],
  [0.28, '#E9C27A'],
  [0.55, '#A9722F'],
  [0.78, '#D8A85A'],
  [1, '#7A4B1C'],
]
export const GOLD: Stop[] = [
  [0, '#FFF6D6'],
  [0.3, '#FFDD7E'],
  [0.58, '#E59B27'],
  [0.8, '#F6C65A'],
  [1, '#A35F12'],
]
export const SILVER: Stop[] = [
  [0, '#FFFFFF'],
  [0.3, '#D5DCE2'],
  [0.58, '#8E9AA5'],
  [0.8, '#C9D2DA'],
  [1, '#66717C'],
]
export const BRONZE: Stop[] = [
  [0, '#FFE0C2'],
  [0.3, '#E0A070'],
  [0.58, '#9A5226'],
  [0.8, '#C98150'],
  [1, '#6A3212'],
]

/** Light icons on coloured buttons. */
export const PALE: Stop[] = [
  [0, '#FFFFFF'],
  [1, IVORY],
]
export const RED_METAL: Stop[] = [
  [0, '#FFB59C'],
  [0.5, '#D8392C'],
  [1, '#7C1014'],
]

/** Pool balls: cue ball, then 1 to 8; 9 to 15 repeat 1 to 7. */
export const BALLS = [
  '#F6EFDD',
  '#F2B010',
  '#1546A0',
  '#CF1F23',
  '#4A2486',
  '#F0641A',
  '#0C7A43',
  '#7C141D',
  '#101012',
]
/** Red, yellow, green, brown, blue, pink, black. */
export const SNOOKER = ['#B8080E', '#F0B90C', '#0A6A38', '#5C2C12', '#1A4FC0', '#E8708C', '#101012']
