/*
 * Draws badge looks onto a recording canvas and compares the recorded calls as text. The box is
 * 100 by 100 around the origin, so an outline's fractions show up times 100. The last test covers
 * the records that the looks come from.
 */
import { expect, test } from 'vitest'
import { BadgeMetadataSchema, BadgeSchema } from '../model/badgeRecords.ts'
import { shapeOf } from './shapes.ts'

/** What a look draws into a box of 100 by 100 around the origin. */
function trace(look: object): string[] {
  const calls: string[] = []
  // One decimal hides floating-point noise, so a full circle of 2π is expected as 6.3.
  const round = (value: unknown) => (typeof value === 'number' ? Math.round(value * 10) / 10 + 0 : value)
  // Reading a property yields a function that records its name and arguments. Assignments such as
  // `lineWidth` land on the empty target and leave no entry.
  const context = new Proxy({} as CanvasRenderingContext2D, {
    get:
      (_, name: string) =>
      (...values: unknown[]) =>
        calls.push([name, ...values.map(round)].join(' ')),
  })
  const metadata = BadgeMetadataSchema(look)
  shapeOf(metadata).draw(context, 100, 100, metadata, { x: 0, y: 0 })
  return calls
}

// The defaults of 0.5 give the first row: the top is 0.1 * 0.5 - 0.5 = -0.45, the side 0.7 * 0.5 -
// 0.45 = -0.1.
test.each([
  ['a shield has a flat top and straight sides', {}, ['moveTo 0 -45', 'lineTo 40 -10']],
  ['an unknown shape is a shield', { badgeShape: 'constructor', topBend: 0 }, ['moveTo 0 -50']],
  [
    'inset corners are cut',
    { badgeShape: 'SHIELD_INSET_CORNER' },
    ['lineTo 30 -50', 'quadraticCurveTo 30 -40 40 -40', 'lineTo 40 -15'],
  ],
  ['sides never run up past the corners', { badgeShape: 'SHIELD_INSET_CORNER', inset: 1, base: 0 }, ['lineTo 40 -35']],
  [
    'a fancy shield is uneven',
    { badgeShape: 'FANCY_SHIELD', base: 1 },
    ['quadraticCurveTo 67 29.5 0 50', 'quadraticCurveTo -63 29.5 -40 -5'],
  ],
  [
    'a seal has three rings',
    { badgeShape: 'SEAL' },
    ['moveTo 0 -40', 'arc 0 0 36 0 6.3', 'arc 0 0 32 0 6.3', 'arc 0 0 34 0 6.3'],
  ],
])('%s', (_, look, calls) => {
  // Only the presence of these calls is checked, neither their order nor what else is drawn.
  expect(trace(look)).toEqual(expect.arrayContaining(calls))
})

// The count is rounded down to an even number: 0.2 gives 14 * 0.2 + 6 = 8.8, hence 8.
test.each([
  [0, 6],
  [0.2, 8],
  [0.5, 12],
  [1, 20],
])('a seal of %s has %i points, and ends where it began', (numberOfPoints, points) => {
  const curves = trace({ badgeShape: 'SEAL', numberOfPoints }).filter((call) => call.startsWith('bezier'))
  // Each point takes two curves, one out to its tip and one back.
  expect(curves).toHaveLength(2 * points)
  expect(curves.at(-1)).toMatch(/ 0 -40$/)
})

test('a badge reads its look from JSON text, keeps a 0, and has a default for all else', () => {
  const badge = BadgeSchema({ id: 'b', categoryObjectId: 'c', title: 'Star', name: 'Old', badgeMetadata: '{"base":0}' })
  // The title wins over the name when both are given.
  expect(badge).toMatchObject({ id: 'b', name: 'Star', points: 0, badgeMetadata: { base: 0, topBend: 0.5 } })
  expect(BadgeSchema({}).badgeMetadata).toMatchObject({ badgeShape: 'SHIELD', lightColor: '#4FC1E9' })
})
