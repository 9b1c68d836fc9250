/*
 * Keeps sets of bands in the table band_set, one row for each, with grade levels and bands as JSON
 * text. storeBandSet writes that form and listBandSets turns it back into the objects that the
 * contract describes. The bounds aren't checked here, so callers have to do that first.
 */
import type { BandSet, PerformanceBand } from '../../../contract/setup.ts'
import type { School } from '../../seed/schoolBasics.ts'
import type { Store } from '../../store/Store.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'

interface StoredSet {
  id: string
  title: string
  gradeLevelIds: readonly string[]
  bands: readonly Omit<PerformanceBand, 'id'>[]
}

/**
 * Grade levels come in the order of EDUCATION_LEVELS, not in the stored one, and a stored id that
 * isn't in that list is left out.
 */
export function listBandSets(db: Store): BandSet[] {
  return db
    .all<{ id: string; title: string; levels: string; bands: string; lastUpdatedOn: number }>(
      'SELECT id, title, grade_level_ids AS levels, bands, updated_at AS lastUpdatedOn FROM band_set',
    )
    .map(({ levels, bands, ...set }) => ({
      ...set,
      objectType: 'PERFORMANCE_BAND',
      apiType: 'performanceBand',
      gradeLevels: EDUCATION_LEVELS.filter(({ id }) => JSON.parse(levels).includes(id)),
      performanceBands: JSON.parse(bands),
    }))
}

export function storeBandSet(db: Store, { id, title, gradeLevelIds, bands }: StoredSet, now: number): void {
  // A band's id is made from its set's id and its place, so it belongs to the place: if two bands
  // swap, their ids stay where they were.
  const named = bands.map((band, place) => ({ id: fixedId('band', id, String(place)), ...band }))
  db.run(
    `INSERT INTO band_set (id, title, grade_level_ids, bands, updated_at) VALUES (?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET title = excluded.title, grade_level_ids = excluded.grade_level_ids,
       bands = excluded.bands, updated_at = excluded.updated_at`,
    ...[id, title, JSON.stringify(gradeLevelIds), JSON.stringify(named), now],
  )
}

export function addDefaultBands({ db, now }: School): void {
  const bands = [
    { label: 'Secure', gradeMin: 80, gradeMax: 100 },
    { label: 'Developing', gradeMin: 60, gradeMax: 80 },
    { label: 'Needs support', gradeMin: 0, gradeMax: 60 },
  ]
  // No grade levels are stored for this set. Its bands share the bounds 80 and 60.
  storeBandSet(db, { id: fixedId('band set', 'default'), title: 'Default bands', gradeLevelIds: [], bands }, now)
}
