// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { toStoredDate } from '../document/storedDates.ts'
import {
  type BenchOptions,
  drag,
  findButton,
  listButtons,
  listTexts,
  nameOf,
  playGame,
  point,
  press,
  typeKey,
  wait,
} from '../engine/testBench.ts'
import { DisplayObject, type Point } from '../kit/DisplayObject.ts'
import { gapsAt } from './missing-words/gaps.ts'
import { writeSections } from './venn/vennSections.ts'

/** Cells are parted by "|". */
async function play(type: string, rows: string[], blob?: BenchOptions['blob'], more?: BenchOptions) {
  const engine = await playGame({ type, rows: rows.map((row) => row.split('|')), blob, ...more })
  const scores = engine.activityGame!.getScoreController()
  return {
    engine,
    // For example "1/2, 1 wrong": points so far, points to be had, and wrong attempts.
    score: () => `${scores.getCurrentScore()}/${scores.getMaxScore()}, ${scores.getIncorrectAttempts()} wrong`,
  }
}

const centreOf = (element: Element) => DisplayObject.around(element)!.toWorld()
/**
 * Places with the same label, in document order. Those that can't be reached, such as the ones on
 * another page, are left out, so an index counts what a player could drop on.
 */
const places = (name: string) =>
  [...document.querySelectorAll(`[role=group][aria-label="${name}"]`)].filter(
    (one) => DisplayObject.around(one)!.isReachable,
  )
const place = (name: string, index = 0): Point => centreOf(places(name)[index]!)
const buttonNames = (pattern: RegExp) =>
  listButtons()
    .map(nameOf)
    .filter((name) => pattern.test(name))

describe('tiles and places that look alike', () => {
  const year = toStoredDate(1969)
  // The diagram keeps its sections in the blob, so they are written here to agree with the rows of
  // its case: bat in both sections, cow in A alone.
  const venn = writeSections(
    ['A|bat|cow', 'B|bat'].map((row) => ({
      title: row[0]!,
      cells: row
        .split('|')
        .slice(1)
        .map((text) => ({ text })),
    })),
  )

  // Each case gives the game, its rows, the drags and the score they must end with. A drag names a
  // tile, a place and, where several places share that name, which of them. In the first, plum
  // goes to the place made for pear, and both still count, because the two places read the same.
  test.each<[string, string[], [string, string, number?][], string, BenchOptions['blob']?]>([
    [
      'MATCHING',
      ['fruit|pear', 'fruit|plum'],
      [
        ['plum', 'fruit', 0],
        ['pear', 'fruit', 1],
      ],
      '2/2, 0 wrong',
    ],
    [
      'MATCHING',
      ['2+2|4', '1+3|4', '1+1|2'],
      [
        ['4', '1+1'],
        ['4', '1+3'],
        ['4', '2+2'],
        ['2', '1+1'],
      ],
      '3/3, 1 wrong',
    ],
    [
      'SEQUENCING',
      ['la', 'di', 'la', '|left by another game'],
      [
        ['la', 'Place 3'],
        ['la', 'Place 1'],
        ['di', 'Place 2'],
      ],
      '3/3, 0 wrong',
    ],
    [
      'TIMELINE',
      [`a|||${year}`, `b|||${year}`, `c||July|${year}`],
      [
        ['c', '1969'],
        ['b', '1969', 0],
        ['a', '1969', 1],
        ['c', 'July'],
      ],
      '3/3, 1 wrong',
    ],
    // The second bat would take the cow's slot.
    [
      'CATEGORIZE',
      ['A||bat', 'B||bat', 'A||cow'],
      [
        ['bat', 'A'],
        ['bat', 'A'],
        ['bat', 'B'],
        ['cow', 'A'],
      ],
      '3/3, 1 wrong',
    ],
    [
      'VENN_DIAGRAM',
      ['A||bat', 'A||cow', 'B||bat'],
      [
        ['bat', 'A'],
        ['bat', 'A'],
        ['bat', 'B'],
        ['cow', 'A'],
      ],
      '3/3, 1 wrong',
      venn,
    ],
  ])('stand in for each other in %s: %j', async (type, rows, moves, result, blob) => {
    const { score } = await play(type, rows, blob)
    // The place is looked up anew for each drag, since the drop before may have changed the
    // layout.
    for (const [tile, name, index] of moves) await drag(tile, place(name, index))
    expect(score()).toBe(result)
  })
})

// Two items have just one order that isn't the solution, so each seed has to give b before a.
test.each([1, 2, 3, 4])('a bank never starts solved (seed %i)', async (seed) => {
  await play('SEQUENCING', ['a', 'b'], {}, { surroundings: { random: seededRandom(seed) } })
  expect(buttonNames(/^.$/)).toEqual(['b', 'a'])
})

describe('a labelled diagram', () => {
  // Points are shares of the picture, from its left and upper edges: [0.5, 1] is the middle of the
  // lower edge.
  const blobOf = (...points: [number, number][]) => ({
    labeledImage: { image: '400x100' },
    labeledData: { points: points.map(([left, top]) => ({ left, top })) },
  })

  test('counts another dot as wrong and empty ground as nothing; labels that swap give one point each', async () => {
    const { score } = await play('LABELLED_DIAGRAM', ['top', 'foot'], blobOf([0.5, 0], [0.5, 1]))
    const [top, foot] = [findButton('top'), findButton('foot')]
    const { x, y } = place('Point 1')
    // The dots lie on the upper and lower edges, so they are one picture height apart: at 4 to 1,
    // a width of 560 gives 140.
    expect(place('Point 2').y - y).toBeCloseTo((592 - 32) / 4)
    // 23 beside the dot is empty ground and costs nothing, while 21 further down still hits it:
    // the reach of a dot ends between the two.
    await drag('top', { x: x + 23, y })
    await drag('top', place('Point 2'))
    // The one wrong attempt is the drop on the other dot. The label top still lies below foot
    // here; once both are on their dots it is the other way round.
    expect([score(), centreOf(top).y > centreOf(foot).y]).toEqual(['0/2, 1 wrong', true])
    await drag('top', { x: x + 21, y })
    await drag('foot', place('Point 2'))
    expect([score(), centreOf(top).y > centreOf(foot).y]).toEqual(['2/2, 1 wrong', false])
  })

  test('is won although two dots lie on each other', async () => {
    const { score } = await play('LABELLED_DIAGRAM', ['a', 'b'], blobOf([0.5, 0.5], [0.5, 0.5]))
    // The label of the second dot comes first, at a spot where both dots could take it. Had it
    // been judged by the first dot alone, it would have been wrong.
    for (const label of ['b', 'a']) await drag(label, place('Point 1'))
    expect(score()).toBe('2/2, 0 wrong')
  })
})

describe('pelmanism', () => {
  // Two cards for each row: 7 rows make 14, as 4 + 4 + 4 + 2. Thirteen rows would make 26, but 24
  // are expected, so one pair is left out.
  test.each([
    [7, [4, 4, 4, 2]],
    [9, [5, 5, 5, 3]],
    [13, [6, 6, 6, 6]],
  ])('lays %i rows out as %j, with no text face down', async (count, rows) => {
    const { engine } = await play(
      'PELMANISM',
      Array.from({ length: count }, (_, row) => `t${row}`),
    )
    const heights = buttonNames(/^Card/).map((name) => centreOf(findButton(name)).y)
    // Cards of equal height on the stage form a row. A set keeps the order of insertion, so the
    // counts run in the order of the cards.
    expect([...new Set(heights)].map((y) => heights.filter((other) => other === y).length)).toEqual(rows)
    // A text that was merely hidden would still be found in the document.
    expect(engine.stage.world.element.textContent).toBe('')
  })

  test('leaves a wrong pair up for a second, and takes no press meanwhile or on an open card', async () => {
    // With this seed the first two cards are no pair.
    const { score } = await play('PELMANISM', ['a|A', 'b|B', 'c|C'], { pelmanismMode: 'DIFFERENT' })
    await press('Card 1')
    // An open card has a colon in its name. Pressing it again must not make it the second card of
    // the pair.
    await press(buttonNames(/:/)[0]!)
    await press('Card 2', 400)
    // Comes 400 ms after the second card, while the pair is still up. Another 900 ms later two
    // cards are open, not three, and the press isn't made up for afterwards.
    await press('Card 3', 900)
    expect([buttonNames(/:/).length, score()]).toEqual([2, '0/3, 1 wrong'])
    await wait()
    expect(buttonNames(/:/)).toEqual([])
  })
})

describe('a crossword', () => {
  const field = () => document.querySelector('input')!
  const selected = () => nameOf(document.querySelector('[aria-current]')).replace(/^\d+\. /, '')
  // A cell has a name only if a word starts there: the number of that word's clue.
  const cells = () => [...document.querySelectorAll<HTMLElement>('[aria-hidden] > .mod-takes-input')]
  async function answer(text: string): Promise<void> {
    field().value = text
    typeKey('Enter')
    await wait()
  }

  test('plays every word, hides their letters, and takes an answer in any case', async () => {
    const { engine, score } = await play('CROSSWORD', ['road|Straße', 'cold|ice tea', 'wet|mud'])
    // From clue to answer, each written differently from its row: SS for ß, a hyphen for the
    // space, other capitals.
    const words: Record<string, string> = { road: 'STRASSE', cold: 'Ice-Tea', wet: 'mud' }
    const letters = () => listTexts(engine).filter((text) => /^\p{L}$/u.test(text))
    for (const text of [' ', 'wrong']) await answer(text)
    // A blank answer isn't counted, so there is one wrong attempt, not two. The wrong text stays
    // in the field to be corrected, and no letter has been given away.
    expect([score(), field().value, letters()]).toEqual(['0/3, 1 wrong', 'wrong', []])
    await answer(words[selected()]!)
    expect(field().value).toBe('')
    const heard = [...document.querySelector('[role=status]')!.children].map(nameOf)
    // The result is announced first, then the clue that is selected next.
    expect(heard).toEqual(['Right! 1 of 3.', expect.stringContaining(selected())])
    for (const _ of [2, 3]) await answer(words[selected()]!)
    // ß stays one letter, so the words have 6 + 6 + 3 = 15. The first two share one cell, and mud,
    // which has no letter in common with them, lies apart: 14.
    expect([score(), letters().length]).toEqual(['3/3, 1 wrong', 14])
  })

  test('takes the other word at a second press on a crossing, and an Arabic word runs from the right', async () => {
    await play('CROSSWORD', ['moon|قمر', 'sun|شمس'])
    // The words share their middle letter, so the second cell of the first word is the crossing.
    const crossing = cells()[1]!
    const clues = [1, 2, 3].map(() => {
      point('down', crossing)
      point('up', crossing)
      return selected()
    })
    // The second press goes over to the other word, and the third comes back to the first.
    expect([clues[0] === clues[1], clues[0] === clues[2]]).toEqual([false, true])
    const across = cells().filter((cell) => centreOf(cell).y === centreOf(crossing).y)
    // The first cell with a name is the numbered start of the word. It lies to the right of the
    // crossing, though the letter comes earlier in the word.
    expect(centreOf(across.find(nameOf)!).x).toBeGreaterThan(centreOf(crossing).x)
  })

  test('shows fifteen words whole on a card of 4:3', async () => {
    const words = 'Nile night large cow apple ice Pacific lion spider ear elephant mountain river school teacher'
    await play(
      'CROSSWORD',
      words.split(' ').map((word) => `${word}|${word}`),
    )
    expect(cells().filter((cell) => !DisplayObject.around(cell)!.isShownAt(centreOf(cell)))).toEqual([])
  })

  test('pans far enough to show every cell, and to the start of a chosen word', async () => {
    const { engine } = await play(
      'CROSSWORD',
      [...'BCDFGHJKLMNP'].map((letter) => `${letter}|${letter}AEIOUSTRAEIOUS${letter}`),
    )
    const isShown = (cell: Element) => DisplayObject.around(cell)!.isShownAt(centreOf(cell))
    // Without this, the checks below would hold even if nothing could be panned.
    expect(cells().every(isShown)).toBe(false)
    for (const cell of cells()) {
      point('down', cell)
      // Each cell is dragged to the same point of the stage. If panning stopped too early for one
      // near an edge, it would stay out of sight.
      point('move', cell, { x: 264, y: 261 })
      point('up', cell, { x: 264, y: 261 })
      expect(isShown(cell)).toBe(true)
    }
    for (const clue of buttonNames(/^\d+\. /)) {
      await press(clue, 0)
      // The number before the dot in the clue is the name of the cell where its word starts.
      expect(isShown(cells().find((cell) => nameOf(cell) === clue.split('.')[0])!)).toBe(true)
    }
    // Neither panning nor choosing clues may count as an answer.
    expect(engine.activityGame!.getScoreController().getIncorrectAttempts()).toBe(0)
  })
})

describe('a word search', () => {
  const grid = () => listButtons().filter((button) => /, row/.test(nameOf(button)))
  function cellsOf(word: string): HTMLElement[] {
    const all = grid()
    const size = Math.sqrt(all.length)
    // From each cell one run goes right, in steps of 1, and one down, in steps of a whole row. In
    // a grid 10 wide, a word of 5 can't run right from column 6 on, as it would wrap into the next
    // row. Runs that leave the grid at the bottom get too short to match.
    const runs = all.flatMap((_, start) =>
      (start % size > size - word.length ? [size] : [1, size]).map((step) =>
        [...word].map((_, at) => all[start + at * step]!),
      ),
    )
    return runs.find((run) => run.map((cell) => cell?.textContent).join('') === word)!
  }
  // Without stops this is a plain press on one letter. The moves jump from stop to stop and report
  // nothing for the cells between.
  function trace(from: HTMLElement, ...stops: Point[]): void {
    point('down', from)
    for (const stop of stops) point('move', from, stop)
    point('up', from, stops.at(-1))
  }

  test('ends a selection when it is found, also by one quick sweep; one letter is wrong, a filler nothing', async () => {
    const { score } = await play('WORD_SEARCH', ['house', 'tram'])
    const [house, tram] = [cellsOf('HOUSE'), cellsOf('TRAM')]
    const marks = (cell: HTMLElement) => [cell.className, cell.role, cell.childElementCount].join()
    // Class, role and child count are the same for every cell, so the markup doesn't tell the
    // letters of a word from the fillers.
    expect(new Set(grid().map(marks)).size).toBe(1)
    trace(grid().find((cell) => ![...house, ...tram].includes(cell))!, centreOf(tram[0]!))
    trace(tram[1]!)
    trace(tram[1]!, { x: 0, y: 0 }, centreOf(tram[0]!))
    // The filler cost nothing; the single letter and the short trace after it cost one attempt
    // each.
    expect(score()).toBe('0/2, 2 wrong')
    // Traced backwards in one jump. The word is found at its first letter, so the stops after that
    // add no wrong attempt, and neither does tracing it again below.
    trace(house[4]!, centreOf(house[0]!), centreOf(house[1]!), { x: 0, y: 0 })
    trace(house[0]!, centreOf(house[4]!))
    expect(score()).toBe('1/2, 2 wrong')
  })

  // The numbers are the first and last cell of the trace. In biene, ei is read backwards, from
  // cell 2 to cell 1. The long word must still count after the short one took some of its cells.
  test.each([
    ['sun', 'sunset', 0, 2],
    ['ei', 'biene', 2, 1],
  ])('takes %s where it is traced inside %s', async (short, long, from, to) => {
    const { score } = await play('WORD_SEARCH', [short, long])
    const cells = cellsOf(long.toUpperCase())
    trace(cells[from]!, centreOf(cells[to]!))
    trace(cells[0]!, centreOf(cells.at(-1)!))
    expect(score()).toBe('2/2, 0 wrong')
  })
})

test('missing words keep their gaps when rows are dropped, page round the ends and score by sentence', async () => {
  // Words 0, 1 and 3 become gaps: The, the animal and the. If a dropped row shifted the gaps
  // against their sentences, the animal would no longer belong in gap 2.
  const rows = ['The cat saw the dog', 'The owl saw the fox', 'The bee saw the ant'].map((text) => [
    { text, selectedWords: gapsAt(text, [0, 1, 3]) },
  ])
  const { engine, score } = await play('MISSING_WORDS', [], { numberOfItemsToUse: 2 }, { rows: [[''], ...rows] })
  // Going back from the first of two pages leads to the last, and going on from there leads round
  // to the first.
  for (const [page, result] of [
    ['Previous page', '1/2, 0 wrong'],
    ['Next page', '2/2, 0 wrong'],
  ]) {
    await press(page!)
    // Which two of the three sentences are played isn't fixed, so the animal is read from the
    // tiles on the page.
    const [animal = ''] = buttonNames(/^(cat|owl|bee)$/)
    await drag('the', place('Gap 1'))
    await drag(animal, place('Gap 2'))
    // Two of three gaps are filled, which gives no point yet. The and the have changed places, and
    // still neither counts as wrong.
    expect(score()).not.toBe(result)
    await drag('The', place('Gap 3'))
    expect(score()).toBe(result)
  }
  expect(engine.activityGame!.getStateController().getCurrentState()).toBe('GAME_OVER')
})

describe('a jumble', () => {
  // The letters in the order in which they lie; the tile for a blank is named Space.
  const spelled = () => buttonNames(/^(.|Space)$/).join('')

  test('makes way for a dragged letter, scores by what is spelled, and then is locked', async () => {
    const { score } = await play('WORD_JUMBLE', ['chick|Eep', 'x|a b'])
    await press('Check')
    // As the word doesn't start solved, P isn't last yet. Dropped far to the right it goes to the
    // end, and the two letters E may stand either way round.
    await drag('P', { x: 800, y: 300 })
    await press('Check')
    expect([score(), buttonNames(/^(.|Check)$/)]).toEqual(['1/2, 1 wrong', []])
  })

  test('counts a double press once', async () => {
    const { score } = await play('WORD_JUMBLE', ['chick|Eep', 'x|a b'])
    // The next press comes 250 ms later, too early to count as an attempt of its own; the one
    // after a full wait does count.
    await press('Check', 250)
    await press('Check')
    expect(score()).toBe('0/2, 1 wrong')
    await press('Check')
    expect(score()).toBe('0/2, 2 wrong')
  })

  test('moves a lifted Arabic letter the way that the arrow points, and Escape puts it back', async () => {
    await play('WORD_JUMBLE', ['moon|قمر'])
    // The focus is on the first letter, which in Arabic lies furthest to the right.
    const [before, letter] = [spelled(), document.activeElement!]
    const { x } = centreOf(letter)
    // Enter lifts the letter. There is no place further right, so the first arrow changes nothing,
    // and the second swaps it with its left neighbour.
    for (const key of ['Enter', 'ArrowRight', 'ArrowLeft']) typeKey(key)
    await wait()
    expect([spelled(), centreOf(letter).x < x]).toEqual([before[1]! + before[0] + before[2], true])
    typeKey('Escape')
    expect([spelled(), document.activeElement]).toEqual([before, letter])
  })
})

// Each case has a stage size, then the number of rows and how many of their tiles must be in view,
// and whether a scroll bar is expected. The same 12 rows fit a height of 900, but at 600 only 8
// are seen.
test.each([
  ['a board shows all of a class’s usual lists', { width: 1920, height: 900 }, [12, 12], false],
  ['a phone too', { width: 780, height: 1500 }, [12, 12], false],
  ['a longer one scrolls', { width: 1920, height: 900 }, [20, 13], true],
  ['on a laptop no row gets too low for a finger', { width: 1280, height: 600 }, [12, 8], true],
])('%s', async (_, size, [count, seen], scrolls) => {
  const rows = Array.from({ length: count! }, (_, row) => [`country ${row}`, `capital ${row}`])
  const { stage } = await playGame({ type: 'MATCHING', rows, ...size })
  const tiles = listButtons().filter((button) => nameOf(button).startsWith('capital'))
  const bottomOf = (tile: Element) => DisplayObject.around(tile)!.toWorld().y + DisplayObject.around(tile)!.height / 2
  // A tile counts as seen if its lower edge is above 0.84 of the stage height, which is 756 of
  // 900.
  expect(tiles.filter((tile) => bottomOf(tile) < stage.height * 0.84)).toHaveLength(seen!)
  expect(listButtons().some((button) => nameOf(button) === lang.activity.player.scrollBar)).toBe(scrolls)
})
