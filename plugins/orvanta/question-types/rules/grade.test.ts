/*
 * Checks the verdict, the points and the score status that grade gives for an answer. Short
 * builders make the answers, and variants of the sample questions change a few options, often so
 * that two of them read alike. Tables then pass pairs of question and answer to grade: first those
 * that a key decides, then those that earn no points by themselves, then those that it must
 * refuse. The last tests count words and grade questions with thousands of long options.
 */
import { expect, test } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { type Answer, choosing, InvalidAnswer } from './Answer.ts'
import { grade } from './grade.ts'
import { changeOption, mapOptions, markOnly, withOptions } from './options.ts'
import { countWords } from './plainText.ts'
import { changeRow, mapRows } from './rows.ts'
import { SAMPLES as S } from './sampleQuestions.ts'

const chose = (...ids: string[]): Answer => ({ optionAnswers: ids.map((activityOptionId) => ({ activityOptionId })) })
const typed = (answer: string): Answer => ({ answer })
/**
 * The part before the slash is the row or slot, and the whole id is the option.
 */
const picked = (...ids: string[]): Answer => ({ answers: ids.map((id) => choosing(id.split('/')[0]!, id)) })
/**
 * The place in the list decides the slot, while the id keeps the slot it belongs to. So
 * 'slot2/Hill' given first lies in slot1, which is how labels get crossed.
 */
const placed = (...ids: string[]): Answer => ({ answers: ids.map((id, index) => choosing(`slot${index + 1}`, id)) })
/**
 * Fewer texts than slots leave the last slots without an answer.
 */
const filled = (...texts: string[]): Answer => ({
  answers: texts.map((answer, index) => ({ activityId: `slot${index + 1}`, answer })),
})
const sorted = (...names: string[]) => chose(...names.map((name) => `sort/${name}`))
/**
 * Only the first option changes; without a tolerance, the field is passed as undefined.
 */
const accepting = (question: Question, optionText: string, tolerance?: number) =>
  changeOption(question, 0, { optionText, tolerance })
const formula = (latex: string) => `<p><span class="mathquill-embedded-latex">${latex}</span></p>`

/**
 * Case sensitivity is set on a question with blanks, where it must not count: CAT and Sat still
 * earn all points.
 */
const strict = { ...S.typedBlanks, caseSensitiveScoring: true }
/**
 * The first two slots accept the same word, so their labels may change places.
 */
const twoThes = mapRows(S.draggedBlanks, (slot, index) => (index < 2 ? accepting(slot, 'the') : slot))
/**
 * The markup and the space at the end must not keep this from reading like the other Ant.
 */
const twoAnts = changeOption(S.sort, 2, { optionText: '<p>Ant </p>' })
/**
 * Without any text the options differ only in their pictures, so they must not pass for twins.
 */
const pictured = mapOptions(S.sort, ({ id }) => ({ optionText: '', metadata: { resourceUrl: `/${id}.png` } }))
const twoWhales = accepting(S.choice, '<p>Whale</p>')
/**
 * Options 3 and 2 now both read 2. With 4, either completes the set, but the two together still
 * lack the 4.
 */
const twoTwos = changeOption(S.several, 1, { optionText: '2' })
/**
 * Empty texts are equal too, yet they must not make a wrong option the twin of the correct one.
 */
const onlyLetters = mapOptions(S.choice, () => ({ optionText: '' }))
const twoCats = changeRow(S.dropdownBlanks, 0, changeOption(S.dropdownBlanks.activities![0]!, 1, { optionText: 'cat' }))
/**
 * Bern reads Paris in every row, so for France it is as good as Paris itself.
 */
const twoParises = mapRows(S.match, (row) => changeOption(row, 2, { optionText: 'Paris' }))

// Each row holds a name, a question, an answer, and the status and points expected. Most questions
// are worth 2 points, shared evenly among rows or slots: one right row of three earns 2/3, two
// right slots of three earn 4/3. The end of a tolerance needs care, because 0.4 - 0.3 is
// 0.10000000000000003 in floating point, which a bare comparison with 0.1 would turn down.
test.each<[string, Question, Answer, string, number]>([
  ['the correct option', S.choice, chose('choice/Whale'), 'CORRECT', 2],
  ['another option', S.choice, chose('choice/Shark'), 'INCORRECT', 0],
  ['no option', S.choice, {}, 'INCORRECT', 0],
  ['the twin of the correct option', twoWhales, chose('choice/Shark'), 'CORRECT', 2],
  ['another option where all have only their letters', onlyLetters, chose('choice/Shark'), 'INCORRECT', 0],
  ['the correct set with a twin', twoTwos, chose('several/3', 'several/4'), 'CORRECT', 2],
  ['two twins in the place of the set', twoTwos, chose('several/2', 'several/3'), 'INCORRECT', 0],
  ['the correct set in any order', S.several, chose('several/4', 'several/2'), 'CORRECT', 2],
  ['a part of the set', S.several, chose('several/2'), 'INCORRECT', 0],
  ['more than the set', S.several, chose('several/2', 'several/3', 'several/4'), 'INCORRECT', 0],
  [
    'true, whatever its own score',
    changeOption(S.trueFalse, 0, { correctOptionScore: 10 }),
    chose('trueFalse/true'),
    'CORRECT',
    2,
  ],
  ['a text, spaces and case aside', S.short, typed('  rOME '), 'CORRECT', 2],
  ['a text that earns less', S.short, typed('Roma'), 'PARTIALLY_CORRECT', 1],
  ['a text scored as a whole', { ...S.short, scoringOptionCode: undefined, score: 5 }, typed('Roma'), 'CORRECT', 5],
  ['a text in the wrong case', { ...S.short, caseSensitiveScoring: true }, typed('rome'), 'INCORRECT', 0],
  ['a text against markup', accepting(S.short, '<p>R&amp;D</p>'), typed('r&d'), 'CORRECT', 2],
  ['brackets that are no markup', accepting(S.short, '<p>a&lt;b&gt;c</p>'), typed('a<b>c'), 'CORRECT', 2],
  ['a composed letter', accepting(S.short, '<p>caf\u00e9&nbsp; noir</p>'), typed('cafe\u0301 noir'), 'CORRECT', 2],
  ['straight quotes for curly ones', accepting(S.short, 'It’s “it”'), typed('it\'s "it"'), 'CORRECT', 2],
  ['the end of a tolerance', accepting(S.number, '0.3', 0.1), typed('0.4'), 'CORRECT', 2],
  ['beyond a tolerance', accepting(S.number, '0.3', 0.1), typed('0.40001'), 'INCORRECT', 0],
  ['an exponent', accepting(S.number, '100'), typed('1e2'), 'CORRECT', 2],
  ['a lost sign', S.number, typed('2.5'), 'INCORRECT', 0],
  ['nothing is not zero', accepting(S.number, '0'), typed(''), 'INCORRECT', 0],
  ['braces around one sign', S.math, typed(formula('x ^ {2}')), 'CORRECT', 2],
  ['growing brackets', accepting(S.math, '(\\frac12)'), typed(formula('\\left(\\frac{1}{2}\\right)')), 'CORRECT', 2],
  ['a sum of which only a part is raised', accepting(S.math, 'x^2+3'), typed(formula('x^{2+3}')), 'INCORRECT', 0],
  ['arrows are no brackets', accepting(S.math, '\\leftarrow'), typed(formula('\\rightarrow')), 'INCORRECT', 0],
  ['a formula in another case', S.math, typed(formula('X^2')), 'INCORRECT', 0],
  ['no algebra', accepting(S.math, formula('\\frac{1}{2}')), typed('<p>0.5</p>'), 'INCORRECT', 0],
  ['the order', S.sort, sorted('Ant', 'Cat', 'Horse', 'Whale'), 'CORRECT', 2],
  ['two swapped', S.sort, sorted('Cat', 'Ant', 'Horse', 'Whale'), 'INCORRECT', 0],
  ['the start of the order', S.sort, sorted('Ant', 'Cat'), 'INCORRECT', 0],
  ['two swapped that read alike', twoAnts, sorted('Horse', 'Cat', 'Ant', 'Whale'), 'CORRECT', 2],
  ['two swapped pictures', pictured, sorted('Cat', 'Ant', 'Horse', 'Whale'), 'INCORRECT', 0],
  ['all rows', S.matrix, picked('Fern/Plant', 'Frog/Animal', 'Moss/Plant'), 'CORRECT', 2],
  ['a right, a wrong and an open row', S.matrix, picked('Fern/Plant', 'Frog/Plant'), 'PARTIALLY_CORRECT', 2 / 3],
  ['crossed matches', S.match, picked('France/Oslo', 'Norway/Paris'), 'INCORRECT', 0],
  ['the twin of a response', twoParises, picked('France/Bern', 'Norway/Oslo'), 'CORRECT', 2],
  ['a slot of a question that was once sensitive to case', strict, filled('CAT', 'Sat', 'mat'), 'CORRECT', 2],
  ['two of three typed slots', S.typedBlanks, filled('Kitten', 'sat', 'rug'), 'PARTIALLY_CORRECT', 4 / 3],
  ['one of two dropdowns', S.dropdownLabels, picked('slot1/Sun', 'slot2/Lake'), 'PARTIALLY_CORRECT', 1],
  ['the twin of a choice', twoCats, picked('slot1/cow', 'slot2/sat', 'slot3/mat'), 'CORRECT', 2],
  ['crossed labels', S.draggedLabels, placed('slot2/Hill', 'slot1/Sun'), 'INCORRECT', 0],
  ['crossed labels that read alike', twoThes, placed('slot2/sat', 'slot1/cat', 'slot3/mat'), 'CORRECT', 2],
])('%s', (_, question, answer, status, points) => {
  // Only the named fields are compared, but the points must match exactly, without rounding.
  expect(grade(question, answer)).toMatchObject({ status, points, scoreStatus: 'SCORED' })
})

// SCORABLE leaves the points open and still tells the maximum, even for an empty answer.
// NOT_SCORED has a maximum of 0, though an unscored question with a key still gets its verdict.
// One row without a key is enough to leave the whole matrix open.
test.each<[string, Question, Answer, string, string, number]>([
  ['an essay', S.essay, typed('<p>Cold.</p>'), 'ANSWERED', 'SCORABLE', 2],
  ['a card', S.creative, {}, 'ANSWERED', 'SCORABLE', 2],
  ['a choice without a key', markOnly(S.choice, -1), chose('choice/Whale'), 'ANSWERED', 'SCORABLE', 2],
  [
    'a text without a key',
    withOptions(S.short, [{ id: 'o', correct: true, correctOptionScore: 3 }]),
    typed(''),
    'ANSWERED',
    'SCORABLE',
    3,
  ],
  [
    'a row without a key',
    changeRow(S.matrix, 0, markOnly(S.matrix.activities![0]!, -1)),
    {},
    'ANSWERED',
    'SCORABLE',
    2,
  ],
  ['an opinion', S.scale, chose('scale/No'), 'ANSWERED', 'NOT_SCORED', 0],
  ['a word', S.wordSeed, typed('cat'), 'ANSWERED', 'NOT_SCORED', 0],
  [
    'an unscored question',
    { ...S.short, scoringOptionCode: SCORING_OPTIONS.UNSCORED },
    typed('Rome'),
    'CORRECT',
    'NOT_SCORED',
    0,
  ],
])('%s earns no points by itself', (_, question, answer, status, scoreStatus, maximum) => {
  expect(grade(question, answer)).toMatchObject({ status, scoreStatus, maximum, points: 0 })
})

test('each slot has its verdict', () => {
  const { parts } = grade(S.typedBlanks, filled('cat', 'stood'))
  // The third slot got no text, and it must still appear, as INCORRECT, in its place.
  expect(parts.map(({ activityId, status }) => `${activityId} ${status}`)).toEqual([
    'slot1 CORRECT',
    'slot2 INCORRECT',
    'slot3 INCORRECT',
  ])
})

// These answers don't fit their question: they name an option or row that it lacks, or give one
// twice. They must throw, since INCORRECT would pass them off as a real attempt.
test.each<[string, Question, Answer]>([
  ['a foreign option', S.choice, chose('several/2')],
  ['a foreign option on a scale', S.scale, chose('several/2')],
  ['an option twice', S.several, chose('several/2', 'several/2')],
  ['a row twice', S.matrix, picked('Fern/Plant', 'Fern/Animal')],
  ['a foreign row', S.matrix, picked('France/Paris')],
  ["another row's option", S.matrix, { answers: [choosing('Fern', 'Moss/Plant')] }],
  ['both columns of a row', S.matrix, { answers: [{ activityId: 'Fern', ...chose('Fern/Plant', 'Fern/Animal') }] }],
  ['a label twice', S.draggedLabels, placed('slot1/Sun', 'slot1/Sun')],
  ['an unknown type', { id: 'q', activityType: { id: 'hotspot' } }, typed('x')],
])('%s is refused', (_, question, answer) => {
  // The call is wrapped in a function so that expect can catch what it throws.
  expect(() => grade(question, answer)).toThrow(InvalidAnswer)
})

// Commas, semicolons, paragraphs and line breaks part words even without a space, but bold letters
// inside a word don't: fo<b>ur</b> is one.
test.each([
  ['<p>one, two;three</p>', 3],
  ['<p>one</p><p>two<br>three&nbsp; fo<b>ur</b>.</p>', 4],
  ['<p> </p>', 0],
])('%s has %i words', (html, count) => {
  expect(countWords(html)).toBe(count)
})

test('thousands of long accepted answers hold nobody up', () => {
  // Each text has 900 characters, which makes 1.35 million for one question.
  const accepted = Array.from({ length: 1500 }, (_, at) => ({
    id: `${at}`,
    optionText: '1,'.repeat(450),
    correct: true,
  }))
  // The same options are read once as plain texts and once as formulas.
  const questions = [S.short, S.math].map((question) => ({ ...question, activityOptions: accepted }))
  // Two questions with two answers each give four grades. The empty answer is there because it too
  // must not be slow.
  const grades = questions.flatMap((question) => [grade(question, {}), grade(question, typed('dog'))])
  expect(grades.map(({ status }) => status)).toEqual(Array(4).fill('INCORRECT'))
})

test('a hundred choices among thousands of long ones hold nobody up', () => {
  // All options share their first 2500 characters and differ only in the number behind, so a
  // comparison learns nothing before the end.
  const word = 'word '.repeat(500)
  const activityOptions = Array.from({ length: 1500 }, (_, at) => ({
    id: `${at}`,
    optionText: word + at,
    correct: true,
  }))
  // The last hundred are chosen. Comparing each of them with every option would take 150,000
  // comparisons of long texts.
  const { status } = grade({ ...S.several, activityOptions }, chose(...activityOptions.slice(-100).map(({ id }) => id)))
  // All 1500 options are correct, so a hundred of them are only a part of the set.
  expect(status).toBe('INCORRECT')
})
