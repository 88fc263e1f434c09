/*
 * Gives a page the app's texts in simplified Chinese.
 */
import { installApp } from './app.ts'
import { chs } from './language.ts'

export default installApp(chs)
