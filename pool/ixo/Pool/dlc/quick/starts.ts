import type { AimRule } from '../../game/aimRule.ts'
import type { EntryTexts } from '../../txt/entry.ts'

export type GameType = '8Ball' | '9Ball' | 'Snk'
/** Kinds of games that need no server. */
export type RowType = GameType | 'Quick' | 'AR' | 'Demo'

type Code = 'difeasy' | 'difnormal' | 'difhard' | 'difmaster' | 'solo'
export interface Preset {
  id: string
  text: '难度简单' | '难度中等' | '难度高级' | '难度大师' | '难度单人'
  rule: AimRule & { ai: number; dizzy?: number; limitGemNum?: number; codeName: Code }
  /** An 8 that is potted too early is put back on the table, and the game goes on. */
  keep8Ball: 0 | 1
}

export const PRESETS: readonly Preset[] = [
  {
    id: 'BtnEasy',
    text: '难度简单',
    rule: { aimAid: 3, ai: 1, dizzy: 0.08, codeName: 'difeasy' },
    keep8Ball: 1,
  },
  {
    id: 'BtnNormal',
    text: '难度中等',
    rule: { aimAid: 2, ai: 2, dizzy: 0.03, codeName: 'difnormal' },
    keep8Ball: 1,
  },
  {
    id: 'BtnHard',
    text: '难度高级',
    rule: { aimAid: 2, ai: 2, limitGemNum: 3, codeName: 'difhard' },
    keep8Ball: 0,
  },
  {
    id: 'BtnMaster',
    text: '难度大师',
    rule: { aimAid: 0, ai: 2, limitGemNum: 3, codeName: 'difmaster' },
    keep8Ball: 0,
  },
  { id: 'BtnSolo', text: '难度单人', rule: { aimAid: 2, ai: 0, codeName: 'solo' }, keep8Ball: 0 },
]

/** The quick challenge: one minute against the clock. */
export const challenge = (txt: EntryTexts) =>
  ({
    rule: { aimAid: 3, ai: 2, dizzy: 0, codeName: 'Quick' },
    timeLimit: 60_000,
    timeBonus: 1,
    genCoinCombo: 3,
    hiScore: 1,
    showRules: 1,
    infoUser: 'Ch15',
    ruleInfo: txt.ZUVOziv.游戏规则,
  }) as const

export const quickAR = () => ({ rule: { aimAid: 2, ai: 2, dizzy: 0.03, codeName: 'AROffline' } })
