/*
 * Binds the demo installer to traditional Chinese and exports it.
 */
import { tw } from '#pool/txt/language.ts'
import { installDemo } from './demo.ts'

export default installDemo(tw)
