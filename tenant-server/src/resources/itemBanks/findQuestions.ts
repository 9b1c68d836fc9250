/*
 * Searches the questions of banks, and on request of assessments, for those that meet a set of
 * criteria. `findLists` first settles which banks and sections the caller may read; `toTests`
 * turns the criteria into predicates; `search` applies them in batches, and a second query puts
 * the hits in order before they are paged. The map from `findLists` is used throughout: its keys
 * limit the SQL, and its entries lend a question the properties that it lacks itself.
 */
import { z } from 'zod'
import type { Catalogued } from '#assessment/model/Question.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { fold } from '#foundation/locale/fold.ts'
import type { Answer } from '../../http/envelope.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import type { Store } from '../../store/Store.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { findQuestion } from '../assessments/questionRecords.ts'
import { listSections } from '../assessments/records.ts'
import { findRealEntry, mayUseQuestions } from '../assessments/rights.ts'
import { optionalId } from '../assessments/shapes.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { listInSource } from '../drive/listEntries.ts'

/**
 * An absent list becomes an empty one, which later counts as no filter at all.
 */
const ids = z.array(id).max(300).default([])

/**
 * The source type is put in lower case, so a client may send "SHARED_CATEGORY" as well as
 * "shared_category".
 */
export const CRITERIA = {
  ...pageQuery,
  searchString: line.default(''),
  searchSourceType: line.toLowerCase().default(SOURCE_TYPES.USER_DRIVE),
  itemBankIds: ids,
  includedAssessments: z.boolean().optional(),
  gradeLevelIds: ids,
  standardIds: ids,
  languageIds: ids,
  passageIds: ids,
  subjectId: optionalId,
  tags: z.array(line).max(50).default([]),
}

type Criteria = Read<typeof CRITERIA>

interface Row {
  id: string
  /** Its bank or its section. */
  listId: string
}

interface Described extends Row {
  passageId: string | null
  text: string
  content: string
}

/**
 * Rows that are read and tested between two pauses: 450 rows take five batches and four pauses.
 */
const READ_AT_ONCE = 100

/**
 * Both placeholders take the same JSON list of ids. The condition has a bare OR, so it needs
 * brackets wherever it is joined with AND.
 */
const IN_LISTS = `(section_id IS NULL AND bank_id IN (SELECT value FROM json_each(?)))
  OR section_id IN (SELECT value FROM json_each(?))`
const NAMED = 'id IN (SELECT value FROM json_each(?))'
const PLACE = 'id, coalesce(bank_id, section_id) AS listId'

/** A page of the questions that meet the criteria, the newest first, among those that the caller may read. */
export async function findQuestions(actor: Actor, criteria: Criteria): Promise<Answer> {
  const { db } = actor
  const holders = findLists(actor, criteria)
  // One JSON value carries the ids, so the SQL stays the same for any number of lists. An empty
  // list matches no rows.
  const listIds = JSON.stringify([...holders.keys()])
  const tests = toTests(criteria)
  const meetsAll = (row: Described) => {
    // `passageId` and `holder` come last so that they win over keys of the same name in the stored
    // content.
    const question = { ...row, ...JSON.parse(row.content), passageId: row.passageId, holder: holders.get(row.listId) }
    return tests.every((test) => test(question))
  }
  // A later insert normally has the higher rowid, which gives the newest first.
  const select = (where: string, ...values: string[]) =>
    db.all<Row>(`SELECT ${PLACE} FROM question WHERE ${where} ORDER BY rowid DESC`, ...values)
  let hits = select(IN_LISTS, listIds, listIds)
  // A list that isn't narrowed is paged without reading what its questions say.
  if (tests.length > 0) {
    // `search` promises no order within a batch, so the second query also sorts the hits again.
    const found = JSON.stringify(await search(db, hits, meetsAll))
    // Some may have been moved away or deleted during the search.
    hits = select(`${NAMED} AND (${IN_LISTS})`, found, listIds, listIds)
  }
  return slicePage(hits, criteria, {
    // For a question of an assessment, `activityBankName` holds the assessment's name, because its
    // section maps to that entry.
    toWire: ({ id, listId }) => ({ ...findQuestion(db, id), activityBankName: holders.get(listId)?.name }),
  })
}

/** The ids of those that pass. A whole school has thousands of questions, and running classes get turns in between. */
async function search(db: Store, rows: readonly Row[], passes: (row: Described) => boolean): Promise<string[]> {
  const sql = `SELECT ${PLACE}, passage_id AS passageId, plain_text AS text, content FROM question WHERE ${NAMED}`
  const found: string[] = []
  for (let start = 0; start < rows.length; start += READ_AT_ONCE) {
    // The first batch starts at once, so a search through up to 100 rows doesn't pause.
    if (start > 0) await letOthersPass()
    const ids = rows.slice(start, start + READ_AT_ONCE).map(({ id }) => id)
    for (const row of db.all<Described>(sql, JSON.stringify(ids))) if (passes(row)) found.push(row.id)
  }
  return found
}

/** The banks and sections to look in, each with its entry. A bank that is named is searched wherever it lies. */
function findLists(actor: Actor, { itemBankIds, searchSourceType, includedAssessments }: Criteria): Map<string, Entry> {
  const { db } = actor
  const isReadable = (entry: Entry) => mayUseQuestions(actor, entry, 'answers')
  // Ids without an entry, and those of other kinds of entry, drop out silently. If none remain,
  // the result is empty and doesn't fall back to the source.
  const named = itemBankIds
    .flatMap((bankId) => findRealEntry(db, bankId) ?? [])
    .filter(({ objectType }) => objectType === 'ACTIVITYBANK')
  const banks = itemBankIds.length > 0 ? named : listInSource(actor, searchSourceType, 'ACTIVITYBANK')
  // Assessments come from the source even when banks are named.
  const assessments = includedAssessments ? listInSource(actor, searchSourceType, 'ASSESSMENT') : []
  // An assessment adds one key per section, all with the same entry. A bank that was named twice
  // is kept once.
  return new Map([
    ...banks.filter(isReadable).map((entry) => [entry.objectId, entry] as const),
    ...assessments
      .filter(isReadable)
      .flatMap((entry) => listSections(db, entry.objectId).map((section) => [section.id, entry] as const)),
  ])
}

type Candidate = Catalogued & Pick<Described, 'text' | 'passageId'> & { holder: Entry }

/** All must hold: every word, and of each filter any one value. What a question doesn't say goes by its bank. */
function toTests(criteria: Criteria): ((question: Candidate) => boolean)[] {
  // A blank search leaves no words and so adds no test. "äpfel take" becomes two words, which may
  // occur in either order.
  const words = fold(criteria.searchString).split(/\s+/).filter(Boolean)
  const foldTags = (tags: string[]) => tags.map((tag) => fold(tag.trim())).filter(Boolean)
  // Each pair holds the wanted values and a function for those that a question has. A question's
  // own grade levels replace its bank's: one with g5 in a bank of g6 isn't found under g6.
  const filters: [wanted: string[], held: (question: Candidate) => (string | null | undefined)[] | undefined][] = [
    [
      criteria.gradeLevelIds,
      ({ gradeLevels, holder }) =>
        gradeLevels?.length ? gradeLevels.map(({ id }) => id) : holder.properties.gradeLevels,
    ],
    [criteria.standardIds, ({ learningStandardItems }) => learningStandardItems?.map(({ id }) => id)],
    [criteria.languageIds, ({ language, holder }) => [language?.id || holder.properties.language]],
    [criteria.passageIds, ({ passageId }) => [passageId]],
    [
      criteria.subjectId ? [criteria.subjectId] : [],
      ({ subject, holder }) => [subject?.id || holder.properties.subject],
    ],
    [foldTags(criteria.tags), ({ tags = '' }) => foldTags(tags.split(','))],
  ]
  const hasWords = ({ text, tags = '' }: Candidate) => {
    const searched = fold(`${text}\n${tags}`)
    return words.every((word) => searched.includes(word))
  }
  // Filters without a wanted value are left out; with no words either, the list is empty and
  // `findQuestions` skips the search. Tags are compared whole, so "mon" doesn't find "money".
  return [
    ...(words.length > 0 ? [hasWords] : []),
    ...filters
      .filter(([wanted]) => wanted.length > 0)
      .map(
        ([wanted, held]) =>
          (question: Candidate) =>
            wanted.some((value) => held(question)?.includes(value)),
      ),
  ]
}
