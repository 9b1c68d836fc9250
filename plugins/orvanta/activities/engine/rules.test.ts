/*
 * Checks three rules of the engine without opening a game: the order of state hooks, the
 * arithmetic of layouts and the choice of rows. The rows take the way of real ones, from the
 * builder's form through the conversion to the selection. Chance comes from a seed, so each run
 * chooses the same rows.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { convertFromBuilder } from '../document/builderForm.ts'
import type { BuilderBlob } from '../document/LearningActivity.ts'
import { buildLayout } from './buildLayout.ts'
import { LAYOUTS } from './LAYOUTS.ts'
import { StateController } from './StateController.ts'
import { selectRows } from './selectRows.ts'

test('a state runs the hooks of the one that is left, then its own, and only then holds', () => {
  const states = new StateController()
  const heard: string[] = []
  // Notes the state that holds during the call. On entering a state that is still the old one,
  // which shows that the new one is set last.
  const hook = (name: string) => () => heard.push(`${name} in ${states.getCurrentState()}`)
  states.addOnEnterPauseGameMethod(hook('pause'))
  states.addOnExitPauseGameMethod(hook('resume'))
  states.addOnExitStartGameMethod(hook('begin'))
  // A hook that is added while the exit hooks run still gets its turn in the same round.
  states.addOnExitStartGameMethod(() => states.addOnExitStartGameMethod(hook('late')))
  // PAUSE_GAME comes twice because setting the state that already holds leaves and enters it
  // again.
  for (const state of ['START_GAME', 'PAUSE_GAME', 'PAUSE_GAME', 'GAME_OVER', 'PLAYING_GAME'] as const)
    states.setState(state)
  expect(heard.join(', ')).toBe(
    'begin in START_GAME, late in START_GAME, pause in START_GAME, resume in PAUSE_GAME, pause in PAUSE_GAME, resume in PAUSE_GAME',
  )
})

test('a layout puts the first area side by side, and later ones below', () => {
  const template = {
    areas: {
      content: { game: { width: 0.6, height: 0.7 }, bank: { width: 0.325, height: 0.7 } },
      hud: { strip: { width: 0.95, height: 0.1 } },
    },
    contentSpacing: { width: 0.025, height: 0.05 },
    borderPadding: { left: 0.025, top: 0.05 },
  }
  const area = (width: number, height: number, x: number, y: number) => ({ width, height, x, y })
  // Places are centres. The left border is 20, so the game, 480 wide, lies at 20 + 240 = 260;
  // after a gap of 20 the bank starts at 520 and lies at 520 + 130 = 650.
  expect(buildLayout(template, { width: 800, height: 600 }).areas).toEqual({
    content: { ...area(760, 420, 400, 240), game: area(480, 420, 260, 240), bank: area(260, 420, 650, 240) },
    hud: { ...area(760, 60, 400, 510), strip: area(760, 60, 400, 510) },
  })
})

test.each(Object.entries(LAYOUTS))('%s fills the stage without leaving it', (_, template) => {
  const { areas } = buildLayout(template, { width: 1000, height: 1000 })
  for (const { x, width } of Object.values(areas))
    expect([x, width]).toEqual([expect.closeTo(500), expect.closeTo(960)])
  expect(areas.hudArea.y + areas.hudArea.height / 2).toBeCloseTo(975)
})

/** Ten rows, of which the first has no item in its first column and the fifth is blank. */
function select(settings: BuilderBlob, seed = 0) {
  const content = Array.from({ length: 10 }, (_, row) => [{ text: `a${row}`, row }, { text: `b${row}` }])
  // Leaves eight rows that can be played: 1 to 3 and 5 to 9.
  const rows = content.with(0, [{}, { text: 'b0' }] as never).with(4, [{ text: ' ', row: 4 }, { text: '' }])
  const document = convertFromBuilder({ blob: { ...settings, content: rows } })
  return selectRows(document.content!, document.blob!, seededRandom(seed))
}

test.each<[BuilderBlob, number[]]>([
  [{}, [8, 8]],
  [{ numberOfItemsToUse: 0 }, [8, 8]],
  [{ numberOfItemsToUse: 3, randomizeItems: false }, [8, 8]],
  [{ numberOfItemsToUse: 3 }, [3, 3]],
  [{ numberOfItemsToUse: 50 }, [8, 8]],
])('with %j the columns keep %j items', (settings, counts) => {
  expect(select(settings).map(({ items }) => items.length)).toEqual(counts)
})

test('chosen rows stay whole and in order, and any filled one may be among them', () => {
  const seen = new Set<number>()
  for (let seed = 0; seed < 40; seed++) {
    const [fronts, backs] = select({ numberOfItemsToUse: 3 }, seed)
    const rows = fronts!.items.map(({ ordinal }) => ordinal)
    // The default sort compares as text, which is right here because the ordinals have one digit.
    expect(rows).toEqual(rows.toSorted())
    expect(backs!.items.map(({ text }) => text)).toEqual(rows.map((row) => `b${row}`))
    // The extras are paired by position, so this fails if rows are dropped before the pairing.
    expect(fronts!.items.map(({ extra }) => extra.row)).toEqual(rows)
    for (const row of rows) seen.add(row)
  }
  expect([...seen].sort()).toEqual([1, 2, 3, 5, 6, 7, 8, 9])
})
