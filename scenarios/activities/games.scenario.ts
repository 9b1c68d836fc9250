/*
 * Wins each demo game twice, by mouse and by keyboard, and then plays some games by touch, on a
 * lesson's card and in other scripts. PLAYERS holds one way to win per game, written against
 * Hands, so the same moves serve both kinds of input. A player finds a fresh round, makes its
 * mistakes, leaves the round won and returns what the score should be. The loop over PLAYERS
 * compares that with the game and presses "Play again", which leads back to the prompt for the
 * next round.
 */
import type { Page } from 'playwright-core'
import type { DatasetCell } from '#activities/document/LearningActivity.ts'
import { gapsAt } from '#activities/games/missing-words/gaps.ts'
import { DEMO_GAMES } from '#tenant-server/src/resources/learningActivities/demoGames.ts'
import { cellAt, freePlace, type Hands, keyboardOn, mouseOn } from '../support/gameHands.ts'
import {
  answerClues,
  findPairs,
  findWord,
  spell,
  turnPage,
  untilPage,
  untilScore,
  untilTold,
} from '../support/gameSolvers.ts'
import { answerPrompt, gameButton, gameOn, openPlayer, storeActivity } from '../support/games.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { presentToClass } from '../support/presenting.ts'
import type { StorySchool } from '../support/StorySchool.ts'
import { storeLesson } from '../support/stagePage.ts'
import { Fingers, fingerDrag, pointOf, tap } from '../support/touch.ts'

type Game = keyof typeof DEMO_GAMES

/** Makes one mistake and wins. It answers with the points, and with the mistakes where it can't choose their number. */
type Player = (page: Page, hands: Hands) => Promise<[points: number, mistakes?: number]>

/**
 * A cell without a text stays in its row as an empty string. The players pick cells by position,
 * so dropping it would shift the ones behind it.
 */
const rowsOf = (game: Game) =>
  DEMO_GAMES[game].blob.content!.map((cells: DatasetCell[]) => cells.map(({ text }) => text ?? ''))

/** Each move is a tile and its place. The first tile doesn't belong at the last place. */
const sorter =
  (moves: string[][]): Player =>
  async (page, hands) => {
    // This needs a first and a last move with different places; otherwise the tile would be right
    // and no mistake would be counted.
    await hands.carry(moves[0]![0]!, moves.at(-1)![1]!)
    await untilScore(page, 0, moves.length, 1)
    // The loop begins with the tile that was just refused, so that tile has to be free to carry
    // again.
    for (const [tile = '', place = ''] of moves) await hands.carry(tile, place)
    return [moves.length]
  }

/**
 * numbered(['a', 'b'], 'Place') gives [['a', 'Place 1'], ['b', 'Place 2']], the shape that sorter
 * takes.
 */
const numbered = (names: string[], place: string) => names.map((name, index) => [name, `${place} ${index + 1}`])

/**
 * The Record type asks for a player for each key of DEMO_GAMES, so a new demo game without one
 * doesn't compile. Where a row names the place before the tile, the entry swaps them, since a move
 * wants the tile first. The years of the timeline go by row number and must follow the order of
 * the demo's rows.
 */
const PLAYERS: Record<Game, Player> = {
  MATCHING: sorter(rowsOf('MATCHING').map((pair) => pair.toReversed())),
  SEQUENCING: sorter(numbered(rowsOf('SEQUENCING').flat(), 'Place')),
  CATEGORIZE: sorter(rowsOf('CATEGORIZE').map(([group = '', , animal = '']) => [animal, group])),
  VENN_DIAGRAM: sorter(rowsOf('VENN_DIAGRAM').map(([title = '', , number = '']) => [number, title])),
  TIMELINE: sorter(rowsOf('TIMELINE').map(([event = ''], row) => [event, `${[1783, 1903, 1957, 1961, 1969][row]}`])),
  LABELLED_DIAGRAM: sorter(numbered(rowsOf('LABELLED_DIAGRAM').flat(), 'Point')),
  // Eight pairs give eight points. The number of mistakes comes from findPairs, as it can't be
  // fixed beforehand.
  PELMANISM: async (page, hands) => [8, await findPairs(page, hands, 8)],
  async CROSSWORD(page, hands) {
    await hands.press(
      gameOn(page)
        .getByRole('button', { name: /^\d+\. / })
        .nth(1),
    )
    // A wrong word for the second clue in the list. Checking counts it once and must leave it in
    // the box.
    await page.keyboard.type('desert')
    await hands.press(gameButton(page, 'Check'))
    await untilTold(page, 'Wrong answers: 1')
    expect(await gameOn(page).getByRole('textbox').inputValue()).toBe('desert')
    // The rows are pairs of clue and word, so they turn straight into a lookup from clue to
    // answer.
    return [await answerClues(page, Object.fromEntries(rowsOf('CROSSWORD')))]
  },
  async WORD_SEARCH(page, hands) {
    const words = rowsOf('WORD_SEARCH').flat()
    const [start, end] = await findWord(page, 'oval')
    // Ends one cell short, which is the one mistake. For a word from column 3 to column 6 of a
    // row, the trace stops at column 5; for a word that runs down, the row is shortened instead.
    await hands.trace(start, start.row === end.row ? { ...end, column: end.column - 1 } : { ...end, row: end.row - 1 })
    for (const word of words) await hands.trace(...(await findWord(page, word)))
    return [words.length]
  },
  async MISSING_WORDS(page, hands) {
    await untilPage(page, 1)
    // "roots" belongs in Gap 2 of this page, so this is the mistake.
    await hands.carry('roots', 'Gap 1')
    await untilScore(page, 0, 3, 1)
    // The words of a page stand in the order of its gaps. Seven words are carried, but the total
    // is 3, as a point is given for a whole page.
    for (const [index, words] of ['water roots', 'leaves sunlight sugar', 'pollen flower'].entries()) {
      if (index > 0) await turnPage(page, hands, index + 1)
      for (const [word = '', gap = ''] of numbered(words.split(' '), 'Gap')) await hands.carry(word, gap)
    }
    return [3]
  },
  async WORD_JUMBLE(page, hands) {
    await untilPage(page, 1)
    // Checking before anything is spelled counts as the one mistake.
    await hands.press(gameButton(page, 'Check'))
    for (const [index, word] of ['OWL', 'RABBIT', 'TURTLE'].entries()) {
      // Waits for the point of the word before, so the page isn't turned while that answer is
      // still being counted. In the first pass it waits for the mistake.
      await untilScore(page, index, 3, 1)
      if (index > 0) await turnPage(page, hands, index + 1)
      await spell(page, hands, [...word])
      await hands.press(gameButton(page, 'Check'))
    }
    return [3]
  },
}

const demoGame = ({ db }: StorySchool, game: Game) =>
  db.one<{ id: string }>('SELECT object_id AS id FROM drive_entry WHERE name = ?', DEMO_GAMES[game].name)!.id

/** Nothing is waited for that only moves. */
async function calm(page: Page): Promise<Page> {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  // With the clock installed, fastForward can jump over the game's delays.
  await page.clock.install()
  return page
}

for (const game of Object.keys(PLAYERS) as Game[]) {
  const { name } = DEMO_GAMES[game]
  scenario(`"${name}" is won with the mouse, and then by keyboard alone`, async ({ visit, school }) => {
    const page = await calm(await visit({ as: 'teacher' }))
    await openPlayer(page, demoGame(school, game))
    for (const [way, hands] of Object.entries({ mouse: mouseOn(page), keyboard: keyboardOn(page) })) {
      await hands.press(gameButton(page, 'Play'))
      await gameButton(page, 'Pause').waitFor()
      await page.clock.fastForward(500)
      // Matters most in the keyboard round: nothing may be left of the score that the mouse round
      // reached on the same page.
      await untilTold(page, /^Right answers: 0 of/)
      await untilTold(page, 'Wrong answers: 0')
      if (way === 'mouse') expect(await findBarriers(page)).toEqual([])
      const [points, mistakes = 1] = await PLAYERS[game](page, hands)
      // Won means that the points equal the total, so the same number is passed twice.
      await untilScore(page, points, points, mistakes)
      if (way === 'mouse') await takePicture(page, `games/${name}`)
      await page.clock.fastForward(1500)
      await hands.press(gameButton(page, 'Play again'))
    }
  })
}

scenario(
  'on a phone a list scrolls under a held tile, a word is traced backwards, and a tapped clue or cell can be answered at once',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher', screen: 'phone', touch: true })
    // Long names make the rows tall, so the list outgrows its frame on a phone. The check below
    // makes sure that the last row starts out under the bottom edge, as there would be nothing to
    // scroll otherwise.
    const capitals = rowsOf('MATCHING').map(([country = '', city = '']) => [
      `${country}, unforgettable neighbourhoods everywhere`,
      city,
    ])
    await openPlayer(page, await storeActivity(page, 'MATCHING', capitals))
    await answerPrompt(page, 'Play', 'tap')
    const lastRow = freePlace(page, capitals[11]![0]!)
    const listWith = (text: string) => gameOn(page).locator('.mod-clips', { hasText: text })
    const [list, bank] = [(await listWith('Italy').boundingBox())!, (await listWith('Rome').boundingBox())!]
    const bottom = list.y + list.height
    expect((await pointOf(lastRow)).y).toBeGreaterThan(bottom)

    const rome = gameButton(page, 'Rome')
    // Dropped in the middle of its own bank, where there is no place for it. The tile must become
    // usable again, and the score further down shows that this cost no mistake.
    await fingerDrag(page, rome, { x: bank.x + bank.width / 2, y: bank.y + bank.height / 2 })
    await listWith('Rome').getByRole('button', { name: 'Rome', disabled: false }).waitFor()
    const fingers = await Fingers.on(page)
    const [start, edge] = [await pointOf(rome), { x: list.x + list.width * 0.75, y: bottom - 5 }]
    await fingers.press(start)
    await fingers.slide(start, edge)
    // The finger now rests 5 pixels above the bottom edge, and the list has to go on scrolling
    // under it. Sliding on before the last row has come up would aim at a place outside the frame.
    await expect.poll(async () => (await pointOf(lastRow)).y).toBeLessThan(bottom - 25)
    await fingers.slide(edge, lastRow)
    await fingers.lift()
    await untilScore(page, 1, 12, 0)
    await takePicture(page, 'games/matching on a phone')

    await openPlayer(page, demoGame(school, 'WORD_SEARCH'))
    await gameOn(page).getByRole('dialog', { name: 'Word search' }).waitFor()
    await answerPrompt(page, 'Play', 'tap')
    const [first, last] = await findWord(page, 'hexagon')
    // From the last letter to the first, which must count like the usual direction.
    await fingerDrag(page, cellAt(page, last), cellAt(page, first))
    await untilScore(page, 1, 7, 0)
    await untilTold(page, 'hexagon, found')

    await openPlayer(page, demoGame(school, 'CROSSWORD'))
    await gameOn(page).getByRole('dialog', { name: 'Crossword' }).waitFor()
    await answerPrompt(page, 'Play', 'tap')
    const clue = gameOn(page)
      .getByRole('button', { name: /^\d+\. / })
      .first()
    const cell = gameOn(page).locator('[style*="cursor: pointer"]').first()
    // Nothing is waited for between the tap and the key, so the text box has to be ready at once.
    // Just the end of its text is compared, as letters may be in it already.
    for (const [letter, place] of Object.entries({ a: clue, b: cell })) {
      await tap(page, place)
      await page.keyboard.type(letter)
      expect(await gameOn(page).getByRole('textbox').inputValue()).toMatch(new RegExp(`${letter}$`))
    }
  },
)

scenario("on a lesson's card, neither a finger's sweep nor a game's keys turn the card", async ({ visit, school }) => {
  const page = await calm(await visit({ as: 'teacher', touch: true }))
  const game = {
    type: 'learningActivity',
    blob: { learningActivityId: demoGame(school, 'WORD_SEARCH') },
    styles: { left: 100, top: 75, width: 600, height: 450 },
  }
  await presentToClass(page, school, await storeLesson(page, [game], []))
  await answerPrompt(page, 'Play', 'tap')
  // One word by keys and one by finger, both on the same card. Had either turned the card, the
  // score of 2 couldn't be reached.
  await keyboardOn(page).trace(...(await findWord(page, 'square')))
  const [first, last] = await findWord(page, 'triangle')
  await fingerDrag(page, cellAt(page, last), cellAt(page, first))
  await untilScore(page, 2, 7, 0)
})

scenario('an Arabic sentence, a Thai jumble and a Greek crossword are won', async ({ visit }) => {
  const page = await calm(await visit({ as: 'student1' }))
  const hands = mouseOn(page)
  async function play(title: string, ...activity: [string, (string | DatasetCell)[][]]): Promise<void> {
    await openPlayer(page, await storeActivity(page, ...activity))
    await gameOn(page).getByRole('dialog', { name: title }).waitFor()
    await answerPrompt(page, 'Play')
  }
  async function won(): Promise<void> {
    await gameButton(page, 'Play again').waitFor()
    await untilTold(page, 'Wrong answers: 0')
  }

  const text = 'هذا بيت كبير وذلك أيضا بيت.'
  // Words are counted from 0, so 1 and 5 are the two places of the same word. Either of the two
  // equal tiles must fit either gap, and Gap 2 is filled first to try that.
  await play('Missing words', 'MISSING_WORDS', [[{ text, selectedWords: gapsAt(text, [1, 5]) }]])
  await untilPage(page, 1)
  const across = async (place: Parameters<typeof pointOf>[0]) => (await pointOf(place)).x
  // In a line that runs from right to left, the first word lies to the right of the gap after it,
  // so its x is the larger one.
  expect(await across(gameOn(page).getByText('هذا'))).toBeGreaterThan(await across(freePlace(page, 'Gap 1')))
  for (const gap of ['Gap 2', 'Gap 1']) await hands.carry('بيت', gap)
  await takePicture(page, 'games/an Arabic sentence')
  await won()

  await play('Word jumble', 'WORD_JUMBLE', [['butterfly', 'ผีเสื้อ']])
  await untilPage(page, 1)
  // Seven code points make four tiles, because vowel signs and tone marks stay with their
  // consonant.
  await spell(page, hands, ['ผี', 'เ', 'สื้', 'อ'])
  await hands.press(gameButton(page, 'Check'))
  await won()

  await play('Crossword', 'CROSSWORD', [
    ['sun', 'ΉΛΙΟΣ'],
    ['wolf', 'ΛΎΚΟΣ'],
  ])
  // The words are stored in capitals and answered in small letters, one of them with its accent as
  // a separate code point. Both must count as right.
  expect(await answerClues(page, { sun: 'ήλιος', wolf: 'λύκος'.normalize('NFD') })).toBe(2)
  await won()
})
