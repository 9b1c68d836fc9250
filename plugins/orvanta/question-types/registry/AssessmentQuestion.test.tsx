// @vitest-environment jsdom
import { act, useState } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, describe, expect, test, vi } from 'vitest'
import type { Question } from '#assessment/model/Question.ts'
import { ActivityController } from '#assessment/services/ActivityController.ts'
import { QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { root as texts } from '#strings/root.ts'
import { pretendLayout } from '#ui-kit/rich-text/core/testing.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { readBlanks } from '../rules/blanks.ts'
import { maxPoints } from '../rules/maxPoints.ts'
import { changeOption, markOnly, optionsOf, removeOption } from '../rules/options.ts'
import { changeRow, mapRows, matchOf, rowsOf, setMatch } from '../rules/rows.ts'
import { SAMPLES as S } from '../rules/sampleQuestions.ts'
import type { AssessmentQuestionProps } from './AssessmentQuestion.tsx'
import { AssessmentQuestionsTab } from './AssessmentQuestionsTab.tsx'
import { createAssessmentQuestion } from './QuestionTypeRegistry.tsx'
import { QuestionViewModel } from './QuestionViewModel.ts'

// The components read their texts from the shared `lang` object, so it is filled before anything
// is drawn.
Object.assign(lang, texts)
/**
 * jsdom has no `ResizeObserver`. This one accepts the calls and reports no size.
 */
class ResizeObserver {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// React looks for this flag before it lets `act` flush updates without a warning. `CSS.escape`
// returns its text unchanged here, which does only for names that need no escaping.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true, ResizeObserver, CSS: { escape: String } })
pretendLayout()

const EDIT = { mode: 'edit' }
const PAPER = { showAnswerable: true }
const ANSWER_SHEET = { showAnswerable: true, showAnswerKeys: true }

const roots: Root[] = []

afterEach(() => {
  act(() => {
    // `splice(0)` hands over the roots and empties the list in one step, so a later test can't
    // unmount them a second time.
    for (const root of roots.splice(0)) root.unmount()
  })
  document.body.replaceChildren()
})

/**
 * Draws a question under an owner that keeps it. `reported` is the very array that the owner
 * pushes to, so it goes on filling after this function has returned, and a test reads the newest
 * record with `at(-1)`.
 */
async function show(first: Question, props: Partial<AssessmentQuestionProps> = {}) {
  const reported: Question[] = []
  const View = createAssessmentQuestion(first.activityType?.id)
  const holder = document.body.appendChild(document.createElement('div'))
  roots.push(createRoot(holder))
  act(() => roots.at(-1)!.render(<Owner {...{ View, first, props, reported }} />))
  // Waits for pending dynamic imports, inside `act` so that what they draw is in the document
  // before a test looks for it.
  await act(() => vi.dynamicImportSettled())
  return { holder, reported }
}

interface OwnerProps {
  View: ReturnType<typeof createAssessmentQuestion>
  first: Question
  props: Partial<AssessmentQuestionProps>
  reported: Question[]
}

/**
 * Hands each reported record back as the new question. Without this a second press would act on
 * the first state again, since the component leaves it to its owner to keep the question.
 */
function Owner({ View, first, props, reported }: OwnerProps) {
  const [questionData, setQuestion] = useState(first)
  const handleChange = (changed: Question) => {
    reported.push(changed)
    setQuestion(changed)
  }
  return <View {...props} question={{ questionData }} onChange={handleChange} />
}

/**
 * Finds the first button or input by its `aria-label`, else its `title`, else the text of its
 * label or its own. In spite of the `!` the result can be `undefined`, and some tests use that to
 * show that a control is gone.
 */
function control(name: string): HTMLInputElement {
  const nameOf = (each: Element) =>
    each.getAttribute('aria-label') || each.getAttribute('title') || (each.closest('label') ?? each).textContent
  return [...document.querySelectorAll<HTMLInputElement>('button, input')].find((each) => nameOf(each) === name)!
}

const press = (name: string) => act(() => control(name).click())
const textsIn = (holder: Element, selector: string) =>
  [...holder.querySelectorAll(selector)].map((each) => each.textContent)

describe('the open question', () => {
  test('whoever types in a new question goes on when saving gives it its id', async () => {
    const View = createAssessmentQuestion(S.choice.activityType?.id)
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    roots.push(root)
    const draw = (id: string) =>
      act(() => root.render(<View {...EDIT} question={{ questionData: { ...S.choice, id } }} />))
    draw('new')
    await act(() => vi.dynamicImportSettled())
    // The element is held across the change of id from `new` to `stored`. If the editor were built
    // anew, this one would have left the document, and the typist's focus with it.
    const field = document.querySelector('.ProseMirror')
    draw('stored')
    expect(field?.isConnected).toBe(true)
  })

  test.each(Object.values(S))('$id: drawing changes and reports nothing', async (question) => {
    // The copy is taken before drawing. Comparing the question only with itself would hide a
    // change made in place.
    const before = structuredClone(question)
    const { holder, reported } = await show(question, { ...EDIT, showFaults: true })
    expect([question, reported, textsIn(holder, '.error')]).toEqual([before, [], []])
  })

  test('options are marked, moved, added and deleted within their limits', async () => {
    const { reported } = await show(S.choice, EDIT)
    // C (Trout) is marked. The two presses on the grips swap A (Shark) with C, which gives Trout,
    // Whale, Shark, so that deleting B takes Whale away and the mark has moved along with Trout.
    for (const name of ['Option C is correct', 'Move Option A', 'Move Option C', 'Delete Option B']) press(name)
    const shown = optionsOf(reported.at(-1)).map((each) => [each.displaySeqNumber, each.optionText, each.correct])
    expect(shown).toEqual([
      [1, 'Trout', true],
      [2, 'Shark', false],
    ])
    // Two options are the fewest allowed, so neither can be deleted now.
    expect(control('Delete Option A')).toBeUndefined()
    // Four presses bring the two options to six, where the button to add more goes away.
    for (let count = 2; count < 6; count++) press('Add Option')
    expect(control('Add Option')).toBeUndefined()
  })

  test('an arrow moves an option that was picked up, and the next press puts it down', async () => {
    const { reported } = await show(S.sort, EDIT)
    control('Move Option 1').focus()
    press('Move Option 1')
    // Two rounds, one for each letter. The key goes to whatever holds the focus at that moment, so
    // the focus has to stay with the moved option: Ant passes Cat, then Horse, and ends third.
    for (const _ of 'ab') {
      const arrow = new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true })
      act(() => void document.activeElement!.dispatchEvent(arrow))
    }
    act(() => (document.activeElement as HTMLElement).click())
    expect(document.querySelectorAll('.ov-grip[aria-pressed=true]')).toHaveLength(0)
    expect(optionsOf(reported.at(-1)!).map(({ optionText }) => optionText)).toEqual(['Cat', 'Horse', 'Ant', 'Whale'])
  })

  test('a question that its bank does not score shows no points, and is worth those that it gets here', async () => {
    const { reported } = await show({ ...S.choice, scoringOptionCode: SCORING_OPTIONS.UNSCORED }, EDIT)
    // The unscored code makes the field show 0. One press upwards must then yield a record that
    // `maxPoints` counts as 1, so the code can't stay as it was.
    expect(control(texts.assessmentQuestionHeader.scoreLabel).value).toBe('0')
    press(texts.core.numberInput.more)
    expect(maxPoints(reported.at(-1)!)).toBe(1)
  })

  test('a fault shows at its field, until it is mended', async () => {
    // Two faults at once: `markOnly` with -1 leaves no option marked, and the option at index 1
    // loses its text. Marking A further down mends the first of these, and the missing text must
    // still be shown.
    const faulty = changeOption(markOnly(removeOption(S.choice, 2), -1), 1, { optionText: '' })
    const { holder } = await show(faulty, { ...EDIT, showFaults: true })
    expect(textsIn(holder, 'li:nth-child(2) .error, ol ~ .error')).toEqual([
      'Enter a text.',
      'Mark the correct answer.',
    ])
    press('Option A is correct')
    expect(textsIn(holder, '.error')).toEqual(['Enter a text.'])
  })

  test('a refused question shows the slot that is at fault', async () => {
    // Index 2 is the third slot, which is shown as blank c. Its legend is the only one expected,
    // so the slot at fault has to be opened without a press.
    const faulty = changeRow(S.dropdownBlanks, 2, markOnly(rowsOf(S.dropdownBlanks)[2]!, -1))
    const { holder } = await show(faulty, { ...EDIT, showFaults: true })
    expect(textsIn(holder, 'legend, .error')).toEqual(['Blank c', 'Mark the correct answer.'])
  })

  test("a blank's first option is its text", async () => {
    const { holder, reported } = await show(S.typedBlanks, EDIT)
    // The field is emptied first, so the blank has to survive having no text. The `<` shows
    // whether typed text is kept as text in the instructions, where markup would swallow it.
    for (const text of ['', 'a<b']) act(() => typeText(control('Option 1'), text))
    expect(readBlanks(reported.at(-1)?.instructions).map(({ text }) => text)).toEqual(['a<b', 'sat', 'mat'])
    expect([textsIn(holder, '.ov-blank-view')[0], control('Option 1').value]).toEqual(['a a<b', 'a<b'])
  })

  test('a tolerance can be typed through its zeros', async () => {
    const { reported } = await show(S.number, EDIT)
    // These are the steps of typing 0.05. As numbers `0.` and `0.0` equal 0, so a field that wrote
    // its number back after each key would drop what was typed and 0.05 could not be reached.
    for (const text of ['', '0', '0.', '0.0', '0.05']) {
      act(() => typeText(control('Tolerance for Answer 1'), text))
      expect(control('Tolerance for Answer 1').value).toBe(text)
    }
    expect(optionsOf(reported.at(-1))[0]).toMatchObject({ optionText: '-2.5', tolerance: 0.05 })
  })

  test('a Math question becomes a Number question only after asking', async () => {
    const onQuestionTypeChange = vi.fn()
    await show(S.math, { ...EDIT, onQuestionTypeChange })
    // The first query is answered with No and must change nothing. Only the second, answered with
    // Yes, leads to a call, hence the single entry expected below.
    for (const name of ['Number Tolerance', 'No', 'Number Tolerance', 'Yes']) press(name)
    await vi.waitFor(() => expect(onQuestionTypeChange.mock.calls).toEqual([[{ id: QUESTION_TYPES.NUMBER.id }]]))
  })

  test('multiple matches are given up only after a warning', async () => {
    // Row B gets index 1, the match that row A has already. After Yes the first row keeps it and
    // the second falls back to -1, which means no match.
    const { reported } = await show(setMatch(S.match, 1, 1), EDIT)
    press('Allow multiple matches')
    // Nothing may be reported while the warning is still open.
    expect(reported).toEqual([])
    press('Yes')
    expect([rowsOf(reported[0]!).map(matchOf), control('Allow multiple matches').checked]).toEqual([[1, -1], false])
  })

  test("the lesson's card is taken and given back", async () => {
    // The first press stores the card as JSON in the first option and the second takes it out
    // again, so two records are expected.
    const { reported } = await show(S.creative, { ...EDIT, isLBA: true, cardData: { id: 'card' } })
    press('Use Current Card')
    press('Use Current Card')
    expect(reported.map((each) => optionsOf(each)[0]?.cardJson)).toEqual(['{"id":"card"}', undefined])
  })

  test.each([S.choice, S.trueFalse, S.sort, S.number, S.matrix, S.match, S.dropdownBlanks, S.typedLabels])(
    '$id, protected: only its feedback can be changed',
    async (question) => {
      const { holder } = await show({ ...question, isProtected: true, showFeedback: true }, EDIT)
      // `usable` selects whatever could still take input, and `harmless` the feedback, the footer
      // and the parts that are only looked at. Nothing may remain once the second is taken from
      // the first.
      const usable = ':is(input, button):not(:disabled, [readonly], [tabindex="-1"]), [contenteditable="true"]'
      const harmless = '.feedback-text-input, .ovab-question-footer *, .ov-blank-view, .ov-label-marker'
      expect([...holder.querySelectorAll(usable)].filter((each) => !each.matches(harmless))).toEqual([])
      // The empty list above would also pass if nothing had been drawn. An enabled feedback field
      // shows that the question is there.
      expect(holder.querySelector('.feedback-text-input:enabled')).not.toBeNull()
    },
  )
})

describe('read-only', () => {
  // Whatever could give the key away: marked or checked options, and the bold answers in answer
  // spaces and labels.
  const MARKS = '.mod-correct, .mod-picked, :checked, .ov-answer-space b, .ov-label b'

  test.each([
    S.choice,
    S.trueFalse,
    S.sort,
    S.short,
    S.number,
    S.matrix,
    S.match,
    S.typedBlanks,
    S.dropdownBlanks,
    S.draggedBlanks,
    S.typedLabels,
    S.dropdownLabels,
    S.draggedLabels,
  ])('$id: only the answer sheet marks the key, and both sheets have one order', async (question) => {
    const [paper, answers] = [(await show(question, PAPER)).holder, (await show(question, ANSWER_SHEET)).holder]
    // The paper must have no mark and the answer sheet at least one. The second half shows that
    // the selector does find marks for this type.
    expect([textsIn(paper, MARKS), answers.querySelector(MARKS) !== null]).toEqual([[], true])
    expect(textsIn(paper, '.ov-blank-view').join()).not.toMatch(/cat|sat|mat/)
    const choices = '.ov-option-text, .ov-label .ov-rich-text'
    // The two sheets are drawn separately, so a shuffle has to come out the same each time, or the
    // letters of the key would not fit the paper. Types without such texts skip the check.
    if (textsIn(paper, choices).length > 0) expect(textsIn(answers, choices)).toEqual(textsIn(paper, choices))
  })

  test('the key of a sort names the letters of the shuffled sheet', async () => {
    const { holder } = await show(S.sort, ANSWER_SHEET)
    const shown = textsIn(holder, '.ov-option-text')
    const key = textsIn(holder, '.ov-answer-space b')[0]!.split(', ')
    // If the sheet happened to be in the right order, the key would read a, b, c, d and the next
    // check would prove nothing.
    expect(shown).not.toEqual(['Ant', 'Cat', 'Horse', 'Whale'])
    // `indexOf` turns a letter into its place on the sheet: c gives 2, the third text shown. Read
    // in the order of the key, the texts must come out sorted.
    expect(key.map((letter) => shown['abcd'.indexOf(letter)])).toEqual(['Ant', 'Cat', 'Horse', 'Whale'])
  })

  test('the key alone keeps its letter', async () => {
    const { holder } = await show(S.choice, { showAnswerKeys: true, hideNonAnswerKeys: true })
    // Whale is the second option. It stands alone here but keeps its B, so that it can be compared
    // with the printed questions.
    expect(textsIn(holder, 'li')).toEqual(['BWhale'])
  })

  test("a bank's questions are listed, after a failure too", async () => {
    // Keeps the expected warning about the failed load out of the test output.
    vi.spyOn(ErrorLog, 'warn').mockImplementation(() => {})
    // The first call fails and later ones succeed, so the questions can only come from pressing
    // the retry button.
    vi.spyOn(ActivityController, 'findBySource')
      .mockRejectedValueOnce(new Error('offline'))
      .mockResolvedValue({ data: [S.essay, S.choice] })
    const tab = new AssessmentQuestionsTab()
    await act(async () => void tab.render(document.body))
    await act(() => tab.load({ id: 'bank' }))
    await act(async () => control('Try again').click())
    await act(() => vi.dynamicImportSettled())
    expect(textsIn(document.body, '.ov-question-text')).toEqual(['Why do leaves fall?', 'Which is a mammal?'])
    // The tab isn't in `roots`, so `afterEach` would not take it down.
    act(() => void tab.destroy())
  })
})

// Options are named by letters and matches by pairs. A tolerance is added for a number but not for
// a formula, a `correctAnswer` on the record of a sort is used as it stands, and a slot without a
// correct option leaves its place after the equals sign empty.
test.each([
  [S.several, 'A, C'],
  [S.trueFalse, 'True'],
  [changeOption(S.number, 0, { tolerance: 0.5 }), '-2.5 ± 0.5'],
  [changeOption(S.math, 0, { tolerance: 0.5 }), 'x^2'],
  [{ ...S.sort, correctAnswer: 'ABCD' }, 'ABCD'],
  [S.match, 'A = 2, B = 1'],
  [mapRows(S.typedBlanks, (slot, index) => (index ? markOnly(slot, -1) : slot)), '1 = cat, kitten, 2 = , 3 = '],
  [S.essay, ''],
])('the expected answers of $id', (question, expected) => {
  expect(QuestionViewModel(question).expectedAnswers()).toBe(expected)
})
