/*
 * Checks that the slots of a fill-in question stay with their blanks while the text is edited,
 * moved, pasted or converted from the older form. Most cases edit the HTML, pass it through
 * `withBlanksOf` and compare the slots' options with the blanks read back.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { STORED_FORMS } from '#ui-kit/rich-text/core/storedForms.ts'
import { readBlanks, withBlankSpans, withBlanksOf, writeBlank } from './blanks.ts'
import { fitToType } from './fitToType.ts'
import { optionsOf } from './options.ts'
import { mapRows, rowsOf } from './rows.ts'
import { SAMPLES } from './sampleQuestions.ts'

const question = SAMPLES.typedBlanks
/**
 * `map` passes the place as the second argument, so the blanks get the indexes 0, 1 and 2.
 */
const [cat, sat, mat] = ['cat', 'sat', 'mat'].map(writeBlank)
/**
 * One string for each slot: `cat/kitten` has two options, and the second shows that the old slot
 * was kept and not made anew from the blank's word.
 */
const slotsOf = (edited: Question) =>
  rowsOf(edited).map((slot) =>
    optionsOf(slot)
      .map(({ optionText }) => optionText)
      .join('/'),
  )
const blanksOf = (edited: Question) => readBlanks(edited.instructions).map(({ text, index }) => `${text} ${index}`)

// A slot is taken by index if its words match, else by words among those still free, else made
// new. Pasted twice, `cat` takes its slot once, and the second blank gets a new one without
// `kitten`. With index 2 it meets `mat`, doesn't match, and finds its own slot by its word.
test.each([
  ['the first is deleted', `${sat} ${mat}`, ['sat', 'mat'], ['sat 0', 'mat 1']],
  ['they change places', `${mat} ${cat} ${sat}`, ['mat', 'cat/kitten', 'sat'], ['mat 0', 'cat 1', 'sat 2']],
  ['one is made', `${writeBlank('R&D', 3)} ${cat}`, ['R&amp;D', 'cat/kitten'], ['R&D 0', 'cat 1']],
  ['one is pasted again', `${cat} ${cat}`, ['cat/kitten', 'cat'], ['cat 0', 'cat 1']],
  ["one names another's slot", writeBlank('cat', 2), ['cat/kitten'], ['cat 0']],
])('slots follow the blanks: %s', (_, html, slots, blanks) => {
  const edited = withBlanksOf(question, `<p>${html}</p>`)
  expect([slotsOf(edited), blanksOf(edited)]).toEqual([slots, blanks])
})

// After the cut, only the spare slots still hold `kitten`.
test('a blank that comes back has its options again', () => {
  const cut = withBlanksOf(question, `${sat} ${mat}`)
  expect(slotsOf(withBlanksOf(cut, question.instructions!, rowsOf(question)))).toEqual(['cat/kitten', 'sat', 'mat'])
})

test('a blank shows its formula as a line, and keeps it while the text around is edited', () => {
  const half = '<span class="mathquill-embedded-latex">\\frac12</span>'
  const [cat, ...others] = question.activities!
  const shown = withBlankSpans({
    ...question,
    activities: [{ ...cat!, activityOptions: [{ id: 'half', optionText: half }] }, ...others],
  })
  expect(readBlanks(shown.instructions)[0]!.text).toBe('1/2')
  // The comparison uses the slot's one-line text, 1/2, so the blank matches and the stored formula
  // isn't overwritten by it.
  expect(slotsOf(withBlanksOf(shown, `So ${shown.instructions}`))[0]).toBe(half)
})

test('a blank is written as the editors write it, and read back', () => {
  // Compared as a string, so even the order of the attributes and the spaces in `writeBlank`
  // count.
  expect(STORED_FORMS.blank).toContain(writeBlank('cold & hard', 0))
  expect(readBlanks(writeBlank('"a" <b>', 4))).toEqual([{ text: '"a" <b>', index: 4 }])
})

test('the older form stays until its text is edited, and then keeps its slots', () => {
  // The inputs stand in the order a2, a0, a1 while the slots are a0, a1, a2. Converting gives the
  // blanks the indexes 2, 0, 1, and the edit then puts the slots in reading order: mat, cat, sat.
  const clozeText = ['a2', 'a0', 'a1'].map((id) => STORED_FORMS.prompt.replace('a1', id)).join('')
  const older = mapRows({ ...question, instructions: '<p>Fill in.</p>', metadata: { clozeText } }, (slot, index) => ({
    ...slot,
    metadata: { clozeId: `a${index}` },
  }))
  expect(fitToType(older)).toMatchObject(older)
  const shown = withBlankSpans(older)
  const edited = fitToType(withBlanksOf(shown, `${shown.instructions}<p>More</p>`))
  expect(edited.metadata?.clozeText).toBe('')
  expect([slotsOf(edited), blanksOf(edited)]).toEqual([
    ['mat', 'cat/kitten', 'sat'],
    ['mat 0', 'cat 1', 'sat 2'],
  ])
})
