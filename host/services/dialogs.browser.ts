/*
 * Gives game scripts their dialogs, built from panels, file inputs and the camera of the browser.
 * A picture comes from pick or shoot and goes through taker, which fits it to the limits; a text
 * comes from pickText, either kept on this device or read from disk. Both end in an Answer, which
 * answerTo ties to the script's callback by way of calls.later. The dialogs are returned at once,
 * and takePhoto joins them later if there is a camera.
 */
import type { Base } from './base.ts'
import type { Files } from './files.ts'
import { Panels, panelTexts } from './panel.browser.ts'
import type { PickedPictures } from './pictures.browser.ts'
import { endingOf, saveDialog, wantsPicture } from './textFiles.ts'
import { mayShow } from './tqz.ts'
import type { Callback, Dialogs, FileRecord } from './types.ts'

/**
 * Gets the chosen file, or null when the player cancelled or the picture could not be used.
 */
type Answer = (file: FileRecord | null) => void

/** Longest text that can be opened, in bytes. No layout or map is nearly as long. */
const MAX_TEXT = 1_000_000

/**
 * The game's dialogs. `alert`, `confirm` and `prompt` are the browser's own, since scripts need their answer at once.
 */
export function browserDialogs(
  base: Base,
  files: Files,
  pictures: PickedPictures,
  camera: Promise<boolean>,
): Dialogs {
  const { calls, properties } = base
  const panels = new Panels()
  const texts = panelTexts(properties.Language)

  const answerTo =
    <T extends object>(func: Callback<T, [FileRecord | null]>, obj: T): Answer =>
    file =>
      calls.later('a dialog', func, obj, file)

  // A picture that cannot be used is answered too, with null after the message, so the script is
  // not left waiting.
  const taker = (maxW: number, maxH: number, answer: Answer) => async (picked: Blob) => {
    const record = await pictures.take(picked, maxW, maxH)
    if (!record) window.alert(texts.bad)
    answer(record)
  }

  /** Asks for a picture. The browser's picker opens at once after a touch; without one a key in a panel opens it. */
  const pick = (title: string, maxW: number, maxH: number, answer: Answer, capture = false) => {
    const take = taker(maxW, maxH, answer)
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    // Asks a phone for its rear camera instead of its stored pictures.
    if (capture) input.setAttribute('capture', 'environment')
    let open = true
    /** The panel and the browser's picker may both be open: the first one that ends counts. */
    const finish = (file?: File) => {
      if (!open) return
      // Cleared before close(), so that a further call of finish returns at once and the script
      // gets one answer.
      open = false
      close()
      if (file) take(file)
      else answer(null)
    }
    const press = () => {
      input.click()
      return false
    }
    const choose = { text: capture ? texts.shoot : texts.pick, press }
    // finish uses close, which exists only once open has returned. So nothing may call finish
    // while the panel is being opened.
    const close = panels.open(title, null, [choose, { text: texts.cancel, press: () => finish() }], () =>
      finish(),
    )
    input.oncancel = () => finish()
    input.onchange = () => finish(input.files?.[0])
    // Browsers ignore this click without a recent touch or key. It comes last, when the handlers
    // are set and the panel is there to fall back on.
    if (navigator.userActivation?.isActive) input.click()
  }

  const shoot = async (maxW: number, maxH: number, answer: Answer) => {
    let stream: MediaStream
    try {
      stream = await navigator.mediaDevices.getUserMedia({ video: true })
    } catch {
      // The player has refused the camera, or it cannot be used. No panel is open yet, so null is
      // all there is to do.
      answer(null)
      return
    }
    const view = document.createElement('video')
    view.srcObject = stream
    view.muted = true
    view.playsInline = true
    view.play().catch(() => {})
    // Releases the camera. Both press and cancel must call it, or the camera would stay on after
    // the panel has gone.
    const end = () => {
      for (const track of stream.getTracks()) track.stop()
    }
    const cancel = () => {
      end()
      answer(null)
    }
    const press = () => {
      const canvas = document.createElement('canvas')
      // The canvas has the size of the camera's picture, not of the view on the page; taker
      // applies the limits afterwards.
      canvas.width = view.videoWidth
      canvas.height = view.videoHeight
      canvas.getContext('2d')?.drawImage(view, 0, 0)
      // The frame is on the canvas by now, so the stream may end before the blob is made.
      end()
      // There is no blob if the canvas is empty, as when the camera has not delivered a frame yet
      // and the width is 0.
      canvas.toBlob(blob => (blob ? taker(maxW, maxH, answer)(blob) : answer(null)))
    }
    panels.open(
      '',
      view,
      [
        { text: texts.shoot, press },
        { text: texts.cancel, press: cancel },
      ],
      cancel,
    )
  }

  // Calls back only with a usable name. Spaces alone are trimmed to nothing and refused, and
  // cancelling calls nothing.
  const askName = (start: string, answer: (name: string) => void) => {
    const input = document.createElement('input')
    input.value = start
    const press = () => {
      const name = input.value.trim()
      if (name) answer(name)
      return !!name
    }
    const cancel = () => {}
    const keys = [
      { text: texts.ok, press },
      { text: texts.cancel, press: cancel },
    ]
    panels.open(texts.saveAs, input, keys, cancel)
  }

  /** Lists the texts on this device, and offers those on disk. */
  const pickText = (title: string, ending: string, start: string, answer: Answer) => {
    const chosen = (name: string) => answer({ value: name, filename: name })
    const cancel = () => answer(null)
    const names = files.textNames(ending)
    const list = document.createElement('select')
    list.size = 6
    // Of several selected options in such a list the last one wins. With a, b, c and start b, both
    // a and b are marked and b stays; an unknown start leaves a.
    list.append(...names.map((name, i) => new Option(name, name, false, name === start || i === 0)))
    const input = document.createElement('input')
    input.type = 'file'
    input.onchange = async () => {
      const file = input.files?.[0]
      // Without a file the panel stays, and the player can still use the list or cancel.
      if (!file) return
      close()
      // For a file that cannot be read the game gets an empty text, and tells the player.
      answer(files.addPicked(file.name, file.size > MAX_TEXT ? '' : await file.text().catch(() => '')))
    }
    const fromDisk = () => {
      input.click()
      return false
    }
    // With no kept texts there is no list to confirm, so the first key is left out.
    const keys = [
      ...(names.length ? [{ text: texts.ok, press: () => chosen(list.value) }] : []),
      { text: texts.disk, press: fromDisk },
      { text: texts.cancel, press: cancel },
    ]
    const close = panels.open(title, names.length ? list : null, keys, cancel)
  }

  const dialogs: Dialogs = {
    alert: text => window.alert(text),
    confirm: text => window.confirm(text),
    // A cancelled prompt gives the script the same empty text as an empty answer.
    prompt: text => window.prompt(text) ?? '',

    pickDate(title, year, month, day, maxYear, maxMonth, maxDay, func, obj) {
      const input = document.createElement('input')
      input.type = 'date'
      input.max = dateText(maxYear, maxMonth, maxDay)
      input.value = dateText(year, month, day)
      const press = () => {
        const [y, m, d] = input.value.split('-').map(Number)
        // An empty field splits into one empty piece, which becomes 0 and is refused here.
        // checkValidity refuses days after the maximum.
        if (!y || !m || !d || !input.checkValidity()) return false
        calls.later('a dialog', func, obj, { year: y, month: m, day: d })
        return true
      }
      // Cancelling tells the script nothing, unlike the file dialogs, which answer null.
      panels.open(
        title,
        input,
        [
          { text: texts.ok, press },
          { text: texts.cancel, press() {} },
        ],
        () => {},
      )
    },

    choosePhoto: (func, obj, maxW, maxH) => pick('', maxW, maxH, answerTo(func, obj)),
    // The patterns decide between picture and text. An opened picture has no size limit, and start
    // only preselects a kept text.
    openFile: (title, patterns, func, obj, start = '') =>
      wantsPicture(patterns)
        ? pick(title, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, answerTo(func, obj))
        : pickText(title, endingOf(patterns), start, answerTo(func, obj)),

    saveToFile: saveDialog(base, files, askName, (name, text) => download(new Blob([text]), name)),

    openWebDialog(address) {
      // A refused address opens nothing, and the script is not told.
      if (!mayShow(address, properties.Server)) return
      const frame = document.createElement('iframe')
      // Without allow-same-origin the page counts as a foreign origin and cannot reach the game's
      // storage. It cannot open windows either, so the key below does that from outside the frame.
      frame.sandbox.add('allow-scripts', 'allow-forms')
      frame.referrerPolicy = 'no-referrer'
      frame.src = address
      const open = { text: texts.open, press: () => window.open(address, '_blank', 'noopener') }
      panels.open('', frame, [{ text: texts.close, press() {} }, open], () => {}, true)
    },
  }
  // Until this settles, and for good without a camera, the dialogs have no takePhoto.
  void camera.then(there => {
    if (!there) return
    const phone = matchMedia('(pointer: coarse)').matches
    dialogs.takePhoto = (func, obj, maxW, maxH) => {
      if (phone) pick('', maxW, maxH, answerTo(func, obj), true)
      else shoot(maxW, maxH, answerTo(func, obj))
    }
  })
  return dialogs
}

/** Hands a file to the browser. */
export function download(content: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  // Revoking at once could cut off a download that has just begun; never revoking would keep the
  // content in memory as long as the page lives.
  setTimeout(URL.revokeObjectURL, 60_000, link.href)
}

/**
 * Date inputs accept only padded parts, so month 3 and day 7 become 03 and 07. Anything else would
 * leave the field empty.
 */
const dateText = (year: number, month: number, day: number) =>
  [String(year).padStart(4, '0'), String(month).padStart(2, '0'), String(day).padStart(2, '0')].join('-')
