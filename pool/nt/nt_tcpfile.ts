/*
 * Supplies the voice clip's share of the upload protocol: the base class queues the file,
 * connects, sends the head packed here and then the blocks, and forgets the upload once the answer
 * named here arrives.
 */
import type { DataChannel } from '#host/types.ts'
import { dataObject } from '../data/dataObject.ts'
import { type Upload, uploadLink } from './nt_upload.ts'

/** Uploads voice clips. Each is complete with "FileDone" and the name under which the server has it. */
class tcpFile extends uploadLink<Upload> {
  protected readonly lastAnswer = 'FileDone'

  sendFile(file: Upload) {
    this.add(file)
  }

  protected packHead(channel: DataChannel, file: Upload, reqId: string) {
    const { getFileName } = this.appEnv.page.tqz
    for (const text of ['File', file.kind, getFileName(file.getFilePath()), reqId]) channel.packStr(text)
    channel.packInt(0)
  }
  /**
   * Nothing follows the "End" that the base class sends after the blocks.
   */
  protected sendTail() {}
}

declare module '../ui/app/data.ts' {
  interface AppData {
    tcpFile: tcpFile
  }
}
export const atStart = dataObject('tcpFile', {
  after: ['tcpImage'],
  create: ({ appEnv }) => {
    const { addr, info } = appEnv.config.network.sound
    return new tcpFile(appEnv, 'QEVFile', addr, info)
  },
})
