import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { QuestionSession } from '../../session/sessionRecords.ts'
import { kindOf, type PollKind } from '../service/pollKinds.ts'

const STEMS = {
  creative: 'creative',
  'word-seed': 'wordSeed',
  'true-false': 'trueFalse',
  'yes-no-other': 'yesNoOther',
  multiple: 'multiple',
  scale: 'likert',
  text: 'text',
  number: 'number',
} as const satisfies Record<PollKind, string>

/** What a poll is called by its kind. What is no poll has the empty text for everything. */
export const PollTypeNaming = {
  getPollTypeName: (poll: QuestionSession): string => readText(poll, 'Name'),
  getPollTypeTitle: (poll: QuestionSession): string => readText(poll, 'Title'),

  getPollTypeIcon(poll: QuestionSession): boolean | '' {
    const kind = kindOf(poll)
    return kind ? kind !== 'creative' && kind !== 'word-seed' : ''
  },
}

/** Of a poll that begins now. A lesson may have several of one kind. */
export const namePollCard = (pollTypeName: string): string => `${pollTypeName} ${dayjs(schoolNow()).format('LT')}`

function readText(poll: QuestionSession, ending: 'Name' | 'Title'): string {
  const kind = kindOf(poll)
  return kind ? lang.presenter.pollresults[`${STEMS[kind]}Poll${ending}`] : ''
}
