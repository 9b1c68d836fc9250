import type { Page } from 'playwright-core'
import type { Cell, Hands } from './gameHands.ts'
import { gameButton, gameOn } from './games.ts'

/** Waits until the game tells screen readers so, also from behind a prompt. */
export async function untilTold(page: Page, name: string | RegExp): Promise<void> {
  await gameOn(page).getByRole('img', { name, exact: true, includeHidden: true }).waitFor({ state: 'attached' })
}

export async function untilScore(page: Page, right: number, of: number, wrong: number): Promise<void> {
  await untilTold(page, `Right answers: ${right} of ${of}`)
  await untilTold(page, `Wrong answers: ${wrong}`)
}

/** Waits until that page has come to rest. */
export async function untilPage(page: Page, number: number): Promise<void> {
  await gameOn(page)
    .locator(':scope > :not([inert]) > :not([inert])[style*="translate(0px, 0px)"]')
    .getByText(new RegExp(`^${number} of \\d+$`))
    .first()
    .waitFor()
}

export async function turnPage(page: Page, hands: Hands, to: number): Promise<void> {
  await hands.press(gameButton(page, 'Next page'))
  await untilPage(page, to)
}

/** Puts the letters of the jumble in view in order, one by one from its start. */
export async function spell(page: Page, hands: Hands, wanted: string[]): Promise<void> {
  const letters = gameOn(page).getByRole('button', { name: /^\p{L}\p{M}*$/u })
  for (const [place, letter] of wanted.entries()) {
    const from = (await letters.allInnerTexts()).indexOf(letter, place)
    if (from === place) continue
    await hands.shift(letters, from, place)
    await page.clock.fastForward(600)
  }
}

/** Looks through the grid for a word, across and down. The answer is its first and its last cell. */
export async function findWord(page: Page, word: string): Promise<[Cell, Cell]> {
  const letters = await gameOn(page)
    .getByRole('button', { name: /, row \d+, column \d+$/ })
    .allInnerTexts()
  const size = Math.sqrt(letters.length)
  const cellOf = (index: number) => ({ row: Math.floor(index / size) + 1, column: (index % size) + 1 })
  for (const start of letters.keys()) {
    for (const step of start % size > size - word.length ? [size] : [1, size]) {
      if ([...word.toUpperCase()].every((letter, index) => letters[start + index * step] === letter)) {
        return [cellOf(start), cellOf(start + (word.length - 1) * step)]
      }
    }
  }
  throw new Error(`The grid doesn't hold "${word}".`)
}

/** Types the word of each clue that comes up, and answers with their number. */
export async function answerClues(page: Page, words: Record<string, string>): Promise<number> {
  const field = gameOn(page).getByRole('textbox', { name: 'Your answer' })
  const count = await gameOn(page)
    .getByRole('button', { name: /^\d+\. / })
    .count()
  for (let solved = 0; solved < count; solved++) {
    const clue = await gameOn(page).locator('[aria-current]').innerText()
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.insertText(words[clue.replace(/^\d+\. /, '')]!)
    await field.and(page.locator(':focus')).press('Enter')
  }
  return count
}

/** Plays memory as one who forgets nothing, and answers with the misses. */
export async function findPairs(page: Page, hands: Hands, pairs: number): Promise<number> {
  const seen = new Map<number, string>()
  const unseen = Array.from({ length: 2 * pairs }, (_, index) => index + 1)
  const partnerOf = (card: number) =>
    [...seen.keys()].find((other) => other !== card && seen.get(other) === seen.get(card))
  async function flip(): Promise<void> {
    for (const _half of [1, 2]) await page.clock.fastForward(200)
  }
  async function turn(card: number): Promise<number> {
    await hands.press(gameButton(page, `Card ${card}`))
    await flip()
    seen.set(
      card,
      await gameOn(page)
        .getByRole('button', { name: `Card ${card}: `, includeHidden: true })
        .innerText(),
    )
    return card
  }
  // A wrong pair must not turn back while it is read.
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000)
  let [found, misses] = [0, 0]
  while (found < pairs) {
    const first = await turn([...seen.keys()].find(partnerOf) ?? unseen.shift()!)
    const second = await turn(partnerOf(first) ?? unseen.shift()!)
    if (seen.get(first) === seen.get(second)) {
      found++
      for (const card of [first, second]) seen.delete(card)
    } else misses++
    await untilScore(page, found, pairs, misses)
    if (!seen.has(first)) continue
    await page.clock.fastForward(1000)
    await flip()
  }
  await page.clock.resume()
  return misses
}
