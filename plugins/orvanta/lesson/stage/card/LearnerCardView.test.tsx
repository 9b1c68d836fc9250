// @vitest-environment jsdom
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { DefaultEditorStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { pretendLayout, type } from '#ui-kit/rich-text/core/testing.ts'
import { LessonActiveCardStore } from '../../commands/lessonToolStores.ts'
import { opHide, opShow } from '../../model/actions/runtime.ts'
import { PenState } from '../ink/PenState.ts'
import { EditorStateStore } from '../views/EditorStateStore.ts'
import '../views/CardTextEditor.tsx'
import { guests } from './guests.ts'
import { LearnerCardView, type LearnerToolbarProps } from './LearnerCardView.tsx'
import { cardPage, componentOf } from './testCard.tsx'

const { draw, find, drawnIds } = cardPage()
pretendLayout()

/**
 * Holds the props of the toolbar's latest render. The tests send their edits through these
 * handlers, as a real toolbar would.
 */
let toolbar: LearnerToolbarProps
guests.LearnerToolbar = (props) => {
  toolbar = props
  return <nav />
}

/**
 * Playing the card hides this text, so it is missing from what a learner sees but stays among the
 * card's components, and therefore in each reported answer.
 */
const hint = componentOf('hint', 'text', { content: 'Hint', targetId: 'hint', actions: { play: [opHide('hint')] } })
/**
 * Builds a new object at each call while the id stays 'q'. The workbench is keyed by that id, so
 * drawing again with a fresh question must keep the student's work.
 */
const question = () => ({ id: 'q', card: { id: 'base', components: [hint, componentOf('words', 'text')] } })

test('the answer is the whole card, reported with the first letter and not before', async () => {
  const onResponseDidChange = vi.fn()
  const show = () =>
    draw(<LearnerCardView questionData={question()} isAssessment onResponseDidChange={onResponseDidChange} />)
  await show()
  expect([drawnIds(), toolbar.includeCameraTool, onResponseDidChange.mock.calls]).toEqual([['words'], false, []])

  await act(async () => EditorStateStore.editText('words'))
  await vi.waitFor(() => expect(find('.ProseMirror')).not.toBeNull())
  act(() => EditorStateStore.updateState(type(EditorStateStore.getFocusInstance()!.editorState, 'A')))
  // The hint is expected here though it isn't drawn, because the report carries the card's
  // components and not what is visible. The outer array has one entry, so a second report for the
  // same letter would fail the test.
  const components = [{ id: 'hint' }, { id: 'words', blob: { content: expect.stringContaining('>A<') } }]
  expect(onResponseDidChange.mock.calls).toMatchObject([[{ id: 'base', components }]])

  // The new question again holds the card as it was at first; the typed letter survives because
  // the workbench is not mounted anew.
  await show()
  expect(find('.ov-card-text')!.textContent).toBe('A')
})

test('Undo takes back what was typed since the last pause, not a single letter', async () => {
  await draw(<LearnerCardView questionData={question()} />)
  await act(async () => EditorStateStore.editText('words'))
  await vi.waitFor(() => expect(find('.ProseMirror')).not.toBeNull())
  // Time is faked only once the editor is there, so its loading runs on the real clock. The real
  // timers come back even when an expectation fails.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // 900 ms after a letter keeps the typing in one step, 2000 ms after the comma ends it. That
  // leaves two steps, 'one,' and 'two'.
  for (const letter of 'one,two') {
    act(() => EditorStateStore.updateState(type(EditorStateStore.getFocusInstance()!.editorState, letter)))
    act(() => void vi.advanceTimersByTime(letter === ',' ? 2000 : 900))
  }

  const seen: unknown[] = []
  // Two undos go from 'one,two' to 'one,' and then to the empty text; two redos climb the same
  // steps back.
  for (const isRedo of [false, false, true, true]) {
    await act(async () => toolbar.onCardEvent({ type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo } }))
    seen.push(find('.ov-card-text')!.textContent)
  }
  expect(seen).toEqual(['one,', '', 'one,', 'one,two'])
})

test('the tools work on a blank card too', async () => {
  const onResponseDidChange = vi.fn()
  await draw(<LearnerCardView questionData={{ card: {} }} onResponseDidChange={onResponseDidChange} />)
  // The id is read from the store after drawing, since mounting the workbench is what puts its
  // card there. The question's card has no id of its own.
  const data = { cardId: LessonActiveCardStore.card?.id, component: componentOf('star', 'shape', { url: 'star' }) }
  await act(async () => toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data }))
  expect([LessonActiveCardStore.disableTools, drawnIds()]).toEqual([false, ['star']])
  expect(onResponseDidChange.mock.lastCall).toMatchObject([{ components: [{ id: 'star' }] }])
})

test('what the teacher has sent enlarges letters and lines for as long as it is open', async () => {
  const tools = () => [DefaultEditorStyle['font-size'], PenState.penWidth]
  // Both values live outside the component, so they are read before drawing to prove that
  // unmounting puts them back.
  const before = tools()
  await draw(<LearnerCardView questionData={question()} isShared />)
  expect(tools()).toEqual([44, 5])
  await draw(null)
  expect(tools()).toEqual(before)
})

test('an empty text box is no answer, nor is what was taken back', async () => {
  const onResponseDidChange = vi.fn()
  await draw(<LearnerCardView questionData={{ card: {} }} onResponseDidChange={onResponseDidChange} />)
  // Creates a component as the toolbar would, looking up the current card's id at each call.
  const create = (component: object) =>
    act(async () => {
      const data = { cardId: LessonActiveCardStore.card?.id, component }
      await toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data } as never)
    })
  await create(componentOf('box', 'text', { content: '' }))
  // Empty text boxes are left out when the card is compared with how it was begun, so the card
  // counts as untouched and undefined is reported.
  expect(onResponseDidChange.mock.lastCall).toEqual([undefined])
  await create(componentOf('star', 'shape', { url: 'star' }))
  // With a star there is an answer, and the report then holds the whole card, the empty box
  // included.
  expect(onResponseDidChange.mock.lastCall).toMatchObject([{ components: [{ id: 'box' }, { id: 'star' }] }])
  // Without data this is an undo. It removes the star and leaves the box, which again is no
  // answer.
  await act(async () => toolbar.onCardEvent({ type: CARD_EVENT.HISTORY_CHANGE }))
  expect(onResponseDidChange.mock.lastCall).toEqual([undefined])
})

test('who has played the game on the card has answered', async () => {
  const onResponseDidChange = vi.fn()
  let play = () => {}
  guests.loadActivity = async () => ({}) as never
  // Stands in for the player and keeps its onChange, so the test can decide when the game is
  // played.
  guests.ActivityPlayer = ({ onChange }) => {
    play = () => onChange?.()
    return null
  }
  // Spread over a text component below, which supplies the remaining fields, while id, type and
  // blob come from here.
  const game = { id: 'game', type: 'learningActivity', blob: { learningActivityId: 'words' } }
  const card = { id: 'base', components: [{ ...componentOf('game', 'text'), ...game }] }
  await draw(
    <LearnerCardView questionData={{ id: 'q', card }} isAssessment onResponseDidChange={onResponseDidChange} />,
  )
  // Showing the game reports nothing. Playing it does, although the components stay the same.
  expect(onResponseDidChange).not.toHaveBeenCalled()
  await act(async () => play())
  expect(onResponseDidChange.mock.lastCall).toMatchObject([{ id: 'base', components: [{ id: 'game' }] }])
})

test('on a handout buttons and covers work, and all else stays in its place', async () => {
  // Hidden when the card is played, so that a click on the button has something to bring back.
  const answer = componentOf('answer', 'text', { targetId: 'answer', actions: { play: [opHide('answer')] } })
  const buttonTo = (id: string, type: string) =>
    componentOf(id, 'shape', { url: 'rect', actions: { trigger: { type, success: [opShow('answer')] } } })
  // Two shapes with the same action and different triggers: a handout keeps the CLICK one and
  // drops the DRAG one.
  const components = [answer, buttonTo('button', 'CLICK'), buttonTo('piece', 'DRAG'), componentOf('words', 'text')]
  const card = { id: 'base', components: [...components, componentOf('cover', 'revealer', { color: 'black' })] }
  await draw(<LearnerCardView isHandout questionData={{ card }} />)
  expect([drawnIds(), find('nav')]).toEqual([['button', 'piece', 'words'], null])
  // One role belongs to the button and two to the cover. The piece has none, having lost its
  // trigger.
  const roles = [...document.querySelectorAll<SVGElement>('[data-anchor-role]')].map((one) => one.dataset.anchorRole)
  expect(roles).toEqual(['action-click', 'revealer-body-anchor', 'remove-button-anchor'])
  await act(async () =>
    find('[role="button"][data-anchor-role]')!.dispatchEvent(new MouseEvent('click', { bubbles: true })),
  )
  expect(drawnIds()).toContain('answer')
})

test('a card that is only read has neither tools nor controls', async () => {
  // Read-only drawing skips the workbench and uses a static stage, where the hint's play action
  // does not hide it.
  await draw(<LearnerCardView questionData={question()} readOnly />)
  expect([drawnIds(), find('nav, .ov-interaction-layer')]).toEqual([['hint', 'words'], null])
})
