/*
 * Gives a page the app's texts in traditional Chinese.
 */
import { installApp } from './app.ts'
import { tw } from './language.ts'

export default installApp(tw)
