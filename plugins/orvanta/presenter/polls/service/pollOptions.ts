import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { OPTION_COUNT, type PollKind, SCALE_KINDS } from './pollKinds.ts'

/** The options of a new poll. `choice` is the number of a multiple choice's options, or the kind of a scale. */
export function createOptions(kind: PollKind, choice: unknown): { id: string; optionText: string }[] {
  return listOptionTexts(kind, choice).map((optionText) => ({ id: generateHouseId(), optionText }))
}

export function listLetters(): string[] {
  const { alphaUpper, separator } = lang.core.activity.options
  return alphaUpper.split(separator)
}

function listOptionTexts(kind: PollKind, choice: unknown): string[] {
  const texts = lang.core.assessment.optionText
  if (kind === 'true-false') return [texts.true, texts.false]
  if (kind === 'yes-no-other') return [texts.yes, texts.no, texts.dontknow]
  if (kind === 'multiple') {
    const { least, most } = OPTION_COUNT
    return listLetters().slice(0, Math.min(Math.max(Number(choice) || least, least), most))
  }
  if (kind !== 'scale') return []
  const scale = SCALE_KINDS.find((one) => one === choice) ?? 'agreement'
  return scale === 'generic' ? ['1', '2', '3', '4', '5'] : Object.values(lang.presenter.pollScales[scale])
}
