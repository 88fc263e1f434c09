/*
 * Sends pictures and sound clips through the two upload links and reads the outcome from the
 * reports that each upload collects. `picture` puts the photo on the device and ties a report list
 * to its upload, so a test sends the one and inspects the other. The first two tests share a real
 * test server; the last one has none and writes the replies itself, which lets it move the clock
 * past the time limits.
 */
import sharp from 'sharp'
import { afterAll, expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import type { Field } from '#protocol/frame.ts'
import { onlinePlayer, testPlayer, testServer, waitInRealTime } from '../data/fixture.ts'
import { type PictureUpload, PORTRAIT_SIZES } from './nt_tcpimage.ts'
import type { Upload, UploadReport } from './nt_upload.ts'

const server = await testServer()
afterAll(() => server.close())

const [w, h] = [300, 200]
/**
 * The products outgrow 32 bits; `>>` keeps their low 32 bits and the array the low 8 of each
 * result. Such noise compresses badly, which keeps the JPEG above the 51,200 bytes of one block,
 * as the block test needs.
 */
const noise = Uint8Array.from({ length: w * h * 3 }, (_, i) => (i * i * 31) >> 3)
const photo = new Uint8Array(
  await sharp(noise, { raw: { width: w, height: h, channels: 3 } })
    .jpeg({ quality: 100 })
    .toBuffer(),
)

/** A picture of the device, and what becomes of its upload. */
function picture({ storage, tqz }: Headless, name = 'me.jpg') {
  storage.putFile({ name, bytes: photo, type: 'image/jpeg', w, h, used: tqz.now() })
  const reports: UploadReport[] = []
  const file = new tqz.TQZFileObjImage({ value: `temp://${name}`, filename: name })
  const func = (...report: UploadReport) => reports.push(report)
  // `func` adds to the same array that is returned, so a test may send an upload again and find
  // the old and new reports in one list.
  const upload = Object.assign(file, {
    func,
    funcObj: reports,
    kind: 'avt',
    sizes: PORTRAIT_SIZES,
  }) as PictureUpload
  return { upload, reports }
}
const results = (reports: UploadReport[]) => reports.map(([result]) => result)

test('pictures and clips travel in blocks and come back from the server', async () => {
  const player = await onlinePlayer(server)
  const { tcpImage, tcpFile } = player.data
  const [first, second] = [picture(player.h), picture(player.h, 'again.jpg')]
  tcpImage.sendImage(first.upload)
  // Sent without waiting for the first. Once the second is resized, the first must be complete
  // too.
  tcpImage.sendImage(second.upload)
  await waitInRealTime(player.h, () => second.reports.at(-1)?.[0] === 'ResizeDone')
  for (const { reports } of [first, second]) {
    const sizes = reports.flatMap(([result, bytes]) => (result === 'BlockACK' ? [bytes] : []))
    // Each report gives the size of its own block, not a running total, so the second is the
    // remainder.
    expect(sizes).toEqual([51_200, photo.length - 51_200])
    expect(results(reports).slice(2)).toEqual(['FileDone', 'ResizeDone'])
  }
  const name = first.reports.at(-1)![1]
  const answer = await fetch(`http://${server.addr('web')}/images/${name}_64.jpg`)
  expect(answer.status).toBe(200)

  const clips: UploadReport[] = []
  const { AudioRecorder, TQZFileObj } = player.h.tqz
  AudioRecorder!.onRecordDone = (_, file) => {
    const func = (...report: UploadReport) => clips.push(report)
    tcpFile.sendFile(Object.assign(new TQZFileObj(file!), { func, funcObj: clips, kind: 'wav' }) as Upload)
  }
  AudioRecorder!.start()
  player.h.advance(2000)
  AudioRecorder!.stop()
  await player.h.live(() => results(clips).includes('FileDone'))
})

test('an upload that is cut off or refused has failed, once, and the next one works', async () => {
  const player = await onlinePlayer(server)
  const { tcpImage } = player.data
  const cut = picture(player.h)
  tcpImage.sendImage(cut.upload)
  // Waits for a first report, so that the connection drops in the middle of the upload.
  await player.h.live(() => cut.reports.length)
  player.h.net.drop()
  await player.h.live(() => results(cut.reports).includes('NTError'))
  const refused = picture(player.h)
  tcpImage.sendImage(Object.assign(refused.upload, { kind: 'wav' }))
  await player.h.live(() => results(refused.reports).includes('NTError'))
  const next = picture(player.h)
  tcpImage.sendImage(next.upload)
  await waitInRealTime(player.h, () => results(next.reports).includes('ResizeDone'))
  // Counted after the third upload, so a repeated failure of either earlier one would show up
  // here.
  expect(results([...cut.reports, ...refused.reports]).filter(result => result === 'NTError')).toHaveLength(2)
})

test('an upload to a silent server fails after a minute; an idle link closes', async () => {
  const { h: host, data } = await testPlayer(null)
  const frames: Field[][] = []
  let answers = false
  host.net.serve = (_, fields, send) => {
    frames.push(fields)
    if (answers && fields[0] === 'ResizeDone') send('ResizeDone', fields[1]!, 'avt/x')
  }
  const { upload, reports } = picture(host)
  data.tcpImage.sendImage(upload)
  host.advance(59_000)
  expect(reports).toEqual([])
  host.advance(2000)
  expect(results(reports)).toEqual(['NTError'])
  answers = true
  data.tcpImage.sendImage(upload)
  host.advance(29_000)
  // The link has been idle for 29 seconds and still serves this upload. After 31 more it is
  // closed, so the last upload logs in again: three logins for four uploads.
  data.tcpImage.sendImage(upload)
  host.advance(31_000)
  expect(results(reports)).toEqual(['NTError', 'ResizeDone', 'ResizeDone'])
  data.tcpImage.sendImage(upload)
  host.advance(1000)
  expect(frames.filter(([name]) => name === 'Login')).toHaveLength(3)
})
