import { describe, expect, test } from 'vitest'
import shell from '#nls/strings.json'
import british from './en-GB.json'
import { loadLocaleBundles } from './loadLocaleBundles.ts'
import { LOCALES, TRANSLATED_LOCALES, type TranslatedLocale } from './locales.ts'
import { root } from './root.ts'
import { isTranslatedInto } from './slots.ts'
import { isText, type Text, type TextTree, type Wording } from './translate.ts'

const wordings = import.meta.glob<Wording>('./wording/*.json', { eager: true, import: 'default' })

/** Locales whose translation is done: from then on a text without a translation is a fault. */
const COMPLETE: TranslatedLocale[] = []

const letters = 'a b c d e f g h i j k l m n o p q r s t u v w x y z'

/** Texts that hold whoever translates the rest. */
const FACTS: [TranslatedLocale, string, Text][] = [
  ['sv', 'assessmentQuestionMatchList.options.alphaLower', `${letters} å ä ö`],
  ['fi', 'assessmentQuestionMatchList.options.alphaUpper', `${letters.toUpperCase()} Å Ä Ö`],
  ['nb', 'assessmentQuestionMatchList.options.alphaLower', `${letters} æ ø å`],
  ['ar', 'assessmentQuestionMatchList.options.alphaUpper', letters.toUpperCase()],
  ['ja', 'assessmentQuestionFillBlank.blankPromptListStyleSeparator', '。'],
  ['de', 'assessmentQuestionFillBlank.blankPromptListStyleSeparator', '.'],
  ['tr', 'elementCarousel.headerSummaryOf', '-'],
  ['fi', 'elementCarousel.headerSummaryOf', '/'],
  ['da', 'comment.commentFeed.submit', 'Send'],
  ['ar', 'assessmentQuestionSort.containerName.a', 'A'],
  ['ru', 'activitylib.separators.optionList', ', '],
  ['el', 'learnerNavigation.grid.number', '#'],
  ['de', 'pollingCard.pollFetchError', root.pollingCard.pollFetchError],
  ['fr', 'libLoader.loading', 'Please wait. Loading Orvanta...'],
  ['th', 'course.builder.headerLbl', 'Course Builder'],
]

/** Languages that number a section in front of the word. */
const NUMBER_FIRST: TranslatedLocale[] = ['hu', 'kk', 'lt', 'lv']

/** The desktop shell's texts are translated with the same wordings. */
const english = new Map([...textsOf(root), ...textsOf(shell)])

test.each(FACTS)('%s: %s', async (locale, path, text) => {
  const [, bundle] = await loadLocaleBundles(locale)
  expect(new Map(textsOf(bundle as TextTree)).get(path) ?? english.get(path)).toEqual(text)
})

describe.each(TRANSLATED_LOCALES)('%s', (locale) => {
  const { texts, keys } = wordings[`./wording/${locale}.json`]!
  const translatable = [...english].filter(([path]) => isInLocale(locale, path))
  const used = new Set(translatable.filter(([path]) => !(path in keys)).flatMap(([, text]) => text))

  test('translates what the screens show', () => {
    const missing = [...used].filter((text) => /\p{L}{2}/u.test(text) && !(text in texts))
    expect(Object.keys(texts).filter((text) => !used.has(text))).toEqual([])
    if (COMPLETE.includes(locale)) expect(missing).toEqual([])
  })

  test('overrides only texts that exist', () => {
    const paths = new Set(translatable.map(([path]) => path))
    expect(Object.keys(keys).filter((path) => !paths.has(path))).toEqual([])
  })

  test('keeps placeholders, markup, names and blanks at the edges', () => {
    const pairs = [...Object.entries(texts), ...Object.entries(keys).map(([path, text]) => [english.get(path)!, text])]
    for (const [source, text] of pairs) expect(formOf(text!), String(text)).toEqual(formOf(source!))
  })

  test('numbers its sections as the language does', () => {
    const section = texts['Section 1'] ?? '1'
    expect(section).toMatch(NUMBER_FIRST.includes(locale) ? /^1/ : /1/)
  })

  test('names its true/false sets apart', async () => {
    const [, bundle] = await loadLocaleBundles(locale)
    const names = {
      ...root.assessmentQuestionTrueFalse,
      ...((bundle as TextTree).assessmentQuestionTrueFalse as object),
    }
    const sets = [names.trueFalse, names.trueFalseDontKnow, names.yesNo, names.yesNoDontKnow]
    expect(new Set(sets).size).toBe(4)
  })
})

/** The shell's panels for class sessions aren't there yet, and names stay as they are. */
const UNWORDED = /panels\.(Class|ClassSession|Poll)\.|Help\.(facebook|twitter|youtube|google)$/

test.each(['ar', 'de'])('%s words all that the desktop shell shows', (locale) => {
  const { texts, keys } = wordings[`./wording/${locale}.json`]!
  const missing = textsOf(shell).filter(([path, text]) => !(path in keys || String(text) in texts))
  const words = missing.filter(([path, text]) => /\p{L}{2}/u.test(String(text)) && !UNWORDED.test(path))
  expect(words.filter(([, text]) => text !== 'Orvanta')).toEqual([])
})

test('British English overrides only texts that exist', () => {
  for (const [path, text] of textsOf(british)) {
    expect(formOf(text), path).toEqual(formOf(english.get(path) ?? 'no such text'))
  }
})

test.each([
  ['pt-BR', 'a translation', 2],
  ['en-GB', 'the British words', 2],
  ['en-US', 'the root alone', 1],
  ['en-AU', 'the root alone', 1],
  ['zh-HK', 'the root alone', 1],
  ['zh-cn', 'the root alone', 1],
  ['../en-GB', 'the root alone', 1],
])('%s loads %s', async (locale, _, count) => {
  const bundles = await loadLocaleBundles(locale)
  expect(bundles).toHaveLength(count)
  expect(bundles[0]).toEqual({ root, ...Object.fromEntries(LOCALES.map((code) => [code, true])) })
})

/** What a translation has to keep: its lengths as a list, placeholders, tags, entities, product names and outer blanks. */
function formOf(text: Text): unknown {
  if (Array.isArray(text)) return text.map(() => 'item')
  const kept = text.match(/\{\d\}|<\/?\w+|&\w+;|Orvanta|Chrome/g) ?? []
  return { kept: kept.sort(), start: text.match(/^ */)![0], end: text.match(/ *$/)![0], empty: text === '' }
}

function isInLocale(locale: TranslatedLocale, path: string): boolean {
  const keys = path.split('.')
  return keys.every((_, index) => isTranslatedInto(locale, keys.slice(0, index + 1).join('.')))
}

function textsOf(tree: TextTree, parent = ''): [string, Text][] {
  return Object.entries(tree).flatMap(([key, value]) =>
    isText(value) ? [[parent + key, value] as [string, Text]] : textsOf(value, `${parent}${key}.`),
  )
}
