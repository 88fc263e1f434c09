/*
 * Binds the entry installer to simplified Chinese and exports it.
 */
import { chs } from '#pool/txt/language.ts'
import { installEntry } from './entry.ts'

export default installEntry(chs)
