// @vitest-environment happy-dom
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ShownWork } from '#foundation/utils/ShownWork.ts'
import { CardView } from '../card/CardView.tsx'
import { ThumbnailCard } from '../card/ThumbnailCard.tsx'
import { cardOf, cardPage, componentOf } from '../card/testCard.tsx'

const { draw, find, drawnIds } = cardPage()

// Vitest's setSystemTime(0) moves only the date while no fake timers are on, so 'heavy' begins at
// a moment long before this page loaded and nothing ends it. The real clock must be back before
// drawing, or the card would seem to begin its work now.
test('a card at which the last page stood still waits for a press, and comes back wherever it is shown', async () => {
  vi.setSystemTime(0)
  new ShownWork().begin('heavy', () => false)
  vi.useRealTimers()
  const [heavy, other] = ['heavy', 'other'].map((id) => cardOf(id, [componentOf(`on ${id}`, 'text', { content: id })]))
  await draw(
    [heavy, other].map((card) => [
      <CardView key={card!.id} model={card} width={800} height={600} />,
      <ThumbnailCard key={`${card!.id} in small`} model={card} width={80} height={60} />,
    ]),
  )
  // Both cards are drawn large and small, but only 'other' has its content in both. One press in
  // the large view of 'heavy' then frees its thumbnail too, which makes four.
  expect(drawnIds()).toEqual(['on other', 'on other'])
  await act(async () => find('.ov-card-view button')!.click())
  expect(drawnIds()).toEqual(['on heavy', 'on heavy', 'on other', 'on other'])
})

test('the background of a card that waits stays away, and one that is on its way may yet stop the page', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const asked: string[] = []
  class Picture {
    /**
     * It never settles, so the picture stays on its way for the whole test.
     */
    decode = () => new Promise(() => {})
    set src(address: string) {
      asked.push(address)
    }
  }
  vi.stubGlobal('Image', Picture)
  vi.setSystemTime(0)
  new ShownWork().begin('endless', () => false)
  // The page's own time starts after the record of 'endless' at 0, which therefore counts as left
  // by an earlier page.
  vi.setSystemTime(performance.timeOrigin + 1000)
  const cards = ['endless', 'slow'].map((id) =>
    cardOf(id, [], { styles: { backgroundImage: `url(https://a.example/${id}.svg)` } }),
  )
  await draw(cards.map((card) => <ThumbnailCard key={card.id} model={card} width={80} height={60} />))
  expect(asked).toEqual(['https://a.example/slow.svg'])
  await vi.advanceTimersByTimeAsync(2000)
  // A ShownWork made one millisecond later stands for the next page: 'slow' was still loading
  // after two seconds, so it is held to have stopped this one.
  expect(new ShownWork(Date.now() + 1).hasStopped('slow')).toBe(true)
})
