/*
 * Checks the wordings of the translated locales against the English texts of both the screens and
 * the desktop shell, and checks which bundles a locale code loads. Some tests go through
 * loadLocaleBundles and see what a user would get; others hand the raw wording files to the
 * helpers in translating. Both kinds look texts up by dotted path, with the map of English texts
 * as the common reference.
 */
import { describe, expect, test } from 'vitest'
import shell from '#nls/strings.json'
import british from './en-GB.json'
import notes from './glossary/notes.json'
import { loadLocaleBundles } from './loadLocaleBundles.ts'
import { LOCALES, TRANSLATED_LOCALES, type TranslatedLocale } from './locales.ts'
import { root } from './root.ts'
import type { Text, TextTree, Wording } from './translate.ts'
import { findFaults, formOf } from './translating/findFaults.ts'
import { isMissing, listEntries, textsOf, tidyWording } from './translating/listEntries.ts'

/**
 * Keyed by relative path, such as './wording/de.json', which is how the suite for each locale
 * finds its own file.
 */
const wordings = import.meta.glob<Wording>('./wording/*.json', { eager: true, import: 'default' })

/**
 * One text with spaces between the letters, the form in which the alphabets are stored, so locales
 * can be tested by appending to it or upper-casing it.
 */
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
  ['ja', 'elementBuilderHeader.builder', 'Builder'],
  ['el', 'elementQuickFeatures.instantWhiteboard', 'Instant Whiteboard'],
  ['id', 'notebook.builder.headerLbl', 'NOTEBOOK'],
  ['cs', 'resources.test', 'test'],
  ['ru', 'elementCheckbox.foobarLabel', 'FOOBAR'],
  ['ar', 'assessmentQuestionMatchList.options.alphaLower', 'أ ب ت ث ج ح خ د ذ ر ز س ش ص ض ط ظ ع غ ف ق ك ل م ن ه و ي'],
]

/** The desktop shell's texts are translated with the same wordings. */
const english = new Map([...textsOf(root), ...textsOf(shell)])

// The second bundle lacks what stays English, so a path not found there is looked up in the
// English map: for French, libLoader.loading comes from the root.
test.each(FACTS)('%s: %s', async (locale, path, text) => {
  const [, bundle] = await loadLocaleBundles(locale)
  expect(new Map(textsOf(bundle as TextTree)).get(path) ?? english.get(path)).toEqual(text)
})

describe.each(TRANSLATED_LOCALES)('%s', (locale) => {
  const wording = wordings[`./wording/${locale}.json`]!

  test('translates all that is shown: npm run wordings missing', () => {
    const missing = listEntries(english, notes, locale).filter((entry) => isMissing(entry, english, wording))
    expect(missing.map(({ paths }) => paths[0])).toEqual([])
  })

  // Fails if tidying would change the file at all, so run the named command after removing or
  // rewording English texts.
  test('translates nothing else: npm run wordings tidy', () => {
    expect(wording).toEqual(tidyWording(wording, english, locale))
  })

  test('keeps placeholders, markup, names and what single texts must state, and is no English', () => {
    expect(findFaults(locale, wording, english)).toEqual([])
  })

  test('has the same quick poll in the presenter as on a card', async () => {
    const [, bundle] = (await loadLocaleBundles(locale)) as Record<string, TextTree | undefined>[]
    expect(bundle!.lessonPresenter?.lessonQuickPollPanel).toEqual(bundle!.lessonQuickPoll?.lessonQuickPollPanel)
  })
})

test('the notes for translators are about texts that exist', () => {
  // Hints have paths as their keys, while meanings hold lists of paths as their values, hence the
  // flattening.
  const paths = [...Object.keys(notes.hints), ...Object.values(notes.meanings).flat()]
  expect(paths.filter((path) => !english.has(path))).toEqual([])
})

test('British English overrides only texts that exist', () => {
  for (const [path, text] of textsOf(british)) {
    expect(formOf(text), path).toEqual(formOf(english.get(path) ?? 'no such text'))
  }
})

// The full code is tried first, then the part before the first hyphen, with case respected: pt-BR
// falls back to pt, but zh-HK and zh-cn both fall back to zh, which is not in LOCALES. '../en-GB'
// becomes '../en' and never reaches an import path.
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
