/*
 * Creates, loads and stores rubrics for the builder. Whether a rubric is new, found or just saved,
 * it passes through toWorkingForm, which fills in defaults and ends in groomRubric, so callers can
 * count on one shape. Creating one sends no request; it is stored only when postRubric is called.
 */
import type { Coded } from '#drive/services/DriveResource.ts'
import { lang } from '#foundation/locale/lang.ts'
import { post } from '#foundation/rest/post.ts'
import { toHtml } from '#question-types/rules/plainText.ts'
import type { RatedWork } from '#tenant-server/contract/assignments.ts'
import { emptyRow } from './model/editGrid.ts'
import { groomRubric, toStoredRubric } from './model/groomRubric.ts'
import type { GroomedRubric, Rubric } from './model/Rubric.ts'

export const RubricService = {
  fetchRubric: async (id: string) => toWorkingForm(await post<Rubric>('/rubric/find', { id })),
  createRubric,
  postRubric,
  groomRubric,
  findRatedWork: (id: string) => post<RatedWork[]>('/rubric/findRatedWork', { id }),
}

/** Three rows, and four levels of 4, 3, 2 and 1 points. */
async function createRubric(parentId?: string): Promise<GroomedRubric> {
  const now = Date.now()
  const names = Object.values(lang.assignment.rubrics.levels)
  // Temporary ids count down from now: with four levels, the header takes now to now - 3.
  const header = names.map((name, index) => ({
    tmpId: now - index,
    rating: `<p>${toHtml(name)}</p>`,
    points: names.length - index,
  }))
  // The rows are handed now - 4, now - 8 and now - 12, so none starts from a number that the
  // header has used.
  const table = [1, 2, 3].map((row) => emptyRow(header, now - row * names.length))
  // The order matters: the empty rubric gives the defaults, and the header and table made here
  // replace its own.
  return { ...toWorkingForm({}), parentId, header, table }
}

/** Answers with the rubric as it is stored, in which every row and cell has its id. */
async function postRubric(rubric: GroomedRubric): Promise<GroomedRubric> {
  return toWorkingForm(await post<Rubric>('/rubric/save', toStoredRubric(rubric)))
}

/** References keep only their ids, so that a choice which is taken back is no change. */
function toWorkingForm(stored: Rubric): GroomedRubric {
  const { id, name = '', advanced = false, criteriaList = [], usedInGradedAssignment = false, editAccess } = stored
  const { lastUpdatedOn } = stored
  const { tags = '', description = '', learningStandardItems = [] } = stored
  return groomRubric({
    ...{ id, lastUpdatedOn, name, advanced, criteriaList, usedInGradedAssignment, editAccess },
    ...{ tags, description, learningStandardItems },
    subject: idOf(stored.subject),
    language: idOf(stored.language),
    gradeLevels: stored.gradeLevels?.map(idOf) ?? [],
    regions: stored.regions?.map(idOf) ?? [],
  })
}

/**
 * Both 'en' and an object with the id 'en' give 'en'; null and undefined give the empty text.
 */
const idOf = (value?: Coded | string | null) => (typeof value === 'string' ? value : (value?.id ?? ''))
