/*
 * Exports the installer of the game's texts in traditional Chinese.
 */
import { tw } from '../../../txt/language.ts'
import { installGame } from './game.ts'

export default installGame(tw)
