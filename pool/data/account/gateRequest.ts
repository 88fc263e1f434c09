import { gate } from '#protocol/gate.ts'
import type { Answer, MsgVO } from '../../nt/messages.ts'
import { tcpDataLink } from '../../nt/nt_tcplink.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'

type Gate = typeof gate
/** Seconds in which the gate must have been reached and have replied. */
const TIMEOUT = 10
/** Shorter numbers get no code by SMS. */
export const MIN_PHONE_LENGTH = 11

/**
 * Asks the gate on a link of its own, which is closed afterwards. `done` is called once: with the reply, or with null
 * when the link was lost or no reply came. Nothing is ever sent twice.
 */
export function askGate<N extends keyof Gate & string>(
  appEnv: AppEnv,
  linkName: string,
  request: MsgVO<Gate, N>,
  done: (reply: Answer<Gate[N]> | null) => void,
) {
  const link = new tcpDataLink(appEnv, linkName, appEnv.config.network.gate.addr, gate)
  // A closed link fails the requests that wait on it.
  link.setMsgHandler({ OnNTMsg() {}, OnNtEvent: event => event === -1 && link.disconnect() })
  link.connect()
  link.sendReq(
    request,
    (_, reply) => {
      link.disconnect()
      done(typeof reply === 'object' ? reply : null)
    },
    link,
    TIMEOUT,
  )
}
