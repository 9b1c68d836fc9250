/*
 * The database narrows the standards by the filter, and the words are then matched in memory,
 * because fold is applied to both sides there.
 */
import { fold } from '#foundation/locale/fold.ts'
import type { StandardItem, StandardsSearchFilter } from '#foundation/records/Standard.ts'
import type { Store } from '../../store/Store.ts'

/**
 * A filter that is left out lets every row pass. With grades given, one shared level is enough.
 * The question marks are filled by position.
 */
const OFFERED = `
  SELECT item.id, code, wording AS standardText, section_name AS sectionName
  FROM standard_item AS item JOIN standard_subset AS subset ON subset.id = item.subset_id
  WHERE selected AND ? IN ('', set_id) AND ? IN ('', subset_id) AND ? IN ('', subject_id)
    AND (? = 0 OR EXISTS (
      SELECT 1 FROM json_each(education_level_ids) WHERE value IN (SELECT value FROM json_each(?))
    ))`

/** The school's standards that pass the filter and have every word in their code or wording. */
export function searchStandards(db: Store, text: string, filter: Partial<StandardsSearchFilter>): StandardItem[] {
  const { jurisdictionId = '', learningStandardId = '', subjectId = '', educationLevelIds: grades = [] } = filter
  // A blank search keeps all offered standards, since what the split leaves is part of any text.
  const words = fold(text).split(/\s+/)
  return db
    .all<StandardItem>(OFFERED, jurisdictionId, learningStandardId, subjectId, grades.length, JSON.stringify(grades))
    .filter(({ code, standardText }) => {
      const searched = fold(`${code} ${standardText}`)
      // Parts of words count: 'frac' finds 'fractions'.
      return words.every((word) => searched.includes(word))
    })
}
