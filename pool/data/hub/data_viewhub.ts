import type { Callback } from '#host/types.ts'

/** Hears a hub when it subscribes without a function. */
export interface HubView {
  deadOut?: 0 | 1 | boolean
  OnDataHubNotify?(event: string, record: never): unknown
}
/** Who has ended hears nothing any more. */
export const isGone = (view?: object | null) => !!(view as HubView | null | undefined)?.deadOut
type Listener = HubView & Required<Pick<HubView, 'OnDataHubNotify'>>
type Hear<T> = Callback<T, [event: string, record: never]>
interface Subscriber {
  view: HubView
  func: Hear<HubView> | undefined
}

/**
 * Tells views what has changed, topic by topic. Data objects extend it; a class with another base takes it on with
 * `applyType`.
 */
export class dataViewHub {
  viewHub: Record<string, Subscriber[]> = {}
  hubViewNotifyPaused = 0

  /** `func` runs on the view; without one its `OnDataHubNotify` does. */
  addHubView(topic: string, view: Listener): void
  addHubView<T extends object>(topic: string, view: T, func: Hear<T>): void
  addHubView(topic: string, view: HubView, func?: Hear<HubView>) {
    this.viewHub[topic] = [...(this.viewHub[topic] ?? []), { view, func }]
  }

  /** "" takes the view off every topic. */
  removeHubView(topic: string, view: HubView) {
    for (const name of topic ? [topic] : Object.keys(this.viewHub)) {
      const list = this.viewHub[name]
      if (list) this.viewHub[name] = list.filter(one => one.view !== view)
    }
  }

  /** Until the same number of resumes, what is announced is lost. */
  holdHubViewNotify() {
    this.hubViewNotifyPaused++
  }
  resumeHubViewNotify() {
    this.hubViewNotifyPaused--
  }

  /** "" tells every topic. Who joins meanwhile hears the next event; who leaves hears nothing more. */
  notifyHubedView(topic: string, event: string, record?: unknown) {
    if (this.hubViewNotifyPaused) return
    if (!topic) {
      for (const name of Object.keys(this.viewHub)) this.notifyHubedView(name, event, record)
      return
    }
    // Lists are never changed in place, so this one stays as it was when the walk began.
    for (const one of this.viewHub[topic] ?? []) {
      const { view, func } = one
      if (!this.viewHub[topic]!.includes(one)) continue
      if (view.deadOut) this.viewHub[topic] = this.viewHub[topic]!.filter(other => other !== one)
      else if (func) func.call(view, event, record as never)
      else view.OnDataHubNotify?.(event, record as never)
    }
  }
}

/** Gives an object the hub beside the base that it has. What it defines itself wins. */
export function applyType(object: object, type: typeof dataViewHub) {
  const own = object as Record<string, unknown>
  Object.assign(own, new type())
  for (const name of Object.getOwnPropertyNames(type.prototype))
    if (!(name in own)) own[name] = type.prototype[name as keyof dataViewHub]
}
