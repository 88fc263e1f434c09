import type { Callback, Page } from '#host/types.ts'

/** The arguments of each event in a map of events to records, as a union of `[event, record]`. */
export type Notices<Events> = Events extends unknown
  ? { [E in keyof Events & string]: [event: E, record: Events[E]] }[keyof Events & string]
  : never
/** The arguments with which a sender notifies an event. A record that can be undefined may be left out. */
type SentNotice<E, R> = undefined extends R ? [event: E, record?: R] : [event: E, record: R]
/** Events with one kind of record make one tuple: the compiler cannot match a long union of them member by member. */
type SentNotices<Events> =
  Record<keyof Events, Events[keyof Events]> extends Events
    ? SentNotice<keyof Events & string, Events[keyof Events]>
    : { [E in keyof Events & string]: SentNotice<E, Events[E]> }[keyof Events & string]

/** For a listener that reads the record: `OnLogin(...[event, record]: HubNotice<dataMain, 'Login'>)`. */
export type HubNotice<H extends { topics: object }, Topic extends keyof H['topics']> = Notices<
  H['topics'][Topic]
>
/** For a listener that reads only the event: `OnLogin(event: HubEvent<dataMain, 'Login'>)`. */
export type HubEvent<H extends { topics: object }, Topic extends keyof H['topics']> = HubNotice<H, Topic>[0]
/** Events that all carry the same record. */
export type Events<Name extends string, R = undefined> = Record<Name, R>

type NoticeListener<View, Events> = Callback<View, Notices<Events>>
type EventListener<View, Events> = Callback<View, [event: Notices<Events>[0]]>
type TakesString<F> = F extends (this: never, ...args: infer Args) => unknown
  ? string extends Args[0]
    ? true
    : false
  : false
/** Refuses a listener `F` that takes `event: string`, because a misspelt event would pass inside it. */
type NoStringEvent<F, Events> = string extends keyof Events
  ? unknown
  : TakesString<F> extends true
    ? F & 'declare the event as HubEvent<Hub, Topic>, not as string'
    : unknown

/** A listener after its types were checked in `addHubView`. */
type StoredListener = { call(view: object, event: string, record: unknown): unknown }
interface Subscriber {
  view: { OnDataHubNotify?: StoredListener }
  func: StoredListener | undefined
}

/** The `hubs` of a view that unsubscribes from all of them when it closes. `addHubView` fills it. */
export type Hubs = Set<{ removeHubView(topic: '', view: object): void }>

/** True for a closed screen or item, which gets no more callbacks. */
export const isGone = (view?: object | null) => !!view && 'deadOut' in view && !!view.deadOut

/**
 * Publishes events to subscribed views. `Topics` maps each topic to its events, and each event to its record:
 *
 * ```ts
 * interface ShopTopics { Item: { Bought: { price: number }; NTError: undefined } }
 * class dataShop extends dataViewHub<ShopTopics> {}
 * shop.addHubView('Item', this, (event, record) => event === 'Bought' && this.pay(record.price))
 * ```
 *
 * A class with another base gets the hub through `applyType`.
 */
export class dataViewHub<Topics extends object> {
  /** Only a type, for `HubEvent` and `HubNotice`. */
  declare readonly topics: Topics
  viewHub: Record<string, Subscriber[]> = {}
  hubViewNotifyPaused = 0

  constructor(readonly page: Page) {}

  /** Subscribes a view. `func` is called with the view as `this`; without one its `OnDataHubNotify` is called. */
  addHubView<K extends keyof Topics & string, View extends object, F>(
    topic: K,
    view: View,
    func: NoticeListener<View, Topics[K]> & NoStringEvent<F, Topics[K]>,
  ): void
  addHubView<K extends keyof Topics & string, View extends object, F>(
    topic: K,
    view: View,
    func: EventListener<View, Topics[K]> & NoStringEvent<F, Topics[K]>,
  ): void
  addHubView<K extends keyof Topics & string, F>(
    topic: K,
    view: {
      OnDataHubNotify: (NoticeListener<never, Topics[K]> | EventListener<never, Topics[K]>) &
        NoStringEvent<F, Topics[K]>
    },
  ): void
  addHubView(topic: string, view: object, func?: StoredListener) {
    // Drops closed views, which a topic that is seldom notified would keep in memory.
    const open = (this.viewHub[topic] ?? []).filter(one => !isGone(one.view))
    this.viewHub[topic] = [...open, { view, func }]
    if ('hubs' in view && view.hubs instanceof Set) view.hubs.add(this)
  }

  /** "" unsubscribes the view from every topic. */
  removeHubView(topic: (keyof Topics & string) | '', view: object) {
    for (const name of topic ? [topic] : Object.keys(this.viewHub)) {
      const list = this.viewHub[name]
      if (list) this.viewHub[name] = list.filter(one => one.view !== view)
    }
  }

  /** Events are dropped, not queued, until as many calls of `resumeHubViewNotify`. */
  holdHubViewNotify() {
    this.hubViewNotifyPaused++
  }
  resumeHubViewNotify() {
    this.hubViewNotifyPaused--
  }

  /**
   * "" notifies every topic. A view added meanwhile gets the next event; a removed one gets no more. When a listener
   * throws, that is reported, and the others still get the event.
   */
  notifyHubedView<K extends keyof Topics & string>(topic: K, ...notice: SentNotices<Topics[K]>): void
  notifyHubedView(topic: '', ...notice: SentNotices<Topics[keyof Topics]>): void
  notifyHubedView(topic: string, event: string, record?: unknown) {
    const { viewHub } = this
    for (const name of topic ? [topic] : Object.keys(viewHub)) {
      if (this.hubViewNotifyPaused) return
      // Lists are replaced, never changed in place, so this one is a snapshot.
      for (const one of viewHub[name] ?? []) {
        const { view, func } = one
        const current = this.viewHub[name]
        if (!current?.includes(one)) continue
        if (isGone(view)) {
          this.viewHub[name] = current.filter(other => other !== one)
          continue
        }
        try {
          ;(func ?? view.OnDataHubNotify)?.call(view, event, record)
        } catch (error) {
          const text = error instanceof Error ? error.stack : String(error)
          this.page.tqz.trap(`a listener of "${name}" failed at "${event}": ${text}`)
        }
      }
    }
  }
}

/** Mixes the hub into an object that has another base class. Its own members win. Uncalled. */
export function applyType(object: { page: Page }, type: typeof dataViewHub) {
  Object.assign(object, new type(object.page))
  for (const [name, member] of Object.entries(Object.getOwnPropertyDescriptors(type.prototype)))
    if (!(name in object)) Object.defineProperty(object, name, member)
}
