// @vitest-environment jsdom
import { act, createRef } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { LearnerCardView } from '#lesson/stage/card/LearnerCardView.tsx'
import { root as texts } from '#strings/root.ts'
import { DefaultEditorStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { pretendLayout } from '#ui-kit/rich-text/core/testing.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { changeOption, mapOptions } from '../rules/options.ts'
import { SAMPLES as S } from '../rules/sampleQuestions.ts'
import { LearnerQuestionView, type LearnerQuestionViewProps } from './LearnerQuestionView.tsx'

// jsdom has no `matchMedia`. This one answers that no query matches, and as an `EventTarget` it
// accepts listeners.
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList

Object.assign(lang, texts)
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
pretendLayout()

/**
 * Holds one root at a time. A test that draws again unmounts the old one first, because `show`
 * overwrites the variable and `afterEach` reaches only the last.
 */
let root: Root

afterEach(() => {
  act(() => root.unmount())
  document.body.replaceChildren()
  // Some tests set the page language, which decides how numbers are read, so it must not leak into
  // the next test.
  document.documentElement.lang = ''
})

async function show(questionData: LearnerQuestionViewProps['questionData'], props?: Partial<LearnerQuestionViewProps>) {
  const view = createRef<LearnerQuestionView>()
  const onEnterDidPress = vi.fn()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  act(() => root.render(<LearnerQuestionView ref={view} {...{ questionData, onEnterDidPress }} {...props} />))
  await act(() => vi.dynamicImportSettled())
  // Gives what would be sent, without the two times that differ from run to run, or `false` when
  // there is nothing to send.
  const sent = () => {
    const response = view.current!.getResponse()
    const { responseTime: _, startTime: __, ...answer } = response ? response.data : ({} as never)
    return response && answer
  }
  return { view: view.current!, sent, onEnterDidPress }
}

const inputs = () => [...document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea')]
/**
 * Each press has an `act` of its own, so it meets the state that the press before it left.
 */
const press = (...places: number[]) => {
  for (const place of places) act(() => inputs()[place]!.click())
}
const write = (text: string, place = 0) => act(() => typeText(inputs()[place]!, text))
const enter = (place = 0) =>
  act(() => inputs()[place]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })))
/**
 * Builds the expected answer. The order of the ids matters, as `toEqual` compares lists place by
 * place.
 */
const chose = (...ids: string[]) => ({ optionAnswers: ids.map((activityOptionId) => ({ activityOptionId })) })

// The presses are places among the inputs. For 2, 1, 0, 1 the second press on place 1 takes that
// option back, which leaves places 2 and 0 in the order they were pressed: `several/4` before
// `several/2`. With one correct option a second press on the same place takes nothing back.
test.each([
  ['one correct option: the last press counts', S.choice, {}, [0, 1, 1], chose('choice/Whale')],
  ['several: presses toggle, in their order', S.several, {}, [2, 1, 0, 1], chose('several/4', 'several/2')],
  ['an emptied choice is no answer', S.several, {}, [0, 0], false],
  ['a poll takes one option', S.several, { questionMode: 'Poll' }, [0, 1], chose('several/3')],
  ['a copy without a count takes one', { ...S.several, isStudentCopy: true }, {}, [0, 1], chose('several/3')],
  ['a scale starts with nothing', S.scale, {}, [], false],
  [
    'a scale tells the place',
    S.scale,
    {},
    [2],
    { optionAnswers: [{ activityOptionId: 'scale/No', matchingContainerName: 2 }] },
  ],
  ['a preview takes nothing', S.choice, { mode: 'mode-preview' }, [0], false],
])('%s', async (_, question, props, presses, answer) => {
  const { sent } = await show(question, props)
  press(...presses)
  expect(sent()).toEqual(answer)
})

// With one correct option the pressed one must be the wrong one. In a set the verdict covers all
// choices together and doesn't tell which of them is wrong, so none is marked.
test.each([
  ['the wrong option is marked', S.choice, 1],
  ['no option of a wrong set is', S.several, 0],
])('%s', async (_, question, marks) => {
  await show(question, { showFeedback: true, isIncorrect: true })
  press(0)
  expect(document.querySelectorAll('[aria-label="Incorrect"]')).toHaveLength(marks)
})

test('a matrix can be sent with open rows, and names them all', async () => {
  const { sent } = await show(S.matrix)
  // The rows have two inputs each, so places 2 and 3 are both in the second row. The later press
  // replaces the earlier one, and the rows around it stay open with empty lists.
  press(3, 2)
  const answers = [{ optionAnswers: [] }, { activityId: 'Frog', ...chose('Frog/Animal') }, { optionAnswers: [] }]
  expect(sent()).toMatchObject({ activityId: 'matrix', answers })
})

test('the options of a poll that have no text show their letters', async () => {
  await show({ ...mapOptions(S.choice, () => ({ optionText: '' })), instructions: '' }, { questionMode: 'Poll' })
  expect([...document.querySelectorAll('.ov-answer')].map(({ textContent }) => textContent)).toEqual(['A', 'B', 'C'])
})

test('a text over its limit is kept but not sent, and Enter sends each answer once', async () => {
  const onAnswerChange = vi.fn()
  const { view, sent, onEnterDidPress } = await show({ ...S.wordSeed, maxLength: 3 }, { onAnswerChange })
  // Four letters against a limit of three: the first argument of `onAnswerChange` is `false`, the
  // answer is still passed along, and the count shows 3 - 4 = -1.
  write('mice')
  enter()
  expect([sent(), onAnswerChange.mock.lastCall]).toEqual([false, [false, { data: { answer: 'mice' } }]])
  expect(document.body.textContent).toContain('Characters remaining: -1')
  write('cat')
  enter()
  // Enter has sent `cat` once by now. With sending disabled the next Enter must add no call,
  // although the answer itself can still be read.
  view.disableSubmit()
  enter()
  expect([sent(), onEnterDidPress.mock.calls.length]).toEqual([{ answer: 'cat' }, 1])
  act(() => view.clearAnswer())
  // `force` gives an envelope even after clearing, and it holds nothing but the two times.
  expect([inputs()[0]!.value, Object.keys(view.getResponse(true).data)]).toEqual(['', ['responseTime', 'startTime']])
})

// German groups thousands with a dot, so `1.414` becomes 1414, while French keeps it as a decimal;
// in both cases the typed text goes along. In `1.5e2` a single digit follows the dot, which can't
// be a group, so it is read as a decimal in German too. A unit or an unfinished exponent gives no
// answer at all.
test.each([
  ['de', '-2,5', '-2,5', { answer: '-2.5' }],
  ['de', '1.5e2', '1.5e2', { answer: '1.5e2' }],
  ['de', '1.414', '1.414', { answer: '1414', typed: '1.414' }],
  ['fr', '1.414', '1.414', { answer: '1.414', typed: '1.414' }],
  ['en', '3·10^8', '3·10^8', { answer: '3e8' }],
  ['en', '1,5', '1,5', { answer: '1.5' }],
  ['en', '12 cm', '12 cm', false],
  ['en', '1e', '1e', false],
  ['ar', '-٢٫٥', '-٢٫٥', { answer: '-2.5' }],
])('a number in %s: "%s"', async (language, typed, shown, answer) => {
  document.documentElement.lang = language
  const { sent } = await show(S.number)
  write(typed)
  expect([inputs()[0]!.value, sent()]).toEqual([shown, answer])
})

test('how a number is read stands below the answer while it is given, in every field that takes one', async () => {
  document.documentElement.lang = 'de'
  for (const question of [S.number, S.short, S.typedBlanks, S.typedLabels]) {
    await show(question)
    write('1.414')
    expect(document.querySelector('fieldset')!.textContent).toContain('1.414 = 1414')
    act(() => root.unmount())
  }
  // A formula takes its answer as markup, and the number inside the paragraph must be explained
  // just the same.
  await show(S.math, { currentAnswer: '<p>1.414</p>' })
  expect(document.querySelector('fieldset')!.textContent).toContain('1.414 = 1414')
  act(() => root.unmount())
  // With input disabled nobody can correct the reading any more, so the note is left out.
  await show(S.short, { currentAnswer: '1.414', inputEnabled: false })
  expect(document.body.textContent).not.toContain('=')
  act(() => root.unmount())
  // A kept number is stored with a decimal point and shown in German with a comma. It was not
  // typed in this form, so no note appears and 2.345 must not turn into 2345.
  await show(S.number, { currentAnswer: '2.345' })
  expect([inputs()[0]!.value, document.body.textContent]).toEqual(['2,345', expect.not.stringContaining('=')])
})

test('blanks are complete with the last letter, spaces fill none, and Enter leads to the next', async () => {
  const { sent } = await show(S.typedBlanks)
  write('cat')
  enter()
  expect(document.activeElement).toBe(inputs()[1])
  // The first blank is emptied again, so Enter in the last one has an open blank to go round to.
  write('')
  write('mat', 2)
  enter(2)
  expect(document.activeElement).toBe(inputs()[0])
  // The third blank gets a single space, which doesn't count as filled, so the whole answer is
  // held back until a letter is written there.
  for (const [place, text] of ['cat', 'sat', ' '].entries()) write(text, place)
  expect(sent()).toBe(false)
  write('m', 2)
  expect(sent()).toMatchObject({
    answers: [{ answer: 'cat' }, { answer: 'sat' }, { activityId: 'slot3', answer: 'm' }],
  })
})

test('a kept answer can be sent at once; a graded one only shows', async () => {
  // Counts the calls for an answer that was there from the start: drawing it must report it
  // exactly once.
  const onResponseSet = vi.fn()
  expect((await show(S.short, { currentAnswer: 'Rome', onResponseSet })).sent()).toEqual({ answer: 'Rome' })
  expect(onResponseSet).toHaveBeenCalledOnce()
  act(() => root.unmount())
  // The answer arrives as feedback for the second slot. It fills that field, but nothing is left
  // to send.
  const { sent } = await show({
    ...S.typedLabels,
    feedBack: { answerFeedBacks: [{ activityId: 'slot2', answer: 'Hill' }] },
  })
  expect([inputs().map(({ value }) => value), sent()]).toEqual([['', 'Hill'], false])
})

test('a formula is one line, which Enter sends, and a phone makes no X of its x', async () => {
  const { onEnterDidPress } = await show(S.math, { currentAnswer: 'x' })
  const field = document.querySelector('[role="textbox"]')!
  act(() => void field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 13, bubbles: true })))
  // A single child shows that Enter hasn't split the formula into a second paragraph.
  expect([field.getAttribute('autocapitalize'), field.childElementCount]).toEqual(['off', 1])
  expect(onEnterDidPress).toHaveBeenCalledOnce()
})

test('a card that takes the place of a drawing keeps its large letters, and the next page the usual ones', async () => {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  // Takes the stub away again even if an expectation fails, so the other tests run without it.
  onTestFinished(() => void vi.unstubAllGlobals())
  await show(S.creative)
  // The card replaces the drawing in the same root, so the cleanup of the one meets the setup of
  // the other. The size must be 44 after that, and return to 36 only when nothing is drawn any
  // more. It is read after each drawing because the style object is shared and changes.
  const sizes = [<LearnerCardView key="sent" isShared questionData={{ card: { id: 'sent' } }} />, null].map((next) => {
    act(() => root.render(next))
    return DefaultEditorStyle['font-size']
  })
  expect(sizes).toEqual([44, 36])
})

test('an essay over its limit says so', async () => {
  const { sent } = await show({ ...S.essay, maxLength: 2 }, { currentAnswer: '<p>one two</p><p>three</p>' })
  // The `false` shows that the essay is held back as well, beyond the warning.
  expect([document.querySelector('.char-count-warning')?.textContent, sent()]).toEqual(['Your text is too long', false])
})

test('markup in an option runs nothing', async () => {
  await show(changeOption(S.choice, 0, { optionText: 'Shark<script>x()</script><img src="x" onerror="x()">' }))
  // Looks for the elements and not for their effect, since a script might fail to run here for
  // other reasons.
  expect(document.querySelector('script, [onerror]')).toBeNull()
})

test('a passage opens and closes, and an unknown type says that it is one', async () => {
  const passage = { id: 'p', title: 'Leaves', passageText: '<p>Once</p>' }
  await show({ id: 'q', activityType: { id: 'hotspot' }, passage })
  // The title, the passage and the message follow each other without spaces, because `textContent`
  // joins them as they stand.
  expect(document.body.textContent).toBe("LeavesOnceThis type of question can't be shown here.")
  // The first button on the page belongs to the passage, which is open at the start and closes
  // with this press.
  act(() => document.querySelector('button')!.click())
  expect(document.body.textContent).not.toContain('Once')
})
