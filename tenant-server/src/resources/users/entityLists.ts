import { fold } from '#foundation/locale/fold.ts'
import { SETUP_REFUSALS } from '../../../contract/setup.ts'
import { line } from '../../http/fields.ts'
import { pageQuery } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'

/** What every list of the administration is asked with. */
export const searchQuery = { ...pageQuery, searchString: line.default('') }

/** Scripts in which a last and a first name are written without a blank between them. */
const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

/** The rows in whose text every word of a search occurs. */
export function matching<Row>(rows: readonly Row[], search: string, textOf: (row: Row) => string): Row[] {
  const words = fold(search).split(/\s+/)
  return rows.filter((row) => {
    const text = fold(textOf(row))
    return words.every((word) => (UNSPACED.test(word) ? text.replace(/\s/g, '') : text).includes(word))
  })
}

/** Somebody else may have deleted what a page still shows. */
export function found<Record>(record: Record | undefined): Record {
  if (!record) throw refusal(409, SETUP_REFUSALS.gone)
  return record
}
