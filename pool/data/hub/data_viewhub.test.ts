import { expect, test } from 'vitest'
import type { Page } from '#host/types.ts'
import { applyType, dataViewHub, type Events, type HubEvent, type HubNotice } from './data_viewhub.ts'

const traps: string[] = []
/**
 * The hub uses its page just to report a listener that throws, so `trap` is enough here.
 */
const page = { tqz: { trap: (text: string) => traps.push(text) } } as unknown as Page

test('views may subscribe, unsubscribe and close during a notification', () => {
  const hub = new dataViewHub<{ T: Events<'1' | '2'> }>(page)
  const heard: string[] = []
  const view = (name: string, act = () => {}) => ({
    deadOut: 0 as 0 | 1,
    OnDataHubNotify(event: '1' | '2') {
      heard.push(name + event)
      act()
    },
  })
  const late = view('late')
  const dead = view('dead')
  const leaver = view('leaver', () => hub.removeHubView('', leaver))
  // Names `thrown`, which is declared further down. That works because the function runs only at
  // the first notification.
  const first = view('first', () => {
    dead.deadOut = 1
    hub.removeHubView('T', thrown)
    hub.addHubView('T', late)
  })
  const thrown = view('thrown')
  for (const one of [first, leaver, thrown, dead, view('last')]) hub.addHubView('T', one)
  hub.notifyHubedView('T', '1')
  // `leaver` hears the event before it leaves. `thrown` and `dead` are off the current list when
  // their turn comes, because `addHubView` also drops closed views. `late` is not in the list that
  // the loop started with.
  expect(heard.splice(0)).toEqual(['first1', 'leaver1', 'last1'])
  hub.notifyHubedView('', '2')
  // `first` subscribes `late` once more during this event, but that second entry would only hear
  // the next one.
  expect(heard).toEqual(['first2', 'last2', 'late2'])
})

test('a listener that throws is reported, and the others still get the event', () => {
  const hub = new dataViewHub<{ T: Events<'1'> }>(page)
  const heard: string[] = []
  hub.addHubView('T', {}, () => {
    throw new Error('the box is gone')
  })
  hub.addHubView('T', {}, event => heard.push(event))
  hub.notifyHubedView('T', '1')
  expect([heard, traps.splice(0)]).toEqual([['1'], [expect.stringContaining('the box is gone')]])
})

test('events are dropped while the hub is held', () => {
  const hub = new dataViewHub<{ T: Events<'lost' | 'told', number> }>(page)
  const heard: unknown[] = []
  const view = {}
  const hear = (event: 'lost' | 'told', record: number) => heard.push([event, record])
  hub.addHubView('T', view, hear)
  // Subscribing the same view and function again makes a second entry, which is why "told" is
  // heard twice.
  hub.addHubView('T', view, hear)
  hub.holdHubViewNotify()
  hub.holdHubViewNotify()
  // Holds are counted: two holds and one resume leave 1, so the hub is still paused for "lost".
  hub.resumeHubViewNotify()
  hub.notifyHubedView('T', 'lost', 0)
  hub.resumeHubViewNotify()
  hub.notifyHubedView('T', 'told', 7)
  expect(heard).toEqual([
    ['told', 7],
    ['told', 7],
  ])
})

test('the compiler checks topics, events and records', () => {
  class Shop extends dataViewHub<{ Item: { Bought: { price: number }; NTError: undefined } }> {}
  const shop = new Shop(page)
  const prices: number[] = []
  shop.addHubView('Item', {}, (event, record) => {
    if (event === 'Bought') prices.push(record.price)
  })
  shop.addHubView('Item', {
    // The rest parameter keeps event and record together as one tuple, so checking the event also
    // narrows the record.
    OnDataHubNotify(...[event, record]: HubNotice<Shop, 'Item'>) {
      if (event === 'Bought') prices.push(record.price)
    },
  })
  shop.notifyHubedView('Item', 'Bought', { price: 3 })
  shop.notifyHubedView('Item', 'NTError')
  expect(prices).toEqual([3, 3])

  // The lines below still run, although they are there for the compiler. Holding the hub keeps
  // their wrong events from reaching the listeners.
  shop.holdHubViewNotify()
  // @ts-expect-error misspelt topic
  shop.notifyHubedView('Iten', 'NTError')
  // @ts-expect-error misspelt event
  shop.notifyHubedView('Item', 'NtError')
  // @ts-expect-error wrong record
  shop.notifyHubedView('Item', 'Bought', { cost: 3 })
  // @ts-expect-error misspelt topic
  shop.addHubView('Iten', {}, () => {})
  // @ts-expect-error misspelt event
  shop.addHubView('Item', {}, event => event === 'Bougt')
  // @ts-expect-error not every event has this record
  shop.addHubView('Item', {}, (_: HubEvent<Shop, 'Item'>, record: { price: number }) => record)
  // @ts-expect-error a string would hide a misspelt event
  shop.addHubView('Item', { OnDataHubNotify(_: string) {} })
  // @ts-expect-error the same for a function
  shop.addHubView('Item', {}, (_: string) => {})
  // @ts-expect-error the view has no listener
  shop.addHubView('Item', {})
})

test('applyType keeps the members that the object has', () => {
  const own = { page, removeHubView: () => 'own' }
  // Fields are copied from a new hub, while methods are added only where the name is not taken, so
  // the object's own `removeHubView` stays.
  applyType(own, dataViewHub)
  expect(own.removeHubView()).toBe('own')
  expect(own).toHaveProperty('viewHub', {})
  expect(own).toHaveProperty('notifyHubedView')
})
