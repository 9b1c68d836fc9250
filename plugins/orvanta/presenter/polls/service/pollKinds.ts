import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'

const TYPE = {
  CREATIVE: 'creative',
  WORD_SEED: 'word-seed',
  TEXT: 'text',
  NUMBER: 'number',
  MULTIPLE_CHOICE: 'multiple',
  SCALE: 'scale',
  TRUE_FALSE: 'true-false',
  YES_NO_OTHER: 'yes-no-other',
} as const

const ORDINAL_TYPE = { AGREEMENT: 'agreement', CONFIDENCE: 'confidence', GENERIC: 'generic' } as const

/** @public */
export const QUICK_POLL_KIND = { TYPE, ORDINAL_TYPE }

const { SCALE: LIKERT, YES_NO_OTHER: YES_NO, ...NAMED_ALIKE } = TYPE

/** The same kinds, as the open-class menu calls them. @public */
export const QUICK_POLL_TYPES = { ...NAMED_ALIKE, LIKERT, YES_NO }

export type PollKind = (typeof TYPE)[keyof typeof TYPE]
export type ScaleKind = (typeof ORDINAL_TYPE)[keyof typeof ORDINAL_TYPE]

export const SCALE_KINDS: readonly ScaleKind[] = Object.values(ORDINAL_TYPE)

export const OPTION_COUNT = { least: 2, most: 5 } as const

interface Kind {
  key: keyof typeof TYPE
  typeId: string
  /** With what a student answers. */
  answer: 'option' | 'text' | 'number' | 'card'
  options: { least: number; most: number }
  icon: string
  /** Of the bars of its options. */
  colors?: readonly string[]
  /** Each answer of a student counts, not only the last. */
  isSeveral?: boolean
}

const { CREATIVE_RESPONSE, WORD_SEED, SHORT_TEXT, LONG_TEXT, NUMBER, MULTIPLE_CHOICE, LIKERT_SCALE, TRUE_FALSE } =
  QUESTION_TYPES
const exactly = (count: number) => ({ least: count, most: count })
export const FIVE_COLORS = ['#F75959', '#F89659', '#419DDB', '#35D0AD', '#86E06F']
const YES_NO_COLORS = ['#35D0AD', '#419DDB', '#F89659']

/** The eight kinds of poll, for the wheel, the pages and the server. */
export const POLL_KINDS: Record<PollKind, Kind> = {
  creative: {
    key: 'CREATIVE',
    typeId: CREATIVE_RESPONSE.id,
    answer: 'card',
    options: exactly(0),
    icon: 'p-icon-qt-creative',
  },
  'word-seed': {
    key: 'WORD_SEED',
    typeId: WORD_SEED.id,
    answer: 'text',
    options: exactly(0),
    icon: 'p-icon-qt-word-seed',
    isSeveral: true,
  },
  'true-false': {
    key: 'TRUE_FALSE',
    typeId: TRUE_FALSE.id,
    answer: 'option',
    options: exactly(2),
    icon: 'p-icon-qt-true-false',
    colors: YES_NO_COLORS,
  },
  'yes-no-other': {
    key: 'YES_NO_OTHER',
    typeId: TRUE_FALSE.id,
    answer: 'option',
    options: exactly(3),
    icon: 'p-icon-qt-yes-no',
    colors: YES_NO_COLORS,
  },
  multiple: {
    key: 'MULTIPLE_CHOICE',
    typeId: MULTIPLE_CHOICE.id,
    answer: 'option',
    options: OPTION_COUNT,
    icon: 'p-icon-qt-multiple-choice',
    colors: FIVE_COLORS,
  },
  scale: {
    key: 'SCALE',
    typeId: LIKERT_SCALE.id,
    answer: 'option',
    options: exactly(5),
    icon: 'p-icon-qt-likert-scale',
    colors: FIVE_COLORS,
  },
  text: { key: 'TEXT', typeId: SHORT_TEXT.id, answer: 'text', options: exactly(0), icon: 'p-icon-qt-short-text' },
  number: { key: 'NUMBER', typeId: NUMBER.id, answer: 'number', options: exactly(0), icon: 'p-icon-qt-number' },
}

/** In the order in which choosers list them. */
export const ALL_POLL_KINDS = Object.keys(POLL_KINDS) as PollKind[]

/** The kind of a poll record; none when its type or its number of options is no quick poll's. */
export function kindOf(poll: { activityType?: { id?: string }; activityOptions?: readonly unknown[] }) {
  const count = poll.activityOptions?.length ?? 0
  return listKinds(poll.activityType?.id).find((kind) => {
    const { least, most } = POLL_KINDS[kind].options
    return count >= least && count <= most
  })
}

/** What is told by a poll's type alone: both yes-or-no kinds look alike. */
export function looksOf(typeId: string | undefined): Kind | undefined {
  const [kind] = listKinds(typeId)
  return kind && POLL_KINDS[kind]
}

/** Older polls for texts have the type of long ones. */
const listKinds = (typeId: string | undefined) =>
  ALL_POLL_KINDS.filter((kind) => POLL_KINDS[kind].typeId === (typeId === LONG_TEXT.id ? SHORT_TEXT.id : typeId))
