// @vitest-environment jsdom
import { act } from 'react'
import { expect, test } from 'vitest'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { guests } from '#lesson/stage/card/guests.ts'
import { LearnerCardView, type LearnerToolbarProps } from '#lesson/stage/card/LearnerCardView.tsx'
import { cardPage, componentOf } from '#lesson/stage/card/testCard.tsx'
import { CardWork } from './CardWork.ts'

const { draw, drawnIds } = cardPage()

let toolbar: LearnerToolbarProps
guests.LearnerToolbar = (props) => {
  toolbar = props
  return <nav />
}

test('a card that comes again has what its learner did on it, and what the teacher has added since', async () => {
  let showings = 0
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
  await show('monday', 'one', 'two', 'three')
  expect(drawnIds().sort()).toEqual(['own', 'three', 'two'])

  await act(async () => toolbar.onCardEvent({ type: CARD_EVENT.RESET, data: { cardId: 'card' } }))
  expect(drawnIds().sort()).toEqual(['one', 'three', 'two'])
  await show('monday', 'one', 'two')
  expect(drawnIds()).toEqual(['one', 'two'])
  await act(async () => toolbar.onComponentEvent({ type: COMPONENT_EVENT.CREATE, data: { cardId: 'card', component } }))
  await show('tuesday', 'one', 'two')
  expect(drawnIds()).toEqual(['one', 'two'])
  await show('monday', 'one', 'two')
  expect(drawnIds()).toEqual(['one', 'two'])
})
