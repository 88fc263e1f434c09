/*
 * Drives the state machine and the life cycle of a game module on a headless page, where time
 * moves only by explicit ticks. `openModule` returns a module with a shared log, and its stub
 * states append the calls they get, so comparing the whole log checks the order of calls as well
 * as their parameters.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import { AppEnv } from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import ixoEnv, { type GameState, type Ixo } from './ixo.ts'
import type { Match } from './match.ts'

/** A module whose states write down what they are told. */
async function openModule() {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({}) } })
  const log: string[] = []
  const ixo = ixoEnv(newRecord(new AppEnv(h.page), 'Pool', 'Test'))
  const state = (name: string, onEnter?: () => void): GameState => ({
    name,
    init: () => log.push(`init ${name}`),
    postInit: () => log.push(`postInit ${name}`),
    enter(before, param) {
      log.push(`${before?.name ?? '-'} > ${name} ${JSON.stringify(param)}`)
      onEnter?.()
    },
    leave: next => log.push(`${name} leaves for ${next?.name ?? '-'}`),
  })
  // Creates the hidden form whose timers carry the delayed switches, so it has to run before any
  // `switchState`.
  ixo.init()
  return { h, ixo, log, state }
}

test('switches wait for the next tick, and the last one asked for holds', async () => {
  const { h, ixo, log, state } = await openModule()
  const [aim, over] = [state('aim'), state('over')]
  const shot = state('shot', () => ixo.switchState(over, 0, { won: 1 }))

  ixo.switchState(aim, 0, { turn: 1 })
  // Dropped because `aim` is already waiting, so the first parameter stays and the log shows turn
  // 1.
  ixo.switchState(aim, 0, { turn: 2 })
  expect(ixo.curState).toBe(null)
  h.tick()
  ixo.switchState(aim)
  h.tick()
  // Two within a tick, and one from inside `enter`.
  ixo.switchState(over)
  ixo.switchState(shot)
  h.tick()
  expect(ixo.curState).toBe(shot)
  h.tick()
  // A switch at once takes the place of one that waits.
  ixo.switchState(aim)
  // Clears the waiting timer and overwrites `nextState`, so `aim` is not entered again and the
  // three ticks add nothing.
  ixo.switchState(null, 1, {})
  h.tick(3)
  expect(ixo.curState).toBe(null)
  expect(log).toEqual([
    '- > aim {"turn":1}',
    'aim leaves for shot',
    'aim > shot undefined',
    'shot leaves for over',
    'shot > over {"won":1}',
    'over leaves for -',
  ])
})

test('the first script of a role is kept; a module is freed only once', async () => {
  const { h, ixo, log, state } = await openModule()
  const role = 'stTest' as keyof Ixo
  ixo.addState(role, state('first') as never)
  ixo.addState(role, state('second') as never)
  ixo.addState('stOther' as keyof Ixo, state('other') as never)
  ixo.initStates()
  expect(log).toEqual(['init first', 'init other', 'postInit first', 'postInit other'])
  expect(ixo.loadAudio('Clock', 'a.wav')).toBe(ixo.loadAudio('Clock', 'b.wav'))

  let closed = 0
  ixo.data.game = { ixoClose: () => void closed++ } satisfies Partial<Match> as Match
  // Has to be queued before `free`, as a freed module ignores `switchState`; removing the form
  // that owns the timer then keeps `late` from being entered.
  ixo.switchState(state('late'))
  ixo.free()
  ixo.free()
  h.tick(2)
  expect([ixo.curState, closed, h.page.getElementById('ixo-form')]).toEqual([null, 1, null])
})
