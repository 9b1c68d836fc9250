import type { ThemeType } from '#lesson/themes/theme.ts'
import type { Store } from '../../store/Store.ts'

export interface StoredTheme {
  id: string
  name: string
  /** The templates by name, as JSON text. */
  content: string
}

export interface ThemeRow extends StoredTheme {
  type: ThemeType
  owner_id: string | null
  deleted: number
}

/** Also one that was deleted. Asks no right. */
export function readTheme(db: Store, id: string | null | undefined): StoredTheme | undefined {
  const row = findThemeRow(db, id ?? '')
  return row && toWire(row)
}

export const findThemeRow = (db: Store, id: string) => db.one<ThemeRow>('SELECT * FROM theme WHERE id = ?', id)

export const toWire = ({ id, name, content }: StoredTheme): StoredTheme => ({ id, name, content })
