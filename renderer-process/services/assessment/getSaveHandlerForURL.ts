/*
 * Finds, by request path, the function that answers the builder from the assessment in memory. The
 * assessment service hands it a copy of the request and the live assessment, so saved questions
 * and passages change that object directly, and the service then writes the working copy. Cloning
 * or deleting a section or question merely answers and leaves the assessment as it was.
 */
import type { Assessment } from '#assessment/model/Assessment.ts'
import type { SectionOrdering } from '#assessment/model/AssessmentSection.ts'
import type { Passage, Question } from '#assessment/model/Question.ts'
import { changeIds } from '#assessment/questions/changeIds.ts'
import { copyQuestion } from '#assessment/questions/copyQuestion.ts'
import { plainCopy } from '#common/entities/AssessmentDocument.ts'

/** Answers as a school would. The builder keeps the assessment, and makes most changes itself. */
type SaveHandler = (request: never, assessment: Assessment, path: string) => unknown

type Id = { id: string }
/** `draftId` is the temporary id of what is saved for the first time. */
type Draft = { id?: string | null; draftId?: string }

const newId = () => crypto.randomUUID()
const echo = (data: unknown) => ({ data })
/**
 * The array is new but its questions are the stored objects, which lets a save change them in
 * place.
 */
const questionsOf = ({ assessmentSections }: Assessment) => assessmentSections.flatMap(({ activities }) => activities)

const HANDLER_MAP: Record<string, SaveHandler> = {
  'assessment/saveProperty': echo,
  'assessment/saveProperties': echo,
  'assessmentSection/saveProperties': ({ draftId: _, ...section }: Draft) =>
    echo({ ...section, id: section.id || newId() }),
  'assessmentSection/saveProperty': echo,
  'assessmentSection/clone': ({ id }: Id, { assessmentSections }) => {
    const original = assessmentSections.find((section) => section.id === id)
    if (!original) return undefined
    const copy = { ...plainCopy(original), id: newId() }
    // The questions must point to the new section, whose id is therefore made first.
    const activities = copy.activities.map((one) => ({ ...copyQuestion(one, newId), assessmentSectionId: copy.id }))
    return echo({ ...copy, activities })
  },
  'assessmentSection/updateSectionOrdering': (order: SectionOrdering[], { assessmentSections }) => {
    // Sections that the request doesn't name keep their place, and a `sortSeq` of 0 counts as
    // given.
    for (const section of assessmentSections)
      section.sortSeq = order.find(({ id }) => id === section.id)?.sortSeq ?? section.sortSeq
    return {}
  },
  'assessmentSection/delete': () => ({}),
  'activity/updateActivityOrdering': (order: unknown) => order,
  'passage/delete': (request: { passageId: string }, assessment) => {
    assessment.passages = assessment.passages?.filter(({ id }) => id !== request.passageId)
    return request
  },
  'passage/save': (request: Passage, assessment) => {
    const { passages = [] } = assessment
    const before = passages.find(({ id }) => id === request.id)
    // The new id comes after the spread, so it replaces an id that matches no passage.
    const passage = before ? { ...before, ...request } : { ...request, id: newId() }
    assessment.passages = before ? passages.map((one) => (one === before ? passage : one)) : [...passages, passage]
    return echo(passage)
  },
  'activity/save': ({ draftId, ...request }: Question & Draft, assessment) => {
    // A first save has no id yet, so the question is found by its temporary one, such as `_tmp2`.
    const stored = questionsOf(assessment).find(({ id }) => id === (request.id || draftId))
    const saved = changeIds(request, (id) => id || newId())
    // Assigning keeps the object that the builder holds, along with fields the request lacks. An
    // unknown question gives `data` undefined.
    return echo(stored && plainCopy(Object.assign(stored, saved)))
  },
  'activity/clone': ({ id }: Id, assessment) => {
    const original = questionsOf(assessment).find((question) => question.id === id)
    return echo(original && copyQuestion(plainCopy(original), newId))
  },
  'activity/delete': () => ({ infoMsgKeys: ['success.activity.delete'], infoMsgs: [] }),
}

/** The one handler that changes nothing. */
export const fetchPassage: SaveHandler = (_, { passages }, path) =>
  echo(passages?.find(({ id }) => id === path.split('/').at(-1)))

/** What stands in for the school's route of that path while a file is edited. */
export function getSaveHandlerForURL(path: string): SaveHandler {
  if (Object.hasOwn(HANDLER_MAP, path)) return HANDLER_MAP[path]!
  // This comes after the map, or `passage/save` would look for a passage called `save`. The
  // service compares handlers with `fetchPassage` to skip writing, so return that very function.
  if (path.startsWith('passage/')) return fetchPassage
  throw new Error(`no handler for ${path}`)
}
