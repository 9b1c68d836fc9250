import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { QuestionSession } from '../../session/sessionRecords.ts'

const STEMS = {
  MULTIPLE_CHOICE: 'multiple',
  TRUE_FALSE: 'trueFalse',
  LIKERT_SCALE: 'likert',
  LONG_TEXT: 'text',
  SHORT_TEXT: 'text',
  NUMBER: 'number',
  CREATIVE_RESPONSE: 'creative',
  WORD_SEED: 'wordSeed',
} as const

/** What a poll is called by its type. A type that is no poll's has the empty text for everything. */
export const PollTypeNaming = {
  getPollTypeName: (poll: QuestionSession): string => readText(poll, 'Name'),
  getPollTypeTitle: (poll: QuestionSession): string => readText(poll, 'Title'),

  getPollTypeIcon(poll: QuestionSession): boolean | '' {
    const stem = findStem(poll)
    return stem ? stem !== 'creative' && stem !== 'wordSeed' : ''
  },
}

function readText(poll: QuestionSession, ending: 'Name' | 'Title'): string {
  const stem = findStem(poll)
  return stem ? lang.presenter.pollresults[`${stem}Poll${ending}`] : ''
}

function findStem({ activityType, activityOptions }: QuestionSession) {
  const key = (Object.keys(STEMS) as (keyof typeof STEMS)[]).find((one) => QUESTION_TYPES[one].id === activityType?.id)
  return key === 'TRUE_FALSE' && activityOptions?.length === 3 ? 'yesNoOther' : key && STEMS[key]
}
