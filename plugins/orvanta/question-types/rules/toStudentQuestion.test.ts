/*
 * Checks that a student's copy gives away neither key nor feedback, yet still holds what is needed
 * to answer. Most tests copy a sample with toStudentQuestion and search the result, as JSON or by
 * its options, for what must not be there. Those on order run through the same fixed seeds and
 * count the different orders.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { STORED_FORMS } from '#ui-kit/rich-text/core/storedForms.ts'
import { readBlanks } from './blanks.ts'
import { mapOptions, optionsOf, withOptions } from './options.ts'
import { mapRows, rowsOf, setMatch } from './rows.ts'
import { SAMPLES as S } from './sampleQuestions.ts'
import { toStudentQuestion } from './toStudentQuestion.ts'

const SEEDS = Array.from({ length: 60 }, (_, seed) => seed)
/**
 * Key fields are found by their quoted names, whatever their value. Feedback is found by the word
 * SECRET, which marked writes into it.
 */
const KEY_FIELDS = /SECRET|"(correct|\w*OptionScore|tolerance|correctAnswer|matchingContainerName|activityId)"/

/**
 * Fills the question and, by calling itself through mapRows, its rows with secrets, since a sample
 * alone has few of these fields to leak.
 */
function marked(question: Question): Question {
  const texts = { correctAnswer: 'SECRET', correctFeedback: 'SECRET', incorrectFeedback: 'SECRET', ccrs: 'SECRET' }
  const secrets = { feedback: 'SECRET', matchingContainerName: 'SECRET', tolerance: 1, correctOptionScore: 3 }
  return mapRows({ ...mapOptions(question, () => secrets), ...texts }, marked)
}

const textsOf = (question?: Question) => optionsOf(question).map(({ optionText }) => optionText)

test.each(Object.entries(S))('%s: no key and no feedback', (_, question) => {
  expect(JSON.stringify(toStudentQuestion(marked(question), 1))).not.toMatch(KEY_FIELDS)
})

// Here the accepted texts themselves are searched for, as they could travel under any field name.
// The last row is for a type without rules, whose instructions must come out empty.
test.each([
  [S.short, /Rom/],
  [S.math, /x\^2/],
  [S.number, /2\.5/],
  [S.typedBlanks, /\b(cat|kitten|sat|mat)\b/],
  [S.typedLabels, /Sun|Hill/],
  [{ ...S.typedBlanks, activityType: { id: 'hotspot' } }, /cat/],
])('$id: no accepted answer', (question, key) => {
  expect(JSON.stringify(toStudentQuestion(question, 1))).not.toMatch(key)
})

test('blanks of both forms are emptied and keep their slots', () => {
  const slots = rowsOf(S.draggedBlanks).map((slot, index) => ({ ...slot, metadata: { clozeId: `a${2 - index}` } }))
  // Puts a word into the stored blank, so that there is something to empty.
  const clozeText = STORED_FORMS.prompt.replace('readonly', 'value="sat"')
  const older = { ...S.draggedBlanks, instructions: '<p>Fill in.</p>', metadata: { clozeText }, activities: slots }
  const { instructions, metadata } = toStudentQuestion(older, 1)
  expect(instructions).toMatch(/^<p>Fill in\.<\/p><p>Ice is <span [^>]*><\/span> water<\/p>$/)
  // The slots are marked a2, a1 and a0, and the blank must find the one at index 1.
  expect(readBlanks(instructions)).toEqual([{ text: '', index: 1 }])
  expect(metadata).toEqual({})
  // Only the instructions are searched, because the words still travel as labels to drag.
  expect(toStudentQuestion(S.draggedBlanks, 1).instructions).not.toMatch(/cat|mat/)
})

// The counts are all possible orders: 2 for two options, 6 for three, and 1 where nothing is
// shuffled.
test.each<[string, Question, (copy: Question) => Question | undefined, number]>([
  ['a dropdown', S.dropdownBlanks, (copy) => rowsOf(copy)[0], 2],
  ['labels', S.draggedBlanks, (copy) => copy, 6],
  ['random options', { ...S.choice, randomizeOptions: true }, (copy) => copy, 6],
  ['fixed options', S.choice, (copy) => copy, 1],
])('%s can come in every order, one for each seed', (_, question, part, count) => {
  const orders = () => SEEDS.map((seed) => textsOf(part(toStudentQuestion(question, seed))).join())
  expect(new Set(orders()).size).toBe(count)
  expect(orders()).toEqual(orders())
})

test('labels travel without their slots', () => {
  expect(rowsOf(toStudentQuestion(S.draggedLabels, 1)).flatMap(optionsOf)).toEqual([])
})

test.each([
  ['words', S.sort],
  ['pictures', mapOptions(S.sort, ({ id }) => ({ optionText: '', metadata: { resourceUrl: `/${id}.png` } }))],
])('a sort of %s is handed out in every order but the solved one', (_, question) => {
  // Three options have 6 orders, 5 without the solved one, few enough for 60 seeds to meet them
  // all.
  const short = withOptions(question, optionsOf(question).slice(0, 3))
  const orders = SEEDS.map((seed) =>
    optionsOf(toStudentQuestion(short, seed))
      .map(({ id }) => id)
      .join(),
  )
  expect(new Set(orders).size).toBe(5)
  expect(orders).not.toContain('sort/Ant,sort/Cat,sort/Horse')
})

test('rows are shuffled with the same responses in each', () => {
  const match = { ...S.match, metadata: { randomOptions: true, randomActivities: true } }
  const copies = SEEDS.map((seed) => rowsOf(toStudentQuestion(match, seed)))
  for (const [first, second] of copies) expect(textsOf(first)).toEqual(textsOf(second))
  // Two orders of rows and six of responses make 12 pairs. Shuffling only one of them would give 6
  // at most, so more than 8 proves both.
  expect(new Set(copies.map(([first]) => `${first?.id} ${textsOf(first)}`)).size).toBeGreaterThan(8)
})

test('what a body needs to know is added', () => {
  expect(toStudentQuestion(S.several, 1).numberOfCorrectOptions).toBe(2)
  expect(toStudentQuestion(S.essay, 1).maxChars).toBe(12)
  expect(toStudentQuestion(S.match, 1).keepsResponses).toBe(false)
  expect(toStudentQuestion(setMatch(S.match, 0, 0), 1).keepsResponses).toBe(true)
})

test("a lesson's card comes without the teacher's notes", () => {
  // The notes sit inside a JSON string, so the card has to be parsed and written anew to lose
  // them.
  const cardJson = JSON.stringify({ id: 'card', notes: 'SECRET', components: [{ id: 'leaf' }] })
  const [option] = optionsOf(toStudentQuestion(withOptions(S.creative, [{ id: 'o', cardJson }]), 1))
  expect(JSON.parse(option!.cardJson!)).toEqual({ id: 'card', components: [{ id: 'leaf' }] })
})
