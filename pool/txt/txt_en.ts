/*
 * Gives a page the app's texts in English.
 */
import { installApp } from './app.ts'
import { en } from './language.ts'

export default installApp(en)
