/*
 * Writes the starter set into a school's database: first the set, then each subset, then its
 * items, so that a row's parent is there before it. The ids come from fixedId and not from chance,
 * which lets other code name a starter standard by its code alone.
 */
import type { School } from '../../seed/schoolBasics.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { STARTER_STANDARDS } from './STARTER_STANDARDS.ts'

/**
 * Part of the ids of the set, its subsets and its items, so another name here would change them
 * all.
 */
const SET = 'Starter standards'

/** The id of a starter standard, the same in every school. */
export const starterStandardId = (code: string): string => fixedId('standard item', SET, code)

/** A set of our own, so that a school can tag from its first day. */
export function addStarterStandards({ db }: School): void {
  const setId = fixedId('jurisdiction', SET)
  db.run('INSERT INTO standard_set (id, name) VALUES (?, ?)', setId, SET)
  for (const { title, description, subjectId, items } of STARTER_STANDARDS) {
    const subsetId = fixedId('standard', SET, title)
    db.run(
      'INSERT INTO standard_subset (id, set_id, title, description, creator) VALUES (?, ?, ?, ?, ?)',
      ...[subsetId, setId, title, description, 'Orvanta'],
    )
    for (const [code, grades, section, wording] of items) {
      // Grades 'K 1' become the ids of the levels named 'K' and '1', in the order of
      // EDUCATION_LEVELS.
      const levelIds = EDUCATION_LEVELS.filter(({ name }) => grades.split(' ').includes(name)).map(({ id }) => id)
      db.run(
        `INSERT INTO standard_item
           (id, subset_id, code, alt_code, wording, section_name, subject_id, language_id, education_level_ids)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[starterStandardId(code), subsetId, code, `OV-${code.replaceAll('.', '-')}`, wording, section],
        ...[subjectId, fixedId('language', 'en'), JSON.stringify(levelIds)],
      )
    }
  }
}
