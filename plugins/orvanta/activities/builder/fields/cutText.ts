import { lettersOf } from '../../document/letters.ts'

/**
 * What a field with a limit takes of a typed text. One that was too long before, as after a change of the game, only
 * can't grow: its end isn't lost to a keystroke.
 */
export function cutText(typed: string, limit?: number | null, before = ''): string {
  if (!limit || typed.length <= limit) return typed
  return lettersOf(typed)
    .slice(0, Math.max(limit, lettersOf(before).length))
    .join('')
}
