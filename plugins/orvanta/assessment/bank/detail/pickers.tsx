/*
 * Defines the lists of codes and passages that the bank's forms offer, and the dropdowns that show
 * them. Each list says how its entries are read, and the exported dropdowns are thin wrappers that
 * pass a list to ListDropdown, which loads it through useReferenceList. Callers give the id of the
 * current entry and are handed the whole entry that is chosen instead.
 */
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { RefCodeService } from '#foundation/services/RefCodeService.ts'
import type { ChoiceProps } from '#ui-kit/elements/choices/Choice.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { type ReferenceList, useReferenceList } from '#ui-kit/pickers/useReferenceList.ts'
import { ACTIVITY_IDS } from '../../model/Constants.ts'
import type { Passage, RefCode } from '../../model/Question.ts'
import { nameOfCode } from '../../views/nameOfCode.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'
import { passageTexts, typeName } from '../texts.ts'

export interface PickerProps<Item = RefCode>
  extends Pick<ChoiceProps, 'id' | 'aria-label' | 'disabled' | 'placeholder'> {
  /** An id. */
  value?: string
  /** Told of another entry than the one shown. */
  onSelect?: (item: Item) => unknown
}

/** The id of the entry that stands for none. */
export const NO_PASSAGE = '0'

/** A word seed comes from a poll; nobody writes one. */
export const QUESTION_TYPE_LIST: ReferenceList<RefCode> = {
  hasOwnNames: true,
  isShared: true,
  source: async () =>
    (await RefCodeService.getActivityTypes())
      .filter(({ id }) => id !== ACTIVITY_IDS.WORD_SEED.id)
      .map(({ id }) => ({ id, name: typeName(id) })),
}

/**
 * Makes a list from a call that reads codes. The call is wrapped in a function, so nothing is
 * requested when this module loads, only when source runs.
 */
const codeList = (read: () => Promise<RefCode[]>): ReferenceList<RefCode> => ({
  hasOwnNames: true,
  isShared: true,
  // Each code is copied before its name is set, which leaves the objects that the service returned
  // unchanged.
  source: async () => (await read()).map((code) => ({ ...code, name: nameOfCode(code) })),
})

export const LEVEL_LIST = codeList(() => RefCodeService.geActivityLevels())
export const SCORING_LIST = codeList(() => RefCodeService.getScoringOptions())
export const ANSWER_KIND_LIST = codeList(() => RefCodeService.getActivityAnswerOptionTypes())
const LIKERT_LIST = codeList(() => RefCodeService.getLikertTypes())

const PASSAGE_LIST: ReferenceList<Passage> = {
  needsContext: true,
  // The entry for no passage is put first, so a passage can be taken away again by choosing the id
  // '0'. Callers have to compare with NO_PASSAGE, since that id names no real passage.
  source: async (bankId) => [
    { id: NO_PASSAGE, title: passageTexts().noneSelected, passageText: '' },
    ...(await AssessmentPropertiesService.getAssessmentPassages(undefined, bankId)),
  ],
}

/**
 * The placeholder comes before the spread, so one given by the caller wins over the name of the
 * current type.
 */
export const ActivityTypeDropdown = (props: PickerProps) => (
  <ListDropdown list={QUESTION_TYPE_LIST} placeholder={typeName(props.value)} {...props} />
)
/** @public */
export const ActivityLevelDropdown = (props: PickerProps) => <ListDropdown list={LEVEL_LIST} {...props} />
export const AnswerOptionTypeDropdown = (props: PickerProps) => <ListDropdown list={ANSWER_KIND_LIST} {...props} />
export const LikertTypeCombobox = (props: PickerProps) => <ListDropdown list={LIKERT_LIST} {...props} />

/** A question is scored either as a whole or by its options, as its type says. */
export function ScoringOptionDropdown({ showScorePerOption, ...props }: PickerProps & { showScorePerOption: boolean }) {
  // Only the way of scoring that doesn't suit the type is taken out. With showScorePerOption true,
  // SCORED goes and SCORED_PER_OPTION stays; other entries, such as UNSCORED, are offered in both
  // cases.
  const without = showScorePerOption ? SCORING_OPTIONS.SCORED : SCORING_OPTIONS.SCORED_PER_OPTION
  return <ListDropdown list={SCORING_LIST} without={without.id} {...props} />
}

export function PassageDropdown({ activityBankId, ...props }: PickerProps<Passage> & { activityBankId?: string }) {
  return <ListDropdown list={PASSAGE_LIST} context={activityBankId} textField="title" {...props} />
}

interface ListDropdownProps<Item> extends PickerProps<Item> {
  list: ReferenceList<Item>
  context?: string
  textField?: string
  /** The id of an entry that isn't offered. */
  without?: string
}

/**
 * Choosing the entry that is already shown doesn't reach onSelect. The caller's props are spread
 * after textField, so the passage list can show titles in place of names, but before data and
 * onChange, which they can't replace.
 */
function ListDropdown<Item extends { id: string }>({
  list,
  context,
  without,
  value = '',
  onSelect,
  ...props
}: ListDropdownProps<Item>) {
  const { items, isLoading } = useReferenceList(list, context)
  const { list: emptyList, filter: emptyFilter } = lang.core.empty.reactWidget
  return (
    <DropdownList
      textField="name"
      valueField="id"
      {...props}
      data={items.filter(({ id }) => id !== without)}
      busy={isLoading}
      messages={{ emptyList, emptyFilter }}
      value={value}
      onChange={(item) => (item as Item).id !== value && onSelect?.(item as Item)}
    />
  )
}
