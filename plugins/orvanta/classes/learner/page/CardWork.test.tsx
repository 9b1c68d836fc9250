// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { guests } from '#lesson/stage/card/guests.ts'
import { LearnerCardView, type LearnerToolbarProps } from '#lesson/stage/card/LearnerCardView.tsx'
import { cardPage, componentOf } from '#lesson/stage/card/testCard.tsx'
import { CardWork } from './CardWork.ts'

const { draw, drawnIds, find } = cardPage()

/**
 * Holds the props of the toolbar's latest render. An event raised through it therefore reaches the
 * card drawn last, and a card has to be drawn before the first use.
 */
let toolbar: LearnerToolbarProps
guests.LearnerToolbar = (props) => {
  toolbar = props
  return <nav />
}
guests.DocumentViewer = () => null

test('a card that comes again has what its learner did on it, and what the teacher has added since', async () => {
  let showings = 0
  // Builds a new CardWork each time, as a page that is loaded again does, so that earlier changes
  // can come only from storage. The card holds just the teacher's components, under a new question
  // id.
  const show = async (session: string, ...names: string[]) => {
    const card = { id: 'card', components: names.map((name) => componentOf(name, 'shape', { url: 'star' })) }
    const work = new CardWork(session, 'maya')
    const questionData = { id: String(++showings), card }
    const keep = (worked: Card | undefined) => work.keep(card, worked)
    await draw(<LearnerCardView {...{ questionData, work: work.find(card) }} onResponseDidChange={keep} />)
  }
  await show('monday', 'one', 'two')
  const component = componentOf('own', 'shape', { url: 'star' })
  await act(async () => {
    await toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data: { cardId: 'card', component } })
    await toolbar.onComponentEvent({ type: COMPONENT_EVENT.REMOVE, data: { component: { id: 'one' } } })
  })
  // The stored changes are "add own" and "remove one". Applied to one, two and three they leave
  // own, two and three; a stored copy of the whole card would lack three.
  await show('monday', 'one', 'two', 'three')
  expect(drawnIds().sort()).toEqual(['own', 'three', 'two'])

  // A reset leaves an empty list of changes, so the card is again exactly as it was sent, with one
  // back and own gone.
  await act(async () => toolbar.onCardEvent({ type: CARD_EVENT.RESET, data: { cardId: 'card' } }))
  expect(drawnIds().sort()).toEqual(['one', 'three', 'two'])
  await show('monday', 'one', 'two')
  expect(drawnIds()).toEqual(['one', 'two'])
  await act(async () => toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data: { cardId: 'card', component } }))
  await show('another class', 'one', 'two')
  expect(drawnIds()).toEqual(['one', 'two'])
  // Opening the other session's work must not have dropped Monday's: own is still found under
  // Monday's key.
  await show('monday', 'one', 'two')
  expect(drawnIds().sort()).toEqual(['one', 'own', 'two'])
})

test('a document fills the device however it is held, until its learner has written on it', async () => {
  // jsdom does no layout, so the test keeps the observers' callbacks and answers for the element's
  // sides itself.
  const measures: (() => void)[] = []
  class Observer {
    constructor(measure: () => void) {
      measures.push(measure)
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer)
  const sides = [390, 700]
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockImplementation(() => sides[0]!)
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockImplementation(() => sides[1]!)
  // Swaps the sides, 390 by 700 into 700 by 390, and then has everything measured again.
  const turn = () =>
    act(async () => {
      sides.reverse()
      for (const measure of measures) measure()
    })
  const card = { id: 'card', styles: { width: 1280, height: 720 }, components: [componentOf('sheet', 'document')] }
  const work = new CardWork('friday', 'maya')
  const show = (id: string) =>
    draw(
      <LearnerCardView
        isShared
        questionData={{ id, card }}
        work={work.find(card)}
        onResponseDidChange={(worked) => work.keep(card, worked)}
      />,
    )
  const shape = () => [find('[data-component-id=sheet]')!, find('.ov-card-sheet')!].map(({ style }) => style.width)

  await show('first')
  expect(shape()).toEqual(['390px', '390px'])
  await turn()
  expect(shape()).toEqual(['700px', '700px'])
  const component = componentOf('own', 'shape', { url: 'star' })
  await act(async () => toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data: { cardId: 'card', component } }))
  // Both steps run with the device back at 390 by 700. The width must stay at the 700 it had when
  // the star was drawn, or the star would sit elsewhere on the document.
  for (const step of [turn, () => show('again')]) {
    await step()
    expect([shape()[0], drawnIds()]).toEqual(['700px', ['sheet', 'own']])
  }
  // With the star gone the document follows the device again, which is now 390 wide.
  await act(async () => toolbar.onCardEvent({ type: CARD_EVENT.RESET, data: { cardId: 'card' } }))
  expect(shape()).toEqual(['390px', '390px'])
})
