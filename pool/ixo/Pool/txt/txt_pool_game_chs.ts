/*
 * Exports the installer of the game's texts in simplified Chinese.
 */
import { chs } from '#pool/txt/language.ts'
import { installGame } from './game.ts'

export default installGame(chs)
