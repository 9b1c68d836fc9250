/*
 * Builds the full view of one standard from a single joined row and the reference lists in memory.
 * The row supplies the texts and the ids of subject, language and levels; the lists turn those ids
 * into entries. An unknown standard gives undefined.
 */
import { REFERENCE_TYPES } from '#foundation/constants/REFERENCE_TYPES.ts'
import type { StandardItem, StandardItemDetail } from '#foundation/records/Standard.ts'
import type { Store } from '../../store/Store.ts'
import { EDUCATION_LEVELS, REFERENCE_CODES } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'

/**
 * The names must match the aliases in the query. Two columns arrive in stored form: active as a
 * number and levelIds as JSON text.
 */
interface Row extends StandardItem {
  altCode: string
  sectionName: string
  active: number
  subjectId: string
  languageId: string
  levelIds: string
  subsetId: string
  title: string
  description: string
  creator: string
  setId: string
  setName: string
}

/** One standard in full, also of a subset that the school no longer offers. */
export function describeStandardItem(db: Store, id: string): StandardItemDetail | undefined {
  const row = db.one<Row>(
    `SELECT item.id, code, wording AS standardText, alt_code AS altCode, section_name AS sectionName, active,
       subject_id AS subjectId, language_id AS languageId, education_level_ids AS levelIds,
       subset_id AS subsetId, title, description, creator, set_id AS setId, standard_set.name AS setName
     FROM standard_item AS item
       JOIN standard_subset AS subset ON subset.id = subset_id
       JOIN standard_set ON standard_set.id = set_id
     WHERE item.id = ?`,
    id,
  )
  if (!row) return undefined
  // Columns that are renamed, nested or converted are taken out here, so that item keeps just
  // those that go into the answer unchanged, such as code and altCode.
  const { active, subjectId, languageId, levelIds, subsetId, title, description, creator, setId, setName, ...item } =
    row
  const levels: string[] = JSON.parse(levelIds)
  // A subject or language id that its list doesn't know leaves that field undefined, and an
  // unknown level is left out.
  return {
    ...item,
    active: Boolean(active),
    subject: SUBJECT_LIST.find(({ id }) => id === subjectId),
    language: REFERENCE_CODES.get(REFERENCE_TYPES.LANGUAGES)?.find(({ id }) => id === languageId),
    learningStandard: { id: subsetId, title, description, creator },
    jurisdiction: { id: setId, name: setName },
    educationLevels: EDUCATION_LEVELS.filter(({ id }) => levels.includes(id)),
  }
}
