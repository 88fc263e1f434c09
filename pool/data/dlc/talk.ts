import type { Page } from '#host/types.ts'
import type { StageRecord, TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'

/** Lets the stage's character say one of these lines, or one of those that he has under this key. */
export function sayOne(
  { talks, ui }: Pick<StageRecord, 'talks' | 'ui'>,
  choice: TalkKey | readonly string[],
  page: Page,
) {
  const lines = typeof choice === 'string' ? talks?.[choice] : choice
  if (lines?.length) ui?.showTalk(lines[Math.floor(lines.length * page.tqz.random())])
}
