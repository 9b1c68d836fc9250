import { PLURAL } from '#foundation/locale/StringFormatter.ts'
import type { TranslatedLocale } from '../locales.ts'
import type { Text, Wording } from '../translate.ts'
import { type English, isInLocale } from './listEntries.ts'

const SCRIPTS: Partial<Record<TranslatedLocale, RegExp>> = {
  ar: /\p{Script=Arabic}/u,
  el: /\p{Script=Greek}/u,
  ja: /[\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Han}]/u,
  kk: /\p{Script=Cyrillic}/u,
  ru: /\p{Script=Cyrillic}/u,
  th: /\p{Script=Thai}/u,
  'zh-CN': /\p{Script=Han}/u,
  'zh-TW': /\p{Script=Han}/u,
}

/** Wordings of three words or more that a language may keep as they are. */
const NAMES = [
  'Apple App Store',
  'Google Play Store',
  'Multiple choice (CSV)',
  'Orvanta for PowerPoint',
  'Orvanta Skellan App',
]

/** The marketplace's full name, which stands where the English has only "Marketplace". */
const FRENCH_MARKETPLACE = 'Orvanta Marketplace'

/** Languages that number a section in front of the word. */
const NUMBER_FIRST: TranslatedLocale[] = ['hu', 'kk', 'lt', 'lv']

/** What single texts must state in every language. */
const SHAPES: [path: string, shape: RegExp, inWords: string][] = [
  ['assessmentDeliverySettings.timed', /[(（].+[)）]$/, 'end with the unit, minutes, in brackets'],
  ['assessmentImport.modal.selectedQuestions', /[:：] $/, 'end with a colon and a blank'],
  ['assessmentPresenter.responsesRemaining', /[:：]$/, 'end with a colon'],
  ['assessmentSeedFactory.assessmentSection.title', /1/, 'hold the digit 1'],
  ['badge.builder.pointsRangeErrorMsg', /0.*5/, 'state the range 0 to 5'],
  ['comment.error.tooLong', /1\D?000/, 'state the limit of 1000'],
  ['retire.text', /<a href='\{0\}'>\{1\}[^<]?<\/a>/, 'show the address inside its link'],
]

const likertLists = ['Agreement', 'Confidence', 'Frequency', 'Quality', 'Satisfaction'].map(
  (name) => `assessmentQuestionScale.options.likert${name}`,
)
const below = (parent: string, keys: string[]) => keys.map((key) => `${parent}.${key}`)
const points = ['point1', 'point2', 'point3', 'point4', 'point5']

/** Texts that people or screens tell apart by their words alone. */
const DISTINCT = [
  below('assessmentQuestionTrueFalse', ['trueFalse', 'trueFalseDontKnow', 'yesNo', 'yesNoDontKnow']),
  below('drive.create', ['lesson', 'course', 'assignment', 'assessment', 'activity']),
  below('class.tree.teacher', ['lesson', 'poll', 'assignment', 'assessment']),
  below('presenter.pollScales.agreement', points),
  below('presenter.pollScales.confidence', points),
  likertLists,
]

/** What is wrong with the translations that a locale has so far, a sentence each. */
export function findFaults(locale: TranslatedLocale, { texts, keys }: Wording, english: English): string[] {
  const faults: string[] = []
  const translationAt = (path: string): Text | undefined => {
    const source = english.get(path)
    if (source === undefined || !isInLocale(locale, path)) return undefined
    const items = [source].flat().flatMap((item) => texts[item] ?? [])
    return keys[path] ?? (items.length < [source].flat().length ? undefined : Array.isArray(source) ? items : items[0])
  }

  const byPath = Object.entries(keys)
    .filter(([, text]) => !String(text).includes(FRENCH_MARKETPLACE))
    .map(([path, text]) => [english.get(path) ?? text, text] as const)
  for (const [source, text] of [...Object.entries(texts), ...byPath]) {
    if (formOf(text) !== formOf(source)) faults.push(`"${text}" must keep ${formOf(source)} of "${source}".`)
  }
  for (const [source, text] of Object.entries(texts)) {
    const words = source.replace(/\{\d, plural,.* other/, '').split(' ')
    if (words.filter((word) => /\p{L}/u.test(word)).length < 3 || NAMES.includes(source)) continue
    if (text === source || SCRIPTS[locale]?.test(text) === false) faults.push(`"${source}" is not translated.`)
  }
  for (const [path, shape, inWords] of SHAPES) {
    const text = translationAt(path)
    if (text !== undefined && !shape.test(String(text))) faults.push(`${path} must ${inWords}.`)
  }
  if (NUMBER_FIRST.includes(locale) && !(texts['Section 1'] ?? '1').startsWith('1'))
    faults.push('"Section 1" must begin with its number.')

  const groups = [
    ...DISTINCT.map((paths) => paths.flatMap((path) => translationAt(path)?.toString() ?? [])),
    ...likertLists.map((path) => [translationAt(path) ?? []].flat()),
  ]
  for (const group of groups) {
    if (new Set(group).size < group.length) faults.push(`These must differ from each other: ${group.join(' | ')}`)
  }
  return faults
}

/**
 * What a translation has to keep: a list's length, or placeholders, tags, entities, product names and outer blanks. It may
 * have other plural forms, or none.
 */
export function formOf(text: Text): string {
  if (Array.isArray(text)) return `${text.length} items`
  const kept: string[] = text.replace(PLURAL, '{$1}').match(/\{\d\}|<\/?\w+|&\w+;|Orvanta|Chrome/g) ?? []
  const edges = [text.startsWith(' ') && 'a blank in front', text.endsWith(' ') && 'a blank behind', !text && 'no text']
  return `[${[...kept.sort(), ...edges.filter(Boolean)].join(', ')}]`
}
