// @vitest-environment jsdom
import { act } from 'react'
import { expect, test } from 'vitest'
import { opNavigate } from '../../model/actions/runtime.ts'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'
import LessonCardPreviewer from './LessonCardPreviewer.tsx'

const { draw, find, drawnIds } = cardPage()

test('the buttons on a handout lead to other cards, also to a hidden one and back', async () => {
  const buttonTo = (id: string, ...way: Parameters<typeof opNavigate>) =>
    componentOf(id, 'shape', { url: 'rect', actions: { trigger: { type: 'CLICK', success: [opNavigate(...way)] } } })
  // The poll stands between the two others, so "back" reaches the question only if the way to the
  // previous card passes over polls.
  const cards = [
    cardOf('question', [buttonTo('help', 'CARD', 'card-hint')]),
    cardOf('poll', [], { type: 'POLL' }),
    cardOf('hint', [buttonTo('back', 'PREV')], { visible: false }),
  ]
  await draw(<LessonCardPreviewer isHandout itemData={{ cards }} />)
  // The learner's view is loaded lazily. Waiting for the same module inside `act` lets it be drawn
  // before the first check.
  await act(() => import('../card/LearnerCardView.tsx'))
  // Each round checks the card by its only button, then clicks it. The third shows that the hidden
  // card can still be reached after the return.
  for (const id of ['help', 'back', 'help']) {
    expect(drawnIds()).toEqual([id])
    const button = find('[role="button"][data-anchor-role]')!
    await act(async () => button.dispatchEvent(new MouseEvent('click', { bubbles: true })))
  }
})
