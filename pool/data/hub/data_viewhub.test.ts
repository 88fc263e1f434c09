import { expect, test } from 'vitest'
import { applyType, dataViewHub } from './data_viewhub.ts'

test('views may come, go and die while an event is told', () => {
  const hub = new dataViewHub()
  const heard: string[] = []
  const view = (name: string, act = () => {}) => ({
    deadOut: 0 as 0 | 1,
    OnDataHubNotify(event: string) {
      heard.push(name + event)
      act()
    },
  })
  const late = view('late')
  const dead = view('dead')
  const leaver = view('leaver', () => hub.removeHubView('', leaver))
  const first = view('first', () => {
    dead.deadOut = 1
    hub.removeHubView('T', thrown)
    hub.addHubView('T', late)
  })
  const thrown = view('thrown')
  for (const one of [first, leaver, thrown, dead, view('last')]) hub.addHubView('T', one)
  hub.notifyHubedView('T', '1')
  expect(heard.splice(0)).toEqual(['first1', 'leaver1', 'last1'])
  hub.notifyHubedView('', '2')
  expect(heard).toEqual(['first2', 'last2', 'late2'])
})

test('what is announced while the hub is held is lost', () => {
  const hub = new dataViewHub()
  const heard: unknown[] = []
  const view = {}
  const hear = (event: string, record: number) => heard.push([event, record])
  hub.addHubView('T', view, hear)
  hub.addHubView('T', view, hear)
  hub.holdHubViewNotify()
  hub.holdHubViewNotify()
  hub.resumeHubViewNotify()
  hub.notifyHubedView('T', 'lost', 0)
  hub.resumeHubViewNotify()
  hub.notifyHubedView('T', 'told', 7)
  expect(heard).toEqual([
    ['told', 7],
    ['told', 7],
  ])
})

test('an object that takes the hub on keeps what it has', () => {
  const own = { removeHubView: () => 'own' }
  applyType(own, dataViewHub)
  expect(own.removeHubView()).toBe('own')
  expect(own).toHaveProperty('viewHub', {})
  expect(own).toHaveProperty('notifyHubedView')
})
