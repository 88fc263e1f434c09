import type { AppEnv } from '../ui/app/app_env.ts'

/** Owner of a link. Links never reconnect by themselves: their owners reconnect them. */
export interface dataHandler<P = unknown> {
  /** A push from the server. */
  OnNTMsg(push: P): void
  /** 1 the link is up, -1 it was lost. */
  OnNtEvent(event: 1 | -1): void
}

/** What all links to the servers share. */
export class dataLink<P = unknown> {
  state = 0
  msgHandler: dataHandler<P> | null = null

  constructor(
    readonly appEnv: AppEnv,
    readonly linkName: string,
    public svrURL: string,
  ) {}

  /** Address of the next `connect`. */
  setAddr(address: string) {
    this.svrURL = address
  }
  setMsgHandler(handler: dataHandler<P> | null) {
    this.msgHandler = handler
  }
  connect() {}
  disconnect() {
    this.state = 0
  }
}
