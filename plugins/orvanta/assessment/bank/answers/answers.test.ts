/*
 * Checks the rules behind the answer editors without rendering anything: what `validateItem`
 * refuses, how slots and blanks follow edits, and which kind a set of options belongs to.
 * Questions come from `SAMPLES` or from `start`, pass through the same edit functions that the
 * editors call, and are compared as rows, marks or plain words. The texts in `lang` are filled
 * once at the top, and the tests share no other state that they change.
 */
import { expect, test } from 'vitest'
import { ANSWER_OPTION_TYPES, LIKERT_SCALES, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clozeIdOf, withBlankInputs, withClozeText } from '#question-types/rules/blankInputs.ts'
import { withBlankSpans } from '#question-types/rules/blanks.ts'
import { presetOf } from '#question-types/rules/likertPresets.ts'
import { changeOption, markOnly, newOption, removeOption, swap, withOptions } from '#question-types/rules/options.ts'
import { plainText } from '#question-types/rules/plainText.ts'
import { changeRow, rowsOf, withRows } from '#question-types/rules/rows.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { root } from '#strings/root.ts'
import type { Question } from '../../model/Question.ts'
import { newQuestion } from '../detail/editedQuestion.ts'
import { LikertOptionSets, TrueFalseOptionSets } from './optionSets.ts'
import { addSlotOption, deleteSlotOption, editRow, withAnswerOptionType } from './slotEdits.ts'
import { validateItem } from './validateItem.ts'

// Notices are compared with the strings of `root`, so `lang` has to hold those same strings before
// a test runs.
Object.assign(lang, root)

const { choiceListsOptions, labelAnImage, cloze } = root.assessment.activityPanel
/**
 * A paragraph with only a space in it has markup but no words, and must still count as empty.
 */
const blank = (question: Question, option = 0) => changeOption(question, option, { optionText: '<p> </p>' })
/**
 * Row 0 loses its text and row 1 its match; index -1 marks no option. The list then gets only a
 * notice, while the matrix also has row 0 marked.
 */
const unmatched = (question: Question) =>
  editRow(changeRow(question, 0, { instructions: '' }), 1, (row) => markOnly(row, -1))
const start = (type: keyof typeof QUESTION_TYPES) => newQuestion(QUESTION_TYPES[type].id)
/**
 * The question's text as a student would read it with the blanks filled in, which shows at once
 * which blanks are left and in what order.
 */
const words = (question?: Question) => plainText(withBlankSpans(question!).instructions)

// A mark is written as row/option, and a side that doesn't apply stays empty: `/1` is the
// question's second option, `1/` its second row, and `1/0` the first option of that row. A case
// without a notice expects that none is given.
test.each<[string, Question, marks: string[], notice?: string]>([
  ['an empty right option', blank(SAMPLES.choice, 1), ['/1']],
  ['a new sort', start('SORT'), ['/0', '/1', '/2', '/3']],
  ['an empty row', changeRow(SAMPLES.match, 1, { instructions: '' }), ['1/']],
  ['a list without a match', unmatched(SAMPLES.match), [], choiceListsOptions.errors.mustChooseMatch],
  ['a matrix without a match', unmatched(SAMPLES.matrix), ['0/'], choiceListsOptions.errors.mustChooseMatch],
  ['markers without a picture', start('LABEL_AN_IMAGE'), [], labelAnImage.errors.mustChooseQuestionImage],
  ['one empty label', editRow(SAMPLES.typedLabels, 1, blank), ['1/0']],
  [
    'a dropdown of one choice',
    editRow(editRow(SAMPLES.dropdownLabels, 0, blank), 1, (slot) => removeOption(slot, 1)),
    [],
    labelAnImage.errors.minimumChoiceMsg,
  ],
  [
    'a dropdown without a key, before an empty choice',
    editRow(editRow(withBlankInputs(SAMPLES.dropdownBlanks), 2, blank), 1, (slot) => markOnly(slot, -1)),
    ['1/'],
  ],
  ['a text without a blank', start('CLOZE'), [], cloze.errors.minimumPromptMsg],
])('%s is not saved', (_, question, marks, notice) => {
  // Without a complaint this is undefined, which equals no list, so a question that passes by
  // mistake fails its case even where no marks are expected.
  const complaint = validateItem(question)
  expect(complaint?.marks.map(({ row = '', option = '' }) => `${row}/${option}`)).toEqual(marks)
  expect(complaint?.notice?.text).toBe(notice)
})

test('a bank keeps a question that only lacks its text or its key', () => {
  // In turn: a choice question with neither text nor key, a new number question, and a new
  // true/false question.
  const unfinished = [markOnly({ ...SAMPLES.choice, instructions: '' }, -1), start('NUMBER'), start('TRUE_FALSE')]
  expect(unfinished.map(validateItem)).toEqual([undefined, undefined, undefined])
})

test('a blank goes with its own slot, wherever that stands in the list', () => {
  const opened = withBlankInputs(SAMPLES.typedBlanks)
  // Swapping slots 0 and 2 makes the list run against the text: slot 0 is now the last blank, slot
  // 2 the first.
  const question = withRows(opened, swap(rowsOf(opened), 0, 2))
  expect(words(question)).toBe('The cat sat on the mat.')
  // The slot of "mat" has a single answer, so its blank leaves the text with it. The slot of "cat"
  // has a second one, "kitten", which takes over and keeps the blank.
  expect(words(deleteSlotOption(question, 0, 0))).toBe('The cat sat on the .')
  expect(words(deleteSlotOption(question, 2, 0))).toBe('The kitten sat on the mat.')
})

test('two slots stay, except among typed blanks', () => {
  // The same index works twice because the later slot moves up into the gap. For typed blanks that
  // takes three slots down to one; for dragged ones the second deletion is refused with undefined.
  const twice = (question: Question) => deleteSlotOption(deleteSlotOption(withBlankInputs(question), 1, 0)!, 1, 0)
  expect(rowsOf(twice(SAMPLES.typedBlanks)!)).toHaveLength(1)
  expect(twice(SAMPLES.draggedBlanks)).toBeUndefined()
  expect(deleteSlotOption(SAMPLES.typedLabels, 0, 0)).toBeUndefined()
})

test('the slots follow an edited text: old ones keep their answers, and a new one begins with its words', () => {
  const question = withBlankInputs(SAMPLES.typedBlanks)
  const [cat, , mat] = rowsOf(question).map(clozeIdOf)
  // An unknown id comes first, the two old ones follow in reverse, and the middle blank is left
  // out, so that one text adds, moves and removes.
  const text = ['new', mat, cat].map((id) => `<input class="cloze-prompt" data-cloze="${id}" />`).join(' ')
  const edited = withClozeText(question, text, () => 'x<y')
  expect(words(edited)).toBe('x<y mat cat')
  // The rows needn't follow the text: "cat" still comes first with its two answers, then "mat"
  // with one, and the new slot is last with one.
  expect(rowsOf(edited).map(({ activityOptions }) => activityOptions?.length)).toEqual([2, 1, 1])
})

test.each([
  ['SHORT_TEXT', [true, true]],
  ['DROPDOWN', [false, false]],
  ['DRAG_AND_DROP', [true]],
] as const)('the marks of a slot follow the answer kind %s', (kind, marks) => {
  // The slot is given its answer kind after an option has been added, so the marks seen here are
  // those that the change of kind sets.
  const question = withAnswerOptionType(addSlotOption(start('LABEL_AN_IMAGE'), 0), ANSWER_OPTION_TYPES[kind].id)
  expect(rowsOf(question)[0]?.activityOptions?.map(({ correct }) => correct)).toEqual(marks)
})

test('a way of answering that was only tried takes no choice from a dropdown', () => {
  const { DROPDOWN, SHORT_TEXT } = ANSWER_OPTION_TYPES
  const dropdown = withAnswerOptionType(addSlotOption(start('LABEL_AN_IMAGE'), 0), DROPDOWN.id)
  const marked = editRow(dropdown, 0, (slot) => markOnly(slot, 1))
  // The same object goes into both changes of kind: the first leaves there what the second needs
  // to bring back the dropdown's choices and its mark. Without it the last comparison couldn't
  // hold, as the tried kind keeps one option only.
  const last = {}
  const tried = withAnswerOptionType(marked, SHORT_TEXT.id, last)
  expect(rowsOf(tried)[0]?.activityOptions).toHaveLength(1)
  expect(rowsOf(withAnswerOptionType(tried, DROPDOWN.id, last))).toEqual(rowsOf(marked))
})

test('the assessment builder knows each scale of the bank by its kind', () => {
  for (const { id } of Object.values(LIKERT_SCALES)) {
    // The texts go out through the bank's option sets and come back through the builder's
    // `presetOf`, so a scale whose words differ between the two would show up here.
    const options = LikertOptionSets.getOptions(id).map((optionText) => newOption({ optionText }))
    expect(presetOf(withOptions({ id: '', optionSourceCode: { id } }, options))).toBe(id)
  }
  expect(() => LikertOptionSets.getOptions('x')).toThrow('unable to get likert options for "x"')
})

test.each([
  [['TRUE', 'false', 'dontknow'], 'true-false-dontknow'],
  [['Maybe', 'No'], 'yes-no'],
  [['yes', 'no', 'dontknow'], 'yes-know-dontknow'],
  [['true'], undefined],
])('the options %j are of the kind %s', (texts, kind) => {
  // The number of options and how they begin decide the kind: "Maybe" and "No" are two that don't
  // begin as true/false, hence `yes-no`, while a single option has no kind.
  expect(TrueFalseOptionSets.getQuestionSubType(texts.map((optionText) => newOption({ optionText })))).toBe(kind)
})
