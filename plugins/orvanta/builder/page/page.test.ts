// @vitest-environment happy-dom

import '../testing/render.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import * as notices from '#foundation/notices/showNotice.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ComponentEditingService } from '#lesson/commands/ComponentEditingService.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { opClone, opHide, opMove, opNavigate, opReorder } from '#lesson/model/actions/runtime.ts'
import { printedCards, printedComponents, sheetsOf } from '../print/printedCards.ts'
import { card, component } from '../testing/records.ts'
import { BuilderStore } from './BuilderStore.ts'
import { uploadLessonFile } from './fileActions.ts'
import { copyCardToLesson } from './panelEdits.ts'
import { readBuilderRoute } from './readBuilderRoute.ts'
import { closesPanel } from './useClosingPress.ts'

// The word "directory" marks the next part as a folder, whether or not a lesson comes before it.
// An empty address names nothing at all.
test.each([
  [[''], {}],
  [['directory', 'F'], { directoryId: 'F' }],
  [['L', 'C'], { lessonId: 'L', cardId: 'C' }],
  [['L', 'directory', 'F'], { lessonId: 'L', directoryId: 'F' }],
])('the address %j names %j', (params, route) => {
  expect(readBuilderRoute(params)).toEqual(route)
})

// Most rows turn on where the press fell, but the notes and the actions stay open during work on
// the stage. The actions still close after a press in the header.
test.each([
  [TOOL_NAME.THEME, 'ov-card-stage', true],
  [TOOL_NAME.THEME, 'ov-builder-panels', false],
  [TOOL_NAME.THEME, 'ov-popover-menu', false],
  [TOOL_NAME.CARD_NOTES, 'ov-card-stage', false],
  [TOOL_NAME.CARD_ACTIONS, 'ov-card-stage', false],
  [TOOL_NAME.CARD_ACTIONS, 'ov-builder-header', true],
])('the panel %s, after a press in %s, closes: %s', (tool, place, closes) => {
  // The press lands on a child, so the place has to be found among its ancestors.
  document.body.innerHTML = `<div class="${place}"><b></b></div>`
  expect(closesPanel(tool, document.querySelector('b')!)).toBe(closes)
})

// The student card of a visible card follows it in print. Asked for by its id, the hidden card is
// printed without its student card, and an unknown id prints nothing. The segment card is left out
// of the full print as well.
test('a hidden card takes its student card out of the print, but can be printed by itself', () => {
  const cards = [
    card('start', { type: 'SEGMENT' }),
    card('shown', { tracks: [card('answer', { type: 'STUDENT' })] }),
    card('hidden', { visible: false, tracks: [card('secret', { type: 'STUDENT' })] }),
  ]
  const printed = (cardId?: string) => printedCards({ id: 'lesson', cards }, cardId).map(({ id }) => id)
  expect([printed(), printed('hidden'), printed('gone')]).toEqual([['shown', 'answer'], ['hidden'], []])
})

// "answer" is left out because an action hides it, although it is text like "question". The
// revealer and the audio are left out by their type.
test('paper has neither covers nor what only a button brings out', () => {
  const answer = component('answer', 'text', { blob: { targetId: 'answer', actions: { play: [opHide('answer')] } } })
  const components = [component('question', 'text'), answer, component('cover', 'revealer'), component('song', 'audio')]
  expect(printedComponents(card('one', { components })).map(({ id }) => id)).toEqual(['question'])
})

// The bubble belongs to no single poll, so it is repeated on both sheets.
test('each poll of a card is printed on a sheet of its own, with the notes beside it', () => {
  const components = [component('halves', 'poll'), component('note', 'poll_bubble'), component('quarters', 'poll')]
  const idsOn = (all: typeof components) =>
    sheetsOf(card('polls', { components: all })).map((sheet) => sheet.components.map(({ id }) => id))
  expect(idsOn(components)).toEqual([
    ['halves', 'note'],
    ['quarters', 'note'],
  ])
  // With one poll left there is one sheet, and its components keep their order on the card, with
  // the bubble first.
  expect(idsOn(components.slice(1))).toEqual([['note', 'quarters']])
})

// A button that goes to a picked card names that card by id, and the copy lands in another lesson.
// "Next" names no card, so there is nothing to check.
test.each([
  ['a picked card', opNavigate('CARD', 'card-answer'), true],
  ['the next one', opNavigate('NEXT'), false],
])('who copies a card with a button to %s is asked to check it: %s', async (_, way, isAsked) => {
  const told = vi.spyOn(notices, 'showNotice').mockReturnValue(undefined as never)
  const button = component('button', 'shape', { blob: { actions: { trigger: { type: 'CLICK', success: [way] } } } })
  // A bare object stands in for the store. Its `saveAll` resolves to true, so the copying isn't
  // held up by a failed save.
  const store = { saveAll: async () => true, handleCardEvent: vi.fn(), closePanel: vi.fn() }
  const target = { id: 'other', name: 'Rain' }
  await copyCardToLesson(store as never, card('one', { components: [button] }), target, false)
  expect(told.mock.lastCall![0].text.includes('buttons')).toBe(isAsked)
})

/** A builder whose second card has the shapes "a" and "b". */
function openTwoShapes() {
  // Each `targetId` equals the id, so that runtime operations can name the shapes. The ordinals
  // are 0 for "a" and 1 for "b", which puts "b" on top at first.
  const components = ['a', 'b'].map((id, ordinal) =>
    component(id, 'shape', { ordinal, styles: { left: 0 }, blob: { targetId: id } }),
  )
  const cards = [card('start', { type: 'SEGMENT' }), card('one', { components })]
  const store = new BuilderStore({ id: 'lesson', cards }, {}, { isLocalApp: true })
  onTestFinished(() => store.destroy())
  const src = { onCardEvent: store.handleCardEvent, onComponentEvent: store.handleComponentEvent }
  // Looks the card up anew at each call, so that a test sees the state after the latest edit and
  // not an older object.
  const read = () => store.lessonManager.lesson.cards[1]!
  return { store, src, read }
}

// Mixes what must vanish with the preview, such as actions, moves and a removal, with typed text,
// which must stay.
test('leaving the preview takes back what was tried there, and only that', async () => {
  const { store, src, read } = openTwoShapes()
  const request = (place: number) => ({ src, card: read(), components: read().components.slice(place, place + 1) })
  ComponentEditingService.move(request(0), 'shiftdown')
  // Taken after the first move, so the comparison at the end also shows that this move outlived
  // the undo inside the preview.
  const [a, b] = read().components
  const { history } = store.lessonManager
  // Ends the step before the preview starts, so that nothing tried there is joined to the move.
  history.closeStep()

  store.handlePreviewDidToggle()
  const ops = [opHide('b'), opReorder('a', 'SEND_TO_FRONT'), opMove('a', 90, 0), opClone('a')]
  ComponentEditingService.invokeRuntime({ src, card: read(), ops })
  // The third entry is the clone. The empty object accepts any content, but the list must have
  // exactly three components.
  expect(read().components).toMatchObject([{ styles: { left: 90 } }, { styles: { visibility: 'hidden' } }, {}])
  ComponentEditingService.undo(request(0))
  ComponentEditingService.move(request(1), 'shiftdown')
  history.closeStep()
  const changes = { blob: [{ property: 'content', value: '<p>Typed</p>' }] }
  const data = { cardId: 'one', component: read().components[1]!, changes }
  // Typing is the one edit in the preview that is expected to last.
  await store.handleComponentEvent({ type: COMPONENT_EVENT.UPDATE, data, typedInto: 'b' })
  ComponentEditingService.remove(request(0))
  store.handlePreviewDidToggle()
  // Sorts a copy, since sorting in place would reorder the lesson's own list. The ordinals decide,
  // because the list need not be in the order of the layers.
  const inLayers = [...read().components].sort((one, other) => one.ordinal! - other.ordinal!)
  // Compares whole components: "a" is back where it was although it was removed, the clone is
  // gone, and "b" is visible again and differs only in its text.
  expect(inLayers).toEqual([a, { ...b, blob: { ...b!.blob, content: '<p>Typed</p>' } }])
  expect(history.undo).toHaveLength(2)
})

// For a student the preview ends differently than in the test before: the dragged piece keeps its
// place and its layer, while the hiding done by an action is still taken back.
test('a student finds the pieces where they were dragged in the preview, above their box, and nothing hidden by it', () => {
  UserStore.user = UserSchema({ id: '2', userType: 'STUDENT' })
  // The user is shared by all tests in this file, so it is cleared afterwards.
  onTestFinished(() => void Object.assign(UserStore, { user: null }))
  const { store, src, read } = openTwoShapes()
  const onStart = [opHide('b'), opReorder('a', 'SEND_TO_FRONT')]

  store.handlePreviewDidToggle()
  // The actions at the start run with `skipHistory`, unlike the drag below.
  ComponentEditingService.invokeRuntime({ src, card: read(), ops: onStart, skipHistory: true })
  expect(read().components[1]).toMatchObject({ styles: { visibility: 'hidden' } })
  // Stands for the student's own drag, from left 0 to 90.
  ComponentEditingService.invokeRuntime({ src, card: read(), ops: opMove('a', 90, 0) })
  store.handlePreviewDidToggle()
  const [piece, box] = read().components
  expect(piece!.styles.left).toBe(90)
  // "a" began below "b", with ordinal 0 against 1, so it can only be higher now if the reordering
  // was kept.
  expect(piece!.ordinal).toBeGreaterThan(box!.ordinal!)
  expect(box!.styles.visibility).not.toBe('hidden')
})

// The first failure carries a message key, which gives the exact reason. The second has status 0
// and no body, so the text points to the connection.
test.each([
  ['refuses its file', new FailedRequest(400, '{"errorMsgKeys":["error.file.size"]}'), 'This file is too large.'],
  ['is out of reach', new FailedRequest(0), 'check your connection'],
])('a lesson that isn’t uploaded, as the school %s, tells its teacher so', async (_, failure, text) => {
  // Keeps the expected error out of the test's output.
  vi.spyOn(ErrorLog, 'error').mockReturnValue()
  const shell = { uploadLesson: () => Promise.reject(failure) }
  await uploadLessonFile({ shell, lessonManager: {} } as unknown as BuilderStore)
  // Reads the last notice, since a notice about the upload was shown before the failure.
  expect(document.querySelector('.ov-notices')?.lastElementChild?.textContent).toContain(text)
})
