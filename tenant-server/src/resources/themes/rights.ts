import { THEME_TYPES } from '#lesson/themes/theme.ts'
import type { User } from '../../auth/users.ts'
import type { Actor } from '../drive/core/Entry.ts'
import type { ThemeRow } from './readTheme.ts'

/** The school's themes, one's own, and the theme of a lesson that one may read. */
export function mayReadTheme(reader: Actor, theme: ThemeRow): boolean {
  return theme.type === THEME_TYPES.SYSTEM || ownsTheme(reader.user, theme)
}

export function ownsTheme(user: User, theme: ThemeRow): boolean {
  return theme.type === THEME_TYPES.CUSTOM && theme.owner_id === user.id
}
