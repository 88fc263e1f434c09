/*
 * Drives a `tcpDataLink` against a scripted server to check sending order, time limits and the
 * rejection of bad input. The helper records what the server received, what the handler was told
 * and how requests ended, each in its own list. The tests step the clock with `tick` or `advance`
 * and compare those lists.
 */
import { expect, test } from 'vitest'
import type { Field } from '#protocol/frame.ts'
import { userMessages } from '#protocol/user.ts'
import { testPlayer } from '../data/fixture.ts'
import { tcpDataLink } from './nt_tcplink.ts'

type Told = { msg: string; reqId?: string; targetId?: string }

/** A link whose server is played by the test: `answer` gives the reply to a request, or nothing. */
async function link(answer: (vo: Told) => unknown = () => undefined) {
  const { h } = await testPlayer(null)
  const got: string[] = []
  const events: unknown[] = []
  let push: (...fields: Field[]) => void = () => {}
  h.net.serve = (_, [, record], send) => {
    const vo = record as Told
    push = send
    got.push(vo.targetId ?? vo.msg)
    const reply = answer(vo)
    if (reply) send(1, vo.reqId!, reply)
  }
  const it = new tcpDataLink(h.page.appEnv, '', 'localhost:6011', userMessages)
  it.setMsgHandler({ OnNTMsg: record => events.push(record), OnNtEvent: event => events.push(event) })
  const ends: string[] = []
  const ask = (targetId: string, seconds = 10, first = false) => {
    const vo = { msg: 'GetUserPic4Note', targetId } as const
    const end = (result: string, reply?: unknown) => {
      const pictures = (reply as { pic?: string[] } | undefined)?.pic
      ends.push(
        [targetId, result, pictures?.join() ?? (typeof reply === 'string' ? reply : '')].join(' ').trim(),
      )
    }
    if (first) it.sendReq1st(vo, end, it, seconds)
    else it.sendReq(vo, end, it, seconds)
  }
  // Wrapped, because each request replaces `push`: handing out the variable itself would keep the
  // initial function, which does nothing.
  return { h, it, got, events, ends, ask, push: (...fields: Field[]) => push(...fields) }
}

test('requests made before the link is up are sent in order, urgent ones first', async () => {
  const { h, it, got, ends, ask, events } = await link(({ targetId }) => ({
    code: 0,
    pic: [`of ${targetId}`],
  }))
  ask('a')
  it.sendMsg({ msg: 'ClearNewMarks' })
  ask('b', 0)
  ask('c', 10, true)
  it.connect()
  h.tick(3)
  expect(got).toEqual(['c', 'a', 'ClearNewMarks', 'b'])
  expect(ends).toEqual(['c DONE of c', 'a DONE of a', 'b DONE of b'])
  expect(events).toEqual([1])
})

test('a lost link keeps queued requests that have a timeout, and each of them ends', async () => {
  const { h, it, got, ends, ask, events } = await link()
  it.connect()
  h.tick(2)
  ask('sent')
  h.net.drop()
  h.tick()
  ask('kept')
  h.net.down = 1
  it.connect()
  // Without a time limit, it is dropped when this connect fails, with no callback, so it shows up
  // in neither `got` nor `ends`.
  ask('unlimited', 0)
  h.tick(2)
  h.net.down = 0
  it.connect()
  h.tick(2)
  expect([got, events]).toEqual([
    ['sent', 'kept'],
    [1, -1, -1, 1],
  ])
  // A limit of 10 is stored as 11 and falls by one a second: nothing has ended after 9 seconds,
  // both have after 12.
  h.advance(9000)
  expect(ends).toEqual([])
  h.advance(3000)
  expect(ends).toEqual(['sent NTError OfflineChk', 'kept NTError OfflineChk'])

  ask('closed', 0)
  it.disconnect()
  h.tick()
  // Fails inside `sendReq`, as the link is closed; the tick above is what ends "closed".
  ask('too late')
  expect(ends.slice(2)).toEqual(['closed NTError', 'too late NTError'])
})

test('malformed replies and pushes never reach the game', async () => {
  // In turn: a string instead of a list, no object, a number in the list, no code.
  const replies = [{ code: 0, pic: 'none' }, 'text', { code: 0, pic: [7] }, { pic: [] }]
  const { h, it, ends, ask, events, push } = await link(({ targetId }) => replies[Number(targetId)])
  it.connect()
  for (const i of replies.keys()) ask(String(i))
  h.tick(3)
  expect(ends).toEqual(replies.map((_, i) => `${i} NTError`))
  push(0, { unit: 'SysMsg', msg: 'forced2Update', type: 'script', url: 'x' })
  // Plain objects inherit this name, so a bare lookup by unit would find something.
  push(0, { unit: 'constructor', msg: 'x' })
  push(0, 'text')
  // The requests above used REQ1 to REQ4, so nothing waits for this id.
  push(1, 'REQ99', {})
  push(0, { unit: 'Gift', msg: 'Update', extra: 1 })
  h.tick(2)
  expect(events).toEqual([1, { unit: 'Gift', msg: 'Update' }])
})
