import { THEME_TYPES } from '#lesson/themes/theme.ts'
import type { User } from '../../auth/users.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { mayReadLesson } from '../lessons/rights.ts'
import type { ThemeRow } from './readTheme.ts'

/** The school's themes, one's own, and the theme of a lesson that one may read. */
export function mayReadTheme(reader: Actor, theme: ThemeRow): boolean {
  if (theme.type === THEME_TYPES.SYSTEM || ownsTheme(reader.user, theme)) return true
  const lessons = reader.db.values<string>('SELECT id FROM lesson WHERE theme_id = ?', theme.id)
  return lessons.some((id) => mayReadLesson(reader, id))
}

export function ownsTheme(user: User, theme: ThemeRow): boolean {
  return theme.type === THEME_TYPES.CUSTOM && theme.owner_id === user.id
}
