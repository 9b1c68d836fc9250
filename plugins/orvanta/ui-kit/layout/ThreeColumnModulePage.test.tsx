// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { HelpService } from '#foundation/services/HelpService.ts'
import { VideoMarkService } from '#foundation/services/VideoMarkService.ts'
import { root as texts } from '#strings/root.ts'
import { ThreeColumnModulePage, type ThreeColumnModulePageProps } from './ThreeColumnModulePage.tsx'

// React warns about updates in act() unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
Object.assign(lang, texts)

const save = vi.fn(async () => {})
/**
 * What fetchEntity waits for. It is resolved at first, so the entity arrives while show() is still
 * in its act().
 */
let loading = Promise.resolve()

class RubricPage extends ThreeColumnModulePage {
  override fetchEntity = async () => {
    // Read before the wait, so the name tells which route asked for the entity.
    const id = this.props.params?.[0]
    await loading
    return { id: this.isNewBuilder() ? undefined : id, name: `Rubric ${id}` }
  }
  /**
   * The page calls this as its method, so a mocked function gets the page as `this`.
   */
  override savePendingChanges = save
  override renderModule() {
    return (
      <button type="button" onClick={() => this.setState({ isModified: true })}>
        Change
      </button>
    )
  }
}

/**
 * One root serves all tests: a second show() in a test updates the mounted page instead of making
 * a new one.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')))
const show = (props: ThreeColumnModulePageProps) => act(async () => root.render(<RubricPage {...props} />))
const press = (name: string) =>
  act(async () => {
    const buttons = [...document.querySelectorAll('button')]
    // The question is drawn after the page, so its button is taken should the header have one of
    // the same name.
    buttons.findLast(({ textContent }) => textContent === name)!.click()
  })
const question = () => document.querySelector('.builder-exit-modal')

let back: ReturnType<typeof vi.spyOn>
beforeEach(() => {
  // The exit button looks again later, when this page is long gone.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // Leads nowhere and is only counted, which tells whether an exit went through.
  back = vi.spyOn(AppRouter, 'leave').mockImplementation(() => {})
  vi.spyOn(AppRouter, 'update').mockImplementation(() => {})
})
afterEach(async () => {
  // Unmounting ends the page's guard and its draft, so the next test's mayLeavePage doesn't ask
  // this page.
  await act(async () => root.render(null))
  vi.useRealTimers()
  vi.restoreAllMocks()
  save.mockReset()
})

// Unchanged, the entity of "directory" has no id, so isSaved is undefined and the status empty;
// "r1" has one and gives true. A change makes isSaved false for both.
test.each([
  ['a new rubric', 'directory', ''],
  ['a stored one', 'r1', 'Saved'],
])('%s is called unsaved only once it is changed', async (_, id, before) => {
  const status = () => document.querySelector('.ov-builder-header__status')?.textContent
  await show({ params: [id] })
  expect(status()).toBe(before)
  await press('Change')
  expect(status()).toBe('Unsaved changes')
})

test('leaves at once without changes', async () => {
  await show({ params: ['r1'] })
  await press('Exit')
  expect(question()).toBeNull()
  expect(back).toHaveBeenCalledOnce()
})

// The answer, whether the page is left, and how many saves that takes. Only "Save" calls
// savePendingChanges, and the exit goes on once that has succeeded.
test.each([
  ['Cancel', false, 0],
  ["Don't Save", true, 0],
  ['Save', true, 1],
])('asks before changes are left: %s', async (answer, isLeft, saves) => {
  await show({ params: ['r1'] })
  await press('Change')
  await press('Exit')
  expect(back).not.toHaveBeenCalled()
  await press(answer)
  expect(question()).toBeNull()
  expect(back).toHaveBeenCalledTimes(Number(isLeft))
  expect(save).toHaveBeenCalledTimes(saves)
})

test('stays with its question when the changes can’t be saved', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The page catches this error and leaves the question unanswered, so the exit keeps waiting.
  save.mockRejectedValueOnce(new Error('offline'))
  await show({ params: ['r1'] })
  await press('Change')
  await press('Exit')
  await press('Save')
  expect(question()).not.toBeNull()
  expect(back).not.toHaveBeenCalled()
})

test('a question that ends because something is missing is asked again at the next step off the page', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await show({ params: ['r1'] })
  await press('Change')
  // The second round shows that the changes still count as unsaved after the first, and that a new
  // question can be answered.
  for (const _ of [1, 2]) {
    save.mockImplementationOnce(async function (this: RubricPage) {
      // Answers the open question with false before the save fails, so the question closes and the
      // page stays. An arrow function would have no page as `this`.
      this.stay()
      throw new Error('no title')
    })
    const leaving = mayLeavePage()
    // Lets React draw the question, which mayLeavePage only sets off.
    await act(async () => {})
    await press('Save')
    expect(question()).toBeNull()
    expect(await leaving).toBe(false)
  }
})

test('takes the entity although its owner draws it anew meanwhile, and follows the route', async () => {
  let finish = () => {}
  loading = new Promise((resolve) => {
    finish = resolve
  })
  await show({ params: ['r1'] })
  // An equal route in a new array: the page compares the joined params, so it doesn't load again,
  // and the first answer must still count.
  await show({ params: ['r1'] })
  await act(async () => finish())
  expect(document.body.textContent).toContain('Rubric r1')
  await show({ params: ['r2'] })
  expect(document.body.textContent).toContain('Rubric r2')
})

// The video needs both a new entity and an empty mark, so each of the other rows lacks one of
// them.
test.each([
  ['a first builder', ['directory', 'd1'], null, true],
  ['one who has seen it', ['directory', 'd1'], 'seen', false],
  ['one who opens an entity', ['r1'], null, false],
])('shows the help video to %s', async (_, params, mark, isShown) => {
  const answer = { data: mark } as Awaited<ReturnType<typeof VideoMarkService.getVideoMarkStatus>>
  vi.spyOn(VideoMarkService, 'getVideoMarkStatus').mockResolvedValue(answer)
  const setMark = vi.spyOn(VideoMarkService, 'setVideoMarkStatus').mockResolvedValue(answer)
  const help = { id: 'h1', url: 'https://school.example/first-rubric', text: 'Your first rubric' }
  vi.spyOn(HelpService, 'getInitialBuilderVideo').mockResolvedValue([help as never])
  await show({ params, videoHelp: 'rubric-builder' })
  const dialog = document.querySelector('[role="dialog"][aria-label="Your first rubric"]')
  expect(dialog !== null).toBe(isShown)

  // Without a dialog no key is pressed, and no mark may be set either.
  await act(async () => dialog?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true })))
  expect(setMark.mock.calls).toEqual(isShown ? [['rubric-builder', 'seen']] : [])
  expect(document.querySelector('.video-modal')).toBeNull()
})

test.each([
  ['any step off the page asks what becomes of changes', false, true],
  ['the desktop shell itself looks after a file', true, false],
])('%s', async (_, isLocalApp, isAsked) => {
  await show({ params: ['r1'], config: { isLocalApp } })
  await press('Change')
  // Not awaited yet: with a question open, this promise ends only with its answer.
  const leaving = mayLeavePage()
  await act(async () => {})
  expect(Boolean(question())).toBe(isAsked)
  if (isAsked) await press('Cancel')
  expect(await leaving).toBe(!isAsked)
})
