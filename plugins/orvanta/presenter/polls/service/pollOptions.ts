import { decodeLang } from '#foundation/locale/decodeLang.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { OPTION_COUNT, type PollKind, SCALE_KINDS } from './pollKinds.ts'

export interface PollOption {
  id: string
  optionText: string
  /** Where the text stands, so that students read it in their own language. */
  textKey?: string
}

/** The options of a new poll. `choice` is the number of a multiple choice's options, or the kind of a scale. */
export function createOptions(kind: PollKind, choice: unknown): PollOption[] {
  return listOptions(kind, choice).map((option) => ({ id: generateHouseId(), ...option }))
}

/** In the page's language. */
export function textOf({ optionText, textKey }: PollOption): string {
  return decodeLang(textKey, lang) ?? optionText
}

export function listLetters(): string[] {
  const { alphaUpper, separator } = lang.core.activity.options
  return alphaUpper.split(separator)
}

function listOptions(kind: PollKind, choice: unknown): Omit<PollOption, 'id'>[] {
  if (kind === 'true-false') return findTexts('core.assessment.optionText', ['true', 'false'])
  if (kind === 'yes-no-other') return findTexts('core.assessment.optionText', ['yes', 'no', 'dontknow'])
  if (kind === 'multiple') {
    const { least, most } = OPTION_COUNT
    const letters = listLetters().slice(0, Math.min(Math.max(Number(choice) || least, least), most))
    return letters.map((optionText) => ({ optionText }))
  }
  if (kind !== 'scale') return []
  const scale = SCALE_KINDS.find((one) => one === choice) ?? 'agreement'
  if (scale === 'generic') return ['1', '2', '3', '4', '5'].map((optionText) => ({ optionText }))
  return findTexts(`presenter.pollScales.${scale}`, Object.keys(lang.presenter.pollScales[scale]))
}

function findTexts(parent: string, keys: string[]): Omit<PollOption, 'id'>[] {
  return keys.map((key) => {
    const textKey = `${parent}.${key}`
    return { optionText: decodeLang(textKey, lang) ?? key, textKey }
  })
}
