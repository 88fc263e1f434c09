/*
 * Defines the quests as data: three stages, each with a goal, a reward and a function that says
 * how much a log record is worth. Small factories such as `some`, `beat` and `stars` build these
 * functions, `quest` adds the shared rewards, and the exported map gives each entry its property
 * name as `codeName`.
 */
import type { LogKey } from '#pool/ui/app/usage/keys.ts'

/** What the player does, as published on the session's topic "Log". */
export type LogRecord = Readonly<Record<string, unknown>>
/** By how much a record advances a stage. */
type Count = (log: LogRecord, key: LogKey) => unknown
type Three<T> = readonly [T, T, T]

export interface QuestDef {
  codeName: string
  /** What the counter has to reach in each stage. */
  counterGoal: Three<number>
  rewards: Three<{ cash?: number; chip?: number; gem?: number }>
  /** Keys of the records that count. */
  keys: readonly LogKey[]
  /**
   * One function for each stage, at the same index as its goal and reward. Results are loose: true
   * counts as 1, while false, undefined and NaN must count as 0. `PowerBall` gives NaN for a
   * record without `powerBall`.
   */
  stages: Three<Count>
}

const REWARDS: QuestDef['rewards'] = [{ cash: 200 }, { chip: 200 }, { gem: 10 }]
const ONCE = [1, 1, 1] as const

const won = ({ result }: LogRecord) => Number(result) > 0
/**
 * The number has to be reached within one record. With `powerBall: 3`, `some('powerBall', 2)`
 * counts and `some('powerBall', 4)` does not; a missing badge gives NaN, which fails the
 * comparison.
 */
const some = (badge: string, num = 1) => {
  const count: Count = log => Number(log[badge]) >= num
  return count
}
const thrice = (count: Count) => [count, count, count] as const
const beat = (game: string) => {
  const count: Count = log => log.mode === 'Offline' && log.game === game && won(log)
  return count
}
/** Counts stages won with `num` stars or more. The first star is the win; `starVO` has the other two. */
const stars = (num: 2 | 3) => {
  // `[0, 1]` makes 1 + 1 = 2 stars, enough for `stars(2)` but not for `stars(3)`, which needs `[1,
  // 1]`.
  const count: Count = ({ mode, starVO }) =>
    mode === 'Story' && Array.isArray(starVO) && 1 + starVO.filter(Boolean).length >= num
  return count
}
const contest = (game: string, score = 0) => {
  // A record without a score gives NaN and does not count, even where the required score is 0.
  const count: Count = log => log.mode === 'DPA' && log.game === game && Number(log.score) >= score
  return count
}
const far = (isFar: (km: number) => boolean) => {
  // A missing distance or one of 0 ends the chain here, before `isFar` is asked.
  const count: Count = log => log.mode === 'Online' && won(log) && log.dis && isFar(Number(log.dis))
  return count
}
const act = (name: LogKey) => {
  const count: Count = (_, key) => key === name
  return count
}

const quest = (keys: readonly LogKey[], counterGoal: Three<number>, stages: Three<Count>) => ({
  counterGoal,
  rewards: REWARDS,
  keys,
  stages,
})
const quests = {
  PowerBall: quest(
    ['AddBages', 'GameEnd'],
    [1, 3, 10],
    thrice(({ powerBall }) => Math.max(0, Number(powerBall))),
  ),
  SpeedyBall: quest(['AddBages'], ONCE, [some('powerBall'), some('powerBall', 2), some('powerBall', 4)]),
  OfflineWin: quest(['GameEnd'], ONCE, [beat('lgc8Ball'), beat('lgc9Ball'), beat('lgcSnk')]),
  OnlineWin: quest(
    ['GameEnd'],
    [1, 2, 3],
    thrice(log => log.mode === 'Online' && won(log)),
  ),
  OfflineFun: quest(['AddBages', 'GameEnd'], ONCE, [stars(2), stars(3), some('newRecord')]),
  DPAFun: quest(['GameEnd'], ONCE, [contest('Game_D'), contest('Game_W'), contest('Game_M')]),
  DPAScore: quest(['GameEnd'], ONCE, [contest('Game_D', 50), contest('Game_D', 100), contest('Game_D', 200)]),
  ComboFun: quest(['AddBages'], ONCE, [some('combo3'), some('combo5'), some('combo7')]),
  PotFun: quest(['AddBages'], ONCE, [some('passPot'), some('wallPot'), some('oneShotMoreBalls')]),
  AddFriends: quest(['AddLike', 'AddFans'], ONCE, [() => 1, act('AddFans'), act('ChannelInvite')]),
  SharePhoto: quest(['UploadPhoto'], ONCE, [() => 1, act('AddFans'), () => 0]),
  BdyFun: quest(
    ['GameEnd'],
    [1, 1, 3],
    [({ isBdy }) => isBdy, log => log.isBdy && won(log), log => log.isBdy && won(log)],
  ),
  WinInDis: quest(['GameEnd'], ONCE, [far(km => km <= 1000), far(km => km <= 100), far(km => km <= 2)]),
  WinOutDis: quest(['GameEnd'], ONCE, [far(km => km >= 2), far(km => km >= 100), far(km => km >= 1000)]),
}

/** Every quest that a server may assign, by its code. */
export const questDefs: ReadonlyMap<string, QuestDef> = new Map(
  Object.entries(quests).map(([codeName, def]) => [codeName, { codeName, ...def }]),
)
