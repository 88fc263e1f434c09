import type { Say } from '#pool/txt/language.ts'
import type { Ixo } from '../game/ixo.ts'
import { surfaceLesson } from './lessons.ts'

declare module '../game/ixo.ts' {
  interface Ixo {
    /** Tips of the AR lesson, in the modes that teach it. */
    demoTxt: ReturnType<typeof surfaceLesson>
  }
}

export const installDemo = (t: Say) => (ixo: Ixo) => {
  ixo.demoTxt = surfaceLesson(t)
}
