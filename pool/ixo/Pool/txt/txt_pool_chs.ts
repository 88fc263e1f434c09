import { chs } from '../../../txt/language.ts'
import { installEntry } from './entry.ts'

export default installEntry(chs)
