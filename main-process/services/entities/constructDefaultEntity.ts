/*
 * Builds the documents with which new work begins, one function for each kind. Ids and texts are
 * made anew at each call, so two new documents share no id. Within a document, the parts refer to
 * each other by these ids.
 */
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { DEFAULT_ASSESSMENT_TYPE_ID, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'

const newId = () => crypto.randomUUID()

/** The document with which a new lesson, activity or assessment starts. */
export function constructDefaultEntity(kind: EntityKind): { id: string; [member: string]: unknown } {
  return documents[kind]()
}

const documents: Record<EntityKind, () => { id: string }> = {
  activity: () => ({ id: newId(), objectType: 'LEARNINGACTIVITY' }),
  lesson: newLesson,
  assessment: newAssessment,
}

function newLesson() {
  const title = i18n.components.panels.Apps.newLessonTitle
  // Both ids are needed before the document is built: `coverCard` names the second card, and that
  // card names the first as its segment.
  const [segment, cover] = [newId(), newId()]
  return {
    id: newId(),
    name: title,
    title,
    version: '3.5',
    type: 'BLUEPRINT',
    coverCard: { id: cover },
    cards: [
      { id: segment, isTeacherCard: false },
      { id: cover, segment: { id: segment } },
    ],
  }
}

/**
 * The assessment and its section start with the same settings. They are spread first, so members
 * written after them would win.
 */
const settings = {
  allowSkipQuestion: false,
  allowNavigateQuestionSet: false,
  allowResubmitResponse: false,
  showSummaryOnAssessmentCompletion: false,
  showAnswerOnIncorrectResponse: false,
  showFeedback: false,
  randomizeQuestion: false,
  scored: true,
  sortSeq: 0,
}

function newAssessment() {
  const texts = i18n.components.panels.Apps
  const section = newId()
  let count = 0
  // Several ids are made within one millisecond, and the count keeps them apart: at the time 1000,
  // the question gets `_tmp1000` and its options `_tmp1001` to `_tmp1003`.
  const temporaryId = () => `_tmp${Date.now() + count++}`
  const options = [
    texts.newAssessmentQuestionOption1,
    texts.newAssessmentQuestionOption2,
    texts.newAssessmentQuestionOption3,
  ]
  // The question names its section, so `section` must be the same id here and in
  // `assessmentSections`. The options are numbered from 0 in the order of the texts.
  const question = {
    id: temporaryId(),
    assessmentSectionId: section,
    // The builder says what to write. A text here would be taken for such a hint, and delivered.
    instructions: '',
    sortSeq: 0,
    activityType: QUESTION_TYPES.MULTIPLE_CHOICE,
    activityOptions: options.map((optionText, displaySeqNumber) => ({
      id: temporaryId(),
      optionText,
      displaySeqNumber,
    })),
  }
  return {
    ...settings,
    id: newId(),
    version: '3.5',
    name: texts.newAssessmentTitle,
    title: texts.newAssessmentTitle,
    mode: 'STANDALONE',
    allowedTime: 0,
    assessmentType: { id: DEFAULT_ASSESSMENT_TYPE_ID },
    passages: [],
    assessmentSections: [
      {
        ...settings,
        id: section,
        title: texts.newAssessmentSectionTitle,
        showIncorrectFeedback: false,
        leveled: false,
        activities: [question],
      },
    ],
  }
}
