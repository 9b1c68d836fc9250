import { lang } from '#foundation/locale/lang.ts'
import type { ChoiceMessages } from '../../elements/choices/Choice.ts'

/** What the open list of a plain picker says when it has nothing to offer. */
export function plainMessages(): ChoiceMessages {
  const { list, filter } = lang.core.empty.reactWidget
  return { emptyList: list, emptyFilter: filter }
}
