import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { lettersOf } from '../../document/letters.ts'

/**
 * What a field with a limit takes of a typed text. One that was too long before, as after a change of the game, only
 * can't grow: its end isn't lost to a keystroke.
 */
export function cutText(typed: string, limit?: number | null, before = ''): string {
  if (!limit || typed.length <= limit) return typed
  const kept = lettersOf(typed)
    .slice(0, Math.max(limit, lettersOf(before).length))
    .join('')
  // A typed letter more is seen to come to nothing; of a pasted text the rest would go unnoticed.
  if (typed.length > kept.length + 1)
    showNotice({
      type: 'warning',
      text: stringFormat(lang.activity.builder.designer.cellCut, limit),
      timeout: 8000,
    })
  return kept
}
