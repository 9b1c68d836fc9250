// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { cardOf, cardPage, componentOf } from '#lesson/stage/card/testCard.tsx'
import type { BubbleRecord } from '../model/BubbleRecord.ts'
import { BubbleScribblePanel } from './BubbleScribblePanel.tsx'

const { draw } = cardPage()

test.each([
  ['is stored when its card goes from the board', true, 1],
  ['stays away once it was cancelled', false, 0],
])('a drawing %s', async (_, active, count) => {
  // Counts what is stored: no button is pressed, so a call can only come from the panel itself.
  const onDone = vi.fn()
  const card = cardOf('drawing', [componentOf('box', 'shape')])
  const bubble: BubbleRecord = { id: 'note', type: 'TEACHER', color: '', x: 0, y: 0, card }
  await draw(<BubbleScribblePanel {...{ active, bubble, onDone }} onClose={() => {}} />)
  // Takes the panel away, which runs the cleanup of its layout effect.
  await draw(null)
  // Flattening the argument lists leaves one card for one call, and an empty array for none.
  expect(onDone.mock.calls.flat()).toMatchObject(Array(count).fill({ components: [{ id: 'box' }] }))
})
