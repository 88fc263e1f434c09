/*
 * Binds the entry installer to English and exports it.
 */
import { en } from '#pool/txt/language.ts'
import { installEntry } from './entry.ts'

export default installEntry(en)
