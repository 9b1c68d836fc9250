import { ROLE_BASICS } from '../auth/roles.ts'
import type { FileStore } from '../resources/files/FileStore.ts'
import { addDefaultBands } from '../resources/performanceBands/records.ts'
import { addStarterStandards } from '../resources/standards/addStarterStandards.ts'
import { addSchoolThemes } from '../resources/themes/schoolThemes.ts'
import type { Store } from '../store/Store.ts'

/** What seeds are made with. */
export interface School {
  db: Store
  files: FileStore
  now: number
}

type Basics = Readonly<Record<string, (school: School) => void>>

/** What every school needs, with or without the demo, in this order. A name that has landed never changes. */
const BASICS: Basics = {
  themes: addSchoolThemes,
  standards: addStarterStandards,
  bands: addDefaultBands,
  ...ROLE_BASICS,
}

/** Gives a school each of the basics once: a new school all, an older one those that came since. */
export function seedSchoolBasics(school: School, basics: Basics = BASICS): void {
  const { db } = school
  db.together(() => {
    for (const [name, add] of Object.entries(basics)) {
      if (db.run('INSERT OR IGNORE INTO given_basic (name) VALUES (?)', name)) add(school)
    }
  })
}
