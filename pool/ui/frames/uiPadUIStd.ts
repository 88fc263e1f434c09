import { uiPadUI } from './uiPadUI.ts'

/** The base of most screens. */
export abstract class uiPadUIStd<V extends object = object> extends uiPadUI<V> {}
