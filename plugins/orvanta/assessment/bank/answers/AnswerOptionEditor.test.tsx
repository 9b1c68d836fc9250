// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { pretendLayout } from '#ui-kit/rich-text/core/testing.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { AnswerOptionEditor, type AnswerOptionEditorProps } from './AnswerOptionEditor.tsx'

Object.assign(lang, root)
// React warns about each act() unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
pretendLayout()

/**
 * The fake clock starts before the first drawing, so that timers set while mounting obey the test
 * too, and it ends after unmounting, so that the cleanup still meets the timers it knows.
 * drawAgain passes the text from the start, like an owner that hasn't taken up a change yet.
 */
function show(optionText: string, more: Partial<AnswerOptionEditorProps> = {}) {
  const onOptionChange = vi.fn()
  const row = () => (
    <AnswerOptionEditor
      item={{ id: '' }}
      name="Option A"
      option={{ id: '', optionText }}
      {...{ onOptionChange, ...more }}
    />
  )
  const page = createRoot(document.body.appendChild(document.createElement('ul')))
  const drawAgain = () => act(() => page.render(row()))
  vi.useFakeTimers()
  drawAgain()
  onTestFinished(() => {
    act(() => page.unmount())
    vi.useRealTimers()
  })
  return { onOptionChange, drawAgain }
}

/**
 * Searches anew at each call, because the element behind a label can be replaced by another.
 */
const field = (name = 'Option A') => document.querySelector<HTMLInputElement>(`[aria-label="${name}"]`)!
const type = (value: string, name?: string) => act(() => typeText(field(name), value))
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds))

test('text and feedback are each reported once after a pause, and the owner’s older text replaces neither', async () => {
  const { onOptionChange, drawAgain } = show('', { showFeedback: true })
  // Each wait is shorter than the pause that triggers a report, and each text starts that pause
  // again. So nothing has been reported after 900 milliseconds of typing.
  for (const text of ['x', 'x<', 'x<y']) {
    type(text)
    await wait(300)
  }
  const feedback = 'Feedback for Option A'
  type('If a<b, b>a', feedback)
  drawAgain()
  expect([field().value, field(feedback).value, onOptionChange.mock.calls]).toEqual(['x<y', 'If a<b, b>a', []])
  await wait(400)
  // Both fields report the typed characters as HTML, so '<' arrives as '&lt;'.
  expect(onOptionChange.mock.calls).toEqual([[{ optionText: 'x&lt;y' }], [{ feedback: 'If a&lt;b, b&gt;a' }]])
})

test('the plain stand-in shows no markup, and hands what was typed and the focus to the editor', async () => {
  show('<p>Wha</p>', { ckeType: 'optionEditor' })
  expect(field().value).toBe('Wha')
  act(() => field().focus())
  await wait(300)
  type('Whale')
  await wait(200)
  await wait(0)
  // The DIV shows that the editor has replaced the input. It has the same label, the last text and
  // the focus.
  expect([field().tagName, field().textContent, document.activeElement]).toEqual(['DIV', 'Whale', field()])
})

test('the stand-in takes no typing that would lose a picture', () => {
  show('<p>See <img src="a.png"></p>', { ckeType: 'optionEditor' })
  expect(field().readOnly).toBe(true)
})
