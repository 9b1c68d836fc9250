// @vitest-environment jsdom
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root as texts } from '#strings/root.ts'
import { ConfirmWindow } from './ConfirmWindow.tsx'
import { MessageWindow } from './MessageWindow.tsx'
import { PromptablePanel } from './PromptablePanel.tsx'
import { PromptableWrapper } from './PromptableWrapper.tsx'

// The tests find buttons by their English words, so the texts have to be in lang before a window
// is drawn.
Object.assign(lang, texts)
// What this page lacks.
Object.assign(globalThis, { CSS: { escape: String } })

const buttons = () => [...document.querySelectorAll<HTMLButtonElement>('[role=alertdialog] .button')]
/**
 * Takes the first match among all open questions and does nothing without one, so a wrong name
 * shows only in a later expectation.
 */
const press = (text: string) =>
  buttons()
    .find((button) => button.textContent === text)
    ?.click()
/** Counted in turns, as a busy machine may spend any time on one. */
async function settled() {
  // A timeout in each turn lets promises and timers that are due run before the next, so chains of
  // several steps can finish.
  for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve))
}

function pressEnter() {
  sendKey('keydown', 'Enter')
  sendKey('keyup', 'Enter')
}

function sendKey(type: 'keydown' | 'keyup', key: string, repeat = false) {
  // The last question in the document gets the key, or the body when none is open.
  const target = [...document.querySelectorAll('[role=alertdialog]')].at(-1) ?? document.body
  // Without cancelable, defaultPrevented would stay false whatever a handler does.
  const event = new KeyboardEvent(type, { key, repeat, bubbles: true, cancelable: true })
  target.dispatchEvent(event)
  return event
}

beforeEach(async () => {
  // The browser reports a new hash later. Without the wait, a question opened by the test could
  // take this change for leaving the page.
  location.hash = '#!/start'
  await settled()
})

// Cancel appears with either a handler or a text of its own; No and Yes are there without options.
test.each([
  [{}, ['No', 'Yes']],
  [{ cancel: () => {} }, ['Cancel', 'No', 'Yes']],
  [{ yesText: 'End', cancelText: 'Back' }, ['Back', 'No', 'End']],
])('the buttons of %o are %j', async (options, names) => {
  const { close, closed } = ConfirmWindow.show({ msg: 'End the session?', ...options })
  await settled()
  expect(buttons().map((button) => button.textContent)).toEqual(names)
  close()
  // Buttons are looked up in the whole document, so a question left open would disturb the next
  // test.
  await closed
})

// Leaving the page answers No even though a cancel handler is given.
test.each([
  ['Yes', () => press('Yes'), 'yes'],
  ['Cancel', () => press('Cancel'), 'cancel'],
  ['Enter', pressEnter, 'yes'],
  ['another page', () => (location.hash = '#!/drive'), 'no'],
])('%s gives one answer', async (_, answer, expected) => {
  const given: string[] = []
  const note = (name: string) => () => void given.push(name)
  const { closed } = ConfirmWindow.show({
    defaultAction: 'yes',
    yes: note('yes'),
    no: note('no'),
    cancel: note('cancel'),
  })
  await settled()
  answer()
  await closed
  // Compares the whole list, so a second answer would fail as well as a wrong one.
  expect(given).toEqual([expected])
})

test('the press of Enter that opened a question doesn’t answer it', async () => {
  const yes = vi.fn()
  const { close, closed } = ConfirmWindow.show({ defaultAction: 'yes', yes })
  await settled()
  // A repeated keydown stands for a key still held since before the question opened. It must be
  // prevented, or the browser could press a focused button.
  expect(sendKey('keydown', 'Enter', true).defaultPrevented).toBe(true)
  sendKey('keyup', 'Enter')
  await settled()
  // Two buttons mean that the question is still open, and the empty list that yes was not called.
  expect([buttons().length, yes.mock.calls]).toEqual([2, []])
  close()
  await closed
})

test('leaving the page answers No to all questions, the newest first; a selection in the address doesn’t', async () => {
  const answers: string[] = []
  const questions = ['first', 'second', 'third'].map((name) => ConfirmWindow.show({ no: () => answers.push(name) }))
  // The hash changes here but its route does not, so the questions stay open.
  location.hash = '#!/start/item=7'
  await settled()
  expect(answers).toEqual([])
  location.hash = '#!/drive'
  await Promise.all(questions.map(({ closed }) => closed))
  expect(answers).toEqual(['third', 'second', 'first'])
})

test('a notice is closed in the language of the page', async () => {
  // lang is shared by all tests in the file, so the old texts are kept here and put back at the
  // end.
  const { elementModal } = lang
  Object.assign(lang, { elementModal: { ...elementModal, closeLabel: 'Fermer' } })
  const notice = new MessageWindow({ msg: 'We have sent you a message.' })
  notice.open()
  await settled()
  expect(document.querySelector('[role=dialog] footer')?.textContent).toBe('Fermer')
  notice.destroy()
  Object.assign(lang, { elementModal })
})

test('a changed panel asks before it goes, as often as it is left', async () => {
  const panel = new PromptablePanel()
  const onDispose = vi.fn()
  panel.bind('dispose', onDispose)
  // Each round blurs and cancels the panel, yet finds one question only. No and Enter both keep
  // the panel, and the second round shows that a refusal doesn't stop it from asking again.
  for (const leave of [() => press('No'), pressEnter]) {
    expect(panel.onBlur()).toBe(true)
    panel.cancelItemClick()
    await settled()
    expect(document.querySelectorAll('[role=alertdialog]')).toHaveLength(1)
    leave()
    await settled()
  }
  expect(onDispose).not.toHaveBeenCalled()
  panel.onBlur()
  await settled()
  press('Yes')
  await settled()
  expect(onDispose).toHaveBeenCalledOnce()
  // A clean panel asks nothing: onBlur returns false and disposes at once, which makes the second
  // call.
  vi.spyOn(panel, 'isDirty').mockReturnValue(false)
  expect(panel.onBlur()).toBe(false)
  expect(onDispose).toHaveBeenCalledTimes(2)
})

test('a newer screen holds a panel until it is done', async () => {
  class Panel extends PromptablePanel {
    override _tplContent() {
      return 'Title of the lesson'
    }
  }
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  const [panel, onClose] = [new Panel(), vi.fn()]
  root.render(<PromptableWrapper panel={panel} onClose={onClose} />)
  await vi.waitFor(() => expect(page.textContent).toBe('Title of the lesson'))
  panel.close()
  // Checked without waiting: close has to drop the view and tell the owner before it returns.
  expect([panel.view, onClose.mock.lastCall]).toEqual([undefined, [expect.any(PromptableWrapper)]])
  // Unmounting after close must not tell the owner a second time.
  root.render(null)
  await settled()
  expect(onClose).toHaveBeenCalledOnce()
})

test('Back leaves a panel in a newer screen, and not the page', async () => {
  location.hash = '#!/drive'
  await settled()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Behaves like an owner that takes the wrapper away once it is closed.
  const [panel, onClose] = [new PromptablePanel(), vi.fn(() => root.render(null))]
  vi.spyOn(panel, 'isDirty').mockReturnValue(false)
  root.render(<PromptableWrapper panel={panel} onClose={onClose} />)
  // Back may only come once the panel is shown, or it would leave the page itself.
  await vi.waitFor(() => expect(panel.view).toBeDefined())
  history.back()
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  // A plain step back from '#!/drive' would end at '#!/start'. The address stays because the panel
  // used up the step.
  await vi.waitFor(() => expect(location.hash).toBe('#!/drive'))
})
