/*
 * Tests what happens to a question when it changes its type, is edited, trimmed or validated, with
 * the shared samples as a starting point. Most tests convert or edit a sample, pass it through
 * fitToType where the edit needs that, and compare the texts of its options, its points or its
 * faults. The samples serve many tests, so nothing may change them in place.
 */
import { describe, expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { ANSWER_OPTION_TYPES, LIKERT_SCALES, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { numberSigns } from '#foundation/locale/numberSigns.ts'
import { root } from '#strings/root.ts'
import { defaultContent } from './defaultContent.ts'
import { fitToType } from './fitToType.ts'
import { isCompound } from './isCompound.ts'
import { withPreset } from './likertPresets.ts'
import { moveMarker, spotOf } from './markers.ts'
import { maxPoints } from './maxPoints.ts'
import { addOption, changeOption, markOnly, optionsOf, removeOption, swapOptions } from './options.ts'
import {
  addRow,
  changeRow,
  dropRepeatedMatches,
  mapRows,
  matchOf,
  removeRow,
  responsesOf,
  rowsOf,
  setMatch,
} from './rows.ts'
import { SAMPLES as S } from './sampleQuestions.ts'
import { changeKind, convertActivities, type KindChange, type SlotKind } from './slots.ts'
import { toNumberKey } from './toNumberKey.ts'
import { trimQuestion } from './trimQuestion.ts'
import { validateQuestion } from './validateQuestion.ts'

// The tables of test.each below already call fresh while the file loads, so the texts must be in
// place here. A hook such as beforeAll would come too late.
Object.assign(lang, root)

const TYPES = Object.keys(QUESTION_TYPES) as (keyof typeof QUESTION_TYPES)[]
/**
 * The default content comes without an id, so one is added.
 */
const fresh = (type: (typeof TYPES)[number]): Question => ({ id: '_tmp1', ...defaultContent(QUESTION_TYPES[type].id) })
const as = (type: (typeof TYPES)[number], question: Question) =>
  fitToType({ ...question, activityType: QUESTION_TYPES[type] })
const textsOf = (question?: Question) => optionsOf(question).map(({ optionText }) => optionText)
/**
 * The question's own options come first, then those of each row, so that one comparison serves
 * questions with and without rows.
 */
const textsIn = (question: Question) => [question, ...rowsOf(question)].map(textsOf)
/**
 * A fault becomes its values in one string, such as "noText 1" for one with a place and "noKey"
 * for one without.
 */
const faultsOf = (question: Question) => validateQuestion(question).map((fault) => Object.values(fault).join(' '))

test.each(TYPES)('any question can become a %s, lacking only what a teacher writes', (type) => {
  for (const sample of Object.values(S)) {
    const frozen = structuredClone(sample)
    const converted = as(type, sample)
    // A conversion that wrote into the sample would also spoil it for the types that follow.
    expect(sample).toEqual(frozen)
    // Fitting a second time must change nothing, as a question that fits stays as it is.
    expect(fitToType(converted)).toEqual(converted)
    expect(converted[isCompound(converted.activityType?.id) ? 'activityOptions' : 'activities']).toEqual([])
    // Only a cloze keeps its blanks in the instructions, so the last check can't hold for it.
    if (type === 'CLOZE' || type === 'LABEL_AN_IMAGE') continue
    expect(faultsOf(converted).join()).not.toMatch(/tooFew/)
    expect(converted.instructions).not.toContain('cloze-prompt')
  }
})

describe('converting', () => {
  test('wrong choices do not become accepted answers, and the points stay, there and back', () => {
    const short = as('SHORT_TEXT', S.choice)
    expect([textsOf(short), maxPoints(short)]).toEqual([['Whale'], 2])
    // The 7 points of the one accepted answer become those of the choice.
    expect(maxPoints(as('MULTIPLE_CHOICE', changeOption(short, 0, { correctOptionScore: 7 })))).toBe(7)
    expect(maxPoints(as('SHORT_TEXT', markOnly(fresh('TRUE_FALSE'), 0)))).toBe(1)
    // Each row of the match list turns into a label that accepts the response it was matched with.
    expect(rowsOf(as('LABEL_AN_IMAGE', S.match)).map(textsOf)).toEqual([['Paris'], ['Oslo']])
  })

  test('blanks become their words, and rows without a blank go', () => {
    expect(as('LONG_TEXT', S.typedBlanks).instructions).toBe('<p>The cat sat on the mat.</p>')
    expect(rowsOf(as('CLOZE', S.matrix))).toEqual([])
  })

  test('a switch that the new type does not show goes', () => {
    const strict = { ...S.short, caseSensitiveScoring: true }
    expect([as('CLOZE', strict), as('SHORT_TEXT', strict)].map((question) => question.caseSensitiveScoring)).toEqual([
      undefined,
      true,
    ])
  })

  test('options that are no true/false set are replaced', () => {
    expect(textsOf(as('TRUE_FALSE', S.choice))).toEqual(['true', 'false'])
    // A set that is true/false already keeps its records, not just its texts.
    expect(fitToType(S.trueFalse).activityOptions).toEqual(S.trueFalse.activityOptions)
  })

  // The key is written with a decimal point whatever the page: 3,125 gives 3125 where the comma
  // groups thousands, and 3.125 where it is the decimal sign. A unit or a leading "x =" falls
  // away, but a calculation such as 5-3 gives an empty key.
  test.each([
    ['<p>x = -3.5e2 cm</p>', '-3.5e2', '-3.5e2'],
    ['3,125', '3125', '3.125'],
    ['1.000', '1.000', '1000'],
    ['3{,}5 kg', '3.5', '3.5'],
    ['= \u2212 2', '-2', '-2'],
    ['x - 3', '', ''],
    ['5-3', '', ''],
    ['\\frac12', '', ''],
    ['3 + 4', '', ''],
  ])('%s is the number "%s" on an English page and "%s" on a German one', (html, ...numbers) => {
    expect(['en', 'de'].map((language) => toNumberKey(html, numberSigns(language)))).toEqual(numbers)
  })

  // An asterisk stands for the mark of the right option. Where wrong options survive in a drag and
  // drop, the right one moves to the front; the dropdown keeps the order but here loses its mark.
  test.each([
    ['DRAG_AND_DROP', false, ['*cow', 'cat']],
    ['DRAG_AND_DROP', true, ['*cow']],
    ['DROPDOWN', true, ['cat', 'cow']],
    ['SHORT_TEXT', true, ['*cow']],
  ] as const)('a dropdown in which "cow" is right, for %s, label only: %s', (kind, labelOnly, texts) => {
    const dropdowns = rowsOf(S.dropdownBlanks).map((slot) => markOnly(slot, 1))
    const [slot] = convertActivities(ANSWER_OPTION_TYPES[kind].id, dropdowns, { labelOnly })
    expect(optionsOf(slot).map(({ optionText, correct }) => (correct ? `*${optionText}` : optionText))).toEqual(texts)
  })

  test('a way of answering that was only tried takes nothing from the next', () => {
    const answer = (question: Question, change: KindChange, kind: SlotKind) =>
      fitToType({ ...question, answerOptionCode: { id: ANSWER_OPTION_TYPES[kind].id }, activities: [...change.to] })
    const tried = changeKind(S.dropdownLabels, 'SHORT_TEXT')
    const typed = moveMarker(answer(S.dropdownLabels, tried, 'SHORT_TEXT'), 0, { left: 50, top: 50 })
    // Given the change that was tried, changeKind can bring back the old choices, while the marker
    // that was moved in between stays at its new spot.
    const back = answer(typed, changeKind(typed, 'DROPDOWN', tried), 'DROPDOWN')
    expect(rowsOf(back).map(optionsOf)).toEqual(rowsOf(S.dropdownLabels).map(optionsOf))
    expect(spotOf(rowsOf(back)[0]!, 0)).toEqual({ left: 50, top: 50 })
    const edited = changeRow(typed, 0, changeOption(rowsOf(typed)[0]!, 0, { optionText: 'Star' }))
    // After an edit the old choices no longer apply, and each dropdown starts from its typed word,
    // even the one that wasn't edited.
    expect(changeKind(edited, 'DROPDOWN', tried).to.map(textsOf)).toEqual([['Star'], ['Hill']])
  })
})

test('a scale keeps its records while it reads like its preset, and is custom after an edit', () => {
  // Feedback isn't part of how the scale reads, so it doesn't make the preset a custom one.
  const scale = changeOption(withPreset(fresh('LIKERT_SCALE'), LIKERT_SCALES.QUALITY.id), 0, { feedback: 'Thanks' })
  expect(fitToType(scale)).toEqual(scale)
  const edited = fitToType(changeOption(scale, 5, { optionText: '<p>Awful</p>' }))
  expect(edited.optionSourceCode).toEqual({ id: LIKERT_SCALES.CUSTOM.id })
  expect(textsOf(edited).slice(4)).toEqual(['Poor', '<p>Awful</p>'])
})

test('the letters of a sort follow the order that is shown', () => {
  // The sample begins with Ant, Cat, Horse and has a fourth option. Swapping 0 and 2 and removing
  // 3 leaves Horse, Cat, Ant, which are lettered anew from A.
  const sort = fitToType(removeOption(swapOptions(S.sort, 0, 2), 3))
  const letters = optionsOf(sort).map((option) => `${option.matchingContainerName}:${option.optionText}`)
  expect([letters, sort.correctAnswer]).toEqual([['A:Horse', 'B:Cat', 'C:Ant'], 'ABC'])
})

test('a changed heading reaches every row, and no id comes twice after a deletion', () => {
  const renamed = changeRow(S.matrix, 0, changeOption(rowsOf(S.matrix)[0]!, 1, { optionText: 'Flora' }))
  // Three rows become five, then four without the first new one, then five again. With two options
  // each, that makes 5 · (1 + 2) = 15 ids. An id taken from the number of rows could come twice
  // here.
  const rows = rowsOf(fitToType(addRow(removeRow(addRow(addRow(renamed)), 3))))
  expect(new Set(rows.map((row) => textsOf(row).join()))).toEqual(new Set(['Animal,Flora']))
  expect(new Set(rows.flatMap((row) => [row, ...optionsOf(row)]).map(({ id }) => id)).size).toBe(15)
})

test('a response serves one row unless it may serve several', () => {
  const matches = (question: Question) => rowsOf(question).map(matchOf)
  // Row 0 of the sample already has response 1. An exclusive match takes it from there, leaving -1
  // for none, whereas dropRepeatedMatches lets the first row keep it.
  expect(matches(setMatch(S.match, 1, 1, { exclusive: true }))).toEqual([-1, 1])
  expect(matches(dropRepeatedMatches(setMatch(S.match, 1, 1)))).toEqual([1, -1])
})

// The faults expected further down come from the changes made there only because the samples have
// none.
test.each(Object.values(S))('$id is finished', (question) => {
  expect(validateQuestion(question)).toEqual([])
})

const inSlots = (question: Question) => mapRows(question, (slot) => addOption(slot, { correct: false }))

test.each<[string, Question, Question]>([
  ['choices', S.choice, addOption(S.choice)],
  ['accepted answers', S.short, addOption(S.short, { correct: true })],
  ['a sort', S.sort, addOption(S.sort)],
  ['the responses of a match list', S.match, inSlots(S.match)],
  ['the choices of a blank', S.dropdownLabels, inSlots(S.dropdownLabels)],
])('an empty option at the end of %s is no fault, and falls away', (_, question, longer) => {
  // The longer question is validated before it is trimmed, so the empty option itself must be
  // accepted.
  expect([validateQuestion(longer), textsIn(trimQuestion(longer))]).toEqual([[], textsIn(question)])
})

test('a response that a row is matched with waits for its text', () => {
  // The length of the old list is the place of the response just added: with three responses, 3.
  // Being matched, it must be reported and survive the trimming.
  const longer = setMatch(inSlots(S.match), 1, responsesOf(S.match).length)
  expect([faultsOf(longer), trimQuestion(longer)]).toEqual([[`noText ${responsesOf(S.match).length}`], longer])
})

// The number in a fault is the place of an option or a row: the match list has rows 0 and 1, so a
// new row gets faults with 2. For the single option, 2 is removed before 0, as the other order
// would shift the places; the right option remains, hence no "noKey".
test.each<[string, Question, string[]]>([
  ['an empty option that two others do without', changeOption(S.choice, 2, { optionText: '<p> </p>' }), []],
  ['an empty option that is marked as right', changeOption(S.choice, 1, { optionText: '<p> </p>' }), ['noText 1']],
  ['a picture for an option', changeOption(S.choice, 2, { optionText: '', metadata: { resourceUrl: 'a.png' } }), []],
  ['one option', removeOption(removeOption(S.choice, 2), 0), ['tooFewOptions']],
  ['a new true/false question', fresh('TRUE_FALSE'), ['noText', 'noKey']],
  ['a new short answer', fresh('SHORT_TEXT'), ['noText', 'noKey']],
  ['a key beyond the maximum length', { ...S.short, maxLength: 4 }, []],
  ['a key that nobody could type', { ...S.short, maxLength: 3 }, ['tooLong 0', 'tooLong 1']],
  ['a new sort', fresh('SORT'), ['noText', 'noText 0', 'noText 1', 'noText 2', 'noText 3']],
  ['a new row', addRow(S.match), ['noText 2', 'noMatch 2']],
  ['no blank', as('CLOZE', S.essay), ['noBlank']],
  ['no image', fresh('LABEL_AN_IMAGE'), ['noImage']],
  ['unmarked dropdowns', mapRows(S.dropdownLabels, (slot) => markOnly(slot, -1)), ['noKey 0', 'noKey 1']],
])('faults of %s', (_, question, faults) => {
  // The whole list is compared, so an additional fault or another order fails too.
  expect(faultsOf(question)).toEqual(faults)
})
