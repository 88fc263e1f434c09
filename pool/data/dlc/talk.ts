import type { Page } from '#host/types.ts'
import type { StageRecord, TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'

/** The stage's character says one of these lines, or of those under this key, if there is any. */
export function sayOne(
  { talks, ui }: Pick<StageRecord, 'talks' | 'ui'>,
  choice: TalkKey | readonly string[],
  page: Page,
) {
  const lines = typeof choice === 'string' ? talks?.[choice] : choice
  if (lines?.length) ui?.showTalk(lines[Math.floor(lines.length * page.tqz.random())])
}
