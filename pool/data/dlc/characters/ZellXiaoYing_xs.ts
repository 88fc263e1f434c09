/*
 * Makes what storyOf returns for 'XiaoYing' the default export.
 */
import { storyOf } from './story.ts'

export default storyOf('XiaoYing')
