// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { ActivityEngine } from '../../engine/ActivityEngine.ts'
import { listButtons, listTexts, nameOf, playGame, press, wait } from '../../engine/testBench.ts'

const deckOf = (count: number) => Array.from({ length: count }, (_, row) => [`front ${row}`, `back ${row}`])
/**
 * Leaves out the last three buttons, which aren't the card's.
 */
const cardButtons = () => listButtons().map(nameOf).slice(0, -3)

/** Goes through so many cards, and tells what stood on both sides of each. */
async function turnCards(engine: ActivityEngine, count: number): Promise<string[]> {
  const seen: string[] = []
  while (seen.length < count) {
    const [front] = listTexts(engine)
    await press('Flip')
    seen.push(`${front}, ${listTexts(engine)[0]}`)
    // After the last card this wait has to cover the flight of the whole deck back to its pile.
    await press('Next', 3500)
  }
  return seen
}

test.each([1, 3])('each of %i cards comes once, with its own back, and then the deck returns', async (count) => {
  // The blank row in front must not become a card.
  const engine = await playGame({ type: 'FLASH_CARD', rows: [['', ''], ...deckOf(count)] })
  const all = deckOf(count).map((sides) => sides.join(', '))
  // Sorted, because the deck is shuffled; the second round below shows that no card got lost on
  // the return.
  expect((await turnCards(engine, count)).sort()).toEqual(all)
  expect((await turnCards(engine, count)).sort()).toEqual(all)
  // A clock is the only text there, so no score is shown.
  expect(listTexts(engine, engine.stage.hud)).toEqual([expect.stringMatching(/^0:\d\d$/)])
})

test('Next is offered only on the back, and never while the card turns', async () => {
  const engine = await playGame({ type: 'FLASH_CARD', rows: deckOf(1) })
  expect(cardButtons()).toEqual(['Flip'])
  await press('Flip')
  expect(cardButtons()).toEqual(['Flip again', 'Next'])
  await press('Flip again', 100)
  // Pressed 100 ms into the turn. Had it counted, the front wouldn't be back with its Flip button
  // after the wait.
  await press('Next', 150)
  expect(cardButtons()).toEqual([])
  await wait()
  expect([cardButtons(), listTexts(engine)]).toEqual([['Flip'], ['front 0', 'Flip']])
})

test('a restart chooses its rows anew', async () => {
  const engine = await playGame({ type: 'FLASH_CARD', rows: deckOf(12), blob: { numberOfItemsToUse: 2 } })
  // Four turns go twice through a deck of two, so a set of two shows that the choice holds until
  // the restart.
  const first = new Set(await turnCards(engine, 4))
  await press('Start again')
  await vi.waitFor(() => press('Play'))
  const second = new Set(await turnCards(engine, 4))
  expect([first.size, second.size]).toEqual([2, 2])
  expect(second).not.toEqual(first)
})
