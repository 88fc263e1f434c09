import type { gifts as giftMessages, quest, signIn } from '#protocol/gifts.ts'
import type { Gift, Reward } from '#protocol/records.ts'
import { signInDays, signInMonth } from '#protocol/rewards.ts'
import { writeNotice } from '../chatLines.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { awardOnce } from '../medals.ts'
import { refuse, unsupported } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { countGemsFromPlayers, GIFT, give, pay } from '../rewards.ts'
import type { SignIns, StoredQuest, User } from '../store/users.ts'
import { daysBetween, HOUR, MINUTE } from '../time.ts'

/** An entry that is always in the gift list, and opens the sign-in calendar. */
const signInEntry: Gift = {
  _id: 'DailySign',
  type: 7,
  title: GIFT.daily,
  userId: 0,
  userName: '',
  headUrl: '',
  endtime: Date.UTC(2100, 0),
  flag: 0,
  rewards: [],
}

/** Gems that players can claim every two hours. The second kind is for watching a video. */
const timedGems = new Map([
  ['TimeGem', 1],
  ['VideoADGem2', 2],
])

const sumOf = (rewards: Reward[], type: Reward['type']) =>
  rewards.reduce((sum, reward) => sum + (reward.type === type ? reward.num : 0), 0)

export function giftBox(context: ServerContext): Handlers<typeof giftMessages> {
  const { users, gifts, daily, relations } = context.store

  return {
    GetGift: (_, { player }) => ({ gifts: [signInEntry, ...gifts.of(player, context.now())] }),

    UseGift({ giftId }, { player }) {
      const timed = timedGems.get(giftId)
      if (timed) {
        const now = Math.floor(context.now())
        // A time far ahead was stored when the clock was wrong.
        const { gemTime } = users.getOrThrow(player)
        const isKnown = gemTime <= now + MINUTE
        if (isKnown && now < gemTime + 2 * HOUR - MINUTE) refuse(-3, 'noReward')
        // A player who claims a little early waits longer the next time.
        users.change(player, { gemTime: isKnown ? Math.max(now, gemTime + 2 * HOUR) : now })
        return pay(context, player, { gem: timed, chip: 50 * timed })
      }
      const gift = gifts.take(player, giftId, context.now())
      if (!gift) refuse(-1, 'noGift')
      pay(context, player, { gem: sumOf(gift.rewards, 'gem'), chip: sumOf(gift.rewards, 'chip') })
    },

    DelGift({ giftId }, { player }) {
      gifts.take(player, giftId, context.now())
    },

    PostGift({ text, to, rewards }, { player }) {
      const from = users.getOrThrow(player)
      const receiver = users.get(to)
      if (!receiver) refuse(-1, 'noUser', { userId: to })
      if (to === player) refuse(-3, 'self')
      const num = rewards.length === 1 && rewards[0].type === 'gem' ? rewards[0].num : 0
      if (!Number.isInteger(num) || num < 1 || num > 10) refuse(-8)
      if (from.guest || receiver.bot || relations.blocks(to, player)) refuse(-6)
      if (daily.get(player, context.today(), 'gifts') >= limits.giftsADay) refuse(-4, 'rateLimited')
      if (from.gem < num) refuse(-7, 'gems')
      if (countGemsFromPlayers(context, to, num) < num) refuse(-4, 'rateLimited')
      daily.count(player, context.today(), 'gifts')
      // The player's own screen lowers the number of gems by itself, so it gets no push.
      users.pay(player, { gem: -num })
      give(context, to, { title: GIFT.friend, rewards: [{ type: 'gem', num }], days: 7, from })
      writeNotice(context, player, to, { type: 'gift', text, ixo: 'Pool', bidChip: 0 })
    },

    FakeBuyGem: unsupported,
  }
}

/** The quests that can be finished on this server, each with the goals of its three stages. */
const questGoals: Record<string, [number, number, number]> = {
  PowerBall: [1, 3, 10],
  OnlineWin: [1, 2, 3],
  BdyFun: [1, 1, 3],
  SpeedyBall: [1, 1, 1],
  OfflineWin: [1, 1, 1],
  OfflineFun: [1, 1, 1],
  DPAFun: [1, 1, 1],
  DPAScore: [1, 1, 1],
  ComboFun: [1, 1, 1],
  PotFun: [1, 1, 1],
}
const QUEST_LIFE = 24 * HOUR
const MAX_COUNTER = 100

export function quests(context: ServerContext): Handlers<typeof quest> {
  const { users } = context.store
  const headOf = ({ startTime, questIdx, codeName }: StoredQuest) => ({ startTime, questIdx, codeName })
  const same = (a: StoredQuest | undefined, startTime: number, questIdx: number) =>
    a?.startTime === startTime && a.questIdx === questIdx

  function assignQuest(player: string, before: StoredQuest | null): StoredQuest {
    const codes = Object.keys(questGoals).filter(code => code !== before?.codeName)
    // If no device has taken the last quest yet, the one before it can still be claimed.
    const old = before?.before ?? before
    const quest: StoredQuest = {
      startTime: Math.floor(context.now()),
      questIdx: (before?.questIdx ?? 0) + 1,
      codeName: codes[context.settings.randomInt(codes.length)],
      curStage: 0,
      counter: 0,
      ...(old && { before: old }),
    }
    users.change(player, { quest })
    return quest
  }

  /** Stores a quest that has changed: the present one, or the one before it. */
  function store(player: string, changed: StoredQuest) {
    const quest = users.getOrThrow(player).quest!
    users.change(player, {
      quest: same(quest, changed.startTime, changed.questIdx) ? changed : { ...quest, before: changed },
    })
  }

  /** Takes over the progress that a device has counted, unless the stored progress is further. */
  function merge(
    player: string,
    stored: StoredQuest,
    reported: { curStage: number; counter: number },
  ): StoredQuest {
    const counter = Math.min(Math.max(0, Math.floor(reported.counter)), MAX_COUNTER)
    const further =
      reported.curStage > stored.curStage ||
      (reported.curStage === stored.curStage && counter > stored.counter)
    if (!further) return stored
    const merged = { ...stored, curStage: reported.curStage, counter }
    store(player, merged)
    return merged
  }

  const stateOf = (quest: StoredQuest) => ({
    ...headOf(quest),
    curStage: quest.curStage,
    counter: quest.counter,
  })

  return {
    GetQuest({ quest: reported }, { player }) {
      const isReported = (one?: StoredQuest) => !!reported && same(one, reported.startTime, reported.questIdx)
      let stored = users.getOrThrow(player).quest
      // The old quest is valid until the device has taken the new one.
      if (stored?.before && isReported(stored)) {
        const { before: _, ...taken } = stored
        stored = users.change(player, { quest: taken }).quest
      }
      const quest =
        stored && Math.abs(context.now() - stored.startTime) < QUEST_LIFE
          ? stored
          : assignQuest(player, stored)
      const isNew = quest !== stored || quest.before
      if (!reported) return isNew ? { newQuest: headOf(quest) } : { curQuest: stateOf(quest) }
      // The device may hold a finished quest that is unknown here, such as one of another account. Only `curQuest`
      // replaces it.
      const known = [quest, quest.before].find(isReported)
      if (!known) return { curQuest: stateOf(quest) }
      const merged = merge(player, known, reported)
      const isAhead =
        merged.curStage > reported.curStage ||
        (merged.curStage === reported.curStage && merged.counter > reported.counter)
      return {
        ...(isAhead && { curQuest: stateOf(merged) }),
        ...(known !== quest && { newQuest: headOf(quest) }),
      }
    },

    GetQuestRewards({ questTime, questIdx, stage }, { player }) {
      const { quest } = users.getOrThrow(player)
      const claimed = [quest, quest?.before].find(entry => entry && same(entry, questTime, questIdx))
      if (!claimed || claimed.curStage !== stage || stage > 2) refuse(-1, 'noReward')
      if (claimed.counter < questGoals[claimed.codeName][stage]) refuse(-1, 'noReward')
      store(player, { ...claimed, curStage: stage + 1, counter: 0 })
      // For the first stage, the device itself adds cash.
      if (stage === 1) pay(context, player, { chip: 200 })
      if (stage === 2) {
        pay(context, player, { gem: 10 })
        awardOnce(context, player, ['oneDay'])
      }
    },
  }
}

export function calendar(context: ServerContext): Handlers<typeof signIn> {
  const { users } = context.store

  /** A player's state in the sign-in calendar: days since his registration, and those signed this period and month. */
  function stateOf(user: Readonly<User>) {
    const now = new Date(context.now())
    const today = Math.max(0, daysBetween(user.regTime, context.now()))
    const first = today - (today % 7)
    const month = `${now.getFullYear()}-${now.getMonth() + 1}`
    const { sign } = user
    const current: SignIns = {
      days: sign.days.filter(day => day >= first),
      ...(sign.month === month
        ? { month, count: sign.count, taken: sign.taken }
        : { month, count: 0, taken: [] }),
    }
    return { now, today, first, sign: current }
  }

  function save(player: string, sign: SignIns, reward: { chip?: number; gem?: number }) {
    users.change(player, { sign })
    context.push(player, { unit: 'DailySign', msg: 'Update' })
    pay(context, player, reward)
  }

  return {
    GetDailySignGift(_, { player }) {
      const { now, first, sign } = stateOf(users.getOrThrow(player))
      return {
        dailySignVO: {
          year: now.getFullYear(),
          month: now.getMonth(),
          monthDays: sign.count,
          session: first / 7,
          days: signInDays.map((_, i) => ({
            codeName: `Day${i + 1}`,
            status: (sign.days.includes(first + i) ? 1 : 0) as 0 | 1,
          })),
        },
        svrTime: Math.floor(context.now()),
        svrOffsetTime: now.getTimezoneOffset(),
      }
    },

    ReceiveDailySignGift({ giftId, isMonthGift, monthGiftIdx }, { player }) {
      const { today, first, sign } = stateOf(users.getOrThrow(player))
      if (isMonthGift) {
        const idx = monthGiftIdx ?? -1
        const reward = signInMonth[idx]
        if (!reward || sign.count < reward.day) refuse(-1, 'noReward')
        if (sign.taken.includes(idx)) refuse(-1, 'claimed')
        return save(player, { ...sign, taken: [...sign.taken, idx] }, { gem: reward.gem })
      }
      const index = signInDays.findIndex((_, i) => giftId === `Day${i + 1}`)
      const day = first + index
      if (index < 0 || day > today) refuse(-1, 'noReward')
      if (sign.days.includes(day)) refuse(-1, 'claimed')
      const { type, num } = signInDays[index]
      save(player, { ...sign, days: [...sign.days, day], count: sign.count + 1 }, { [type]: num })
    },
  }
}
