/*
 * Checks shape paths by their encoded text or extent, and then what depends on shapes: lines
 * joined to them, groups around them and the group that a press selects. The cases build small
 * cards from plain objects, without rendering anything. Expected values are written out as
 * numbers, so a change in rounding, vertex order or path format shows here.
 */
import { expect, test } from 'vitest'
import { outermost, withMembers } from '../../commands/groupComponents.ts'
import type { Component } from '../../model/Component.ts'
import { asShown, outermostGroups } from '../controls/selection.ts'
import { applyUpdateToAttachedShapes, applyUpdateToConnectedLines } from './connectedLines.ts'
import { CardGroups } from './groups.ts'
import { ShapePaths } from './ShapePaths.ts'
import { ALL_SHAPE_TYPES, OPEN_SHAPE_TYPES } from './shapeTypes.ts'

/**
 * The given blob is spread after the url, so a case can add joins, members or a transient id. The
 * cast lets it leave out other fields.
 */
const shape = (id: string, url: string, styles: object, blob = {}) =>
  ({ id, type: 'shape', ordinal: 0, styles, blob: { url, ...blob } }) as Component

/**
 * A type newly added to `ALL_SHAPE_TYPES` is tested without further work, unless it is one of
 * those excluded here.
 */
const BOXED = Object.values(ALL_SHAPE_TYPES).filter((type) => ![...OPEN_SHAPE_TYPES, 'polyline', 'hwr'].includes(type))

test.each(BOXED)('%s fills its box', (type) => {
  // Four different numbers, so that a mixed-up axis or a lost offset can't pass.
  expect(ShapePaths.pathFactory(type, 10, 20, 100, 50).calcExtrema()).toEqual({
    left: 10,
    top: 20,
    width: 100,
    height: 50,
  })
})

// The stretched polyline spans 16 by 4 and has to fill 20 by 20, so x grows by 1.25 and y by 5:
// its middle point lands at (7 - 2) * 1.25 = 6.25. The flat one has no height to stretch and stays
// at 0. The nudged line is measured from its own least x, 50 - 10 = 40, and not from its left of
// 30.
test.each([
  [
    'a closed line is a band',
    ShapePaths.line(0, 0, 10, 0, { closed: true, thickness: 2 }),
    'M0 1 L10 1 L10 -1 L0 -1 Z',
  ],
  ['a line of length 0', ShapePaths.line(5, 5, 5, 5, { closed: true, thickness: 2 }), 'M5 6 L5 6 L5 4 L5 4 Z'],
  ['a line in a box', ShapePaths.pathFactory('line', 10, 20, 30, 40), 'M10 20 L40 60'],
  [
    'a polyline is stretched',
    ShapePaths.polyline(
      [
        { x: 2, y: 6 },
        { x: 7, y: 2 },
        { x: 18, y: 6 },
      ],
      0,
      0,
      20,
      20,
    ),
    'M0 20 L6.25 0 L20 20 Z',
  ],
  [
    'a flat polyline',
    ShapePaths.polyline(
      [
        { x: 0, y: 6 },
        { x: 5, y: 6 },
      ],
      0,
      0,
      20,
      20,
      { closed: false },
    ),
    'M0 0 L20 0',
  ],
  [
    'a nudged line goes along with its box',
    ShapePaths.fromFundaraModel(shape('a', 'line', { left: 30, top: 10, x1: 50, y1: 10, x2: 10, y2: 30 })),
    'M40 0 L0 20',
  ],
])('%s', (_, path, text) => {
  expect(path.encode()).toBe(text)
})

test('a polyline without a number is refused', () => {
  expect(() => ShapePaths.polyline([{ x: 1 } as never], 0, 0, 1, 1)).toThrow('polyline requires an array')
})

test.each([
  [Math.PI / 2, 'M100 50 A50 50,0 0 1 50 100'],
  [1.5 * Math.PI, 'M100 50 A50 50,0 1 1 50 0'],
])('a recognised arc that sweeps %d is large only beyond half a turn', (sweepAngle, text) => {
  // Less the bounds' corner, the centre is at 50, 50, so angle 0 starts at 100, 50. A quarter turn
  // ends at 50, 100 with the large flag 0; three quarters end at 50, 0 with the flag 1.
  const primitives = [{ type: 'arc', p1: { x: 60, y: 70 }, majorRadius: 50, startAngle: 0, sweepAngle }]
  const bounds = { left: 10, top: 20, width: 100, height: 100 }
  const made = ShapePaths.createShapeComponentModelFromHWR({ model: 'arc', primitives }, bounds, { width: 2 })
  expect(made.styles).toMatchObject({ strokeWidth: 4, fill: 'transparent' })
  expect(ShapePaths.fromFundaraModel(made).encode()).toBe(text)
})

const box = shape('box', 'rect', { left: 10, top: 20, width: 100, height: 50 }, { transientId: 'first' })
const flipped = shape('flipped', 'rect', { left: 300, top: 0, width: 100, height: 50, transform: 'scaleX(-1)' })
/**
 * The tail names its shape by transient id, the head by plain id, as `flipped` has no other. Both
 * ways must resolve.
 */
const joins = { joinTail: 'first', joinTailVert: 2, joinHead: 'flipped', joinHeadVert: 0 }
const line = shape('line', 'pointer', { left: 0, top: 0, x1: 0, y1: 0, x2: 5, y2: 5 }, joins)

test('a line between two moved shapes follows both in one copy', () => {
  // Vertex 2 of the box is its lower right corner, 10 + 100 and 20 + 50. Vertex 0 of the flipped
  // shape would be at x 300, but mirrored it is seen at 400.
  const copies = applyUpdateToConnectedLines([box, flipped], [box, flipped, line])
  expect(copies.map(({ styles }) => styles)).toEqual([
    { x1: 110, y1: 70, x2: 400, y2: 0, left: 110, top: 0, width: 290, height: 70 },
  ])
  // The update works on copies, so the line passed in must keep its old ends.
  expect(line.styles.x1).toBe(0)
})

test('a join to a vertex that the shape lacks leaves the line', () => {
  const lost = { ...line, blob: { ...line.blob, joinTailVert: 4 } }
  expect(applyUpdateToConnectedLines([box], [lost])).toEqual([lost])
})

test('a moved line takes its shapes along, each once', () => {
  // The box is moving already and also joined to the line, so it mustn't be added again; only
  // `flipped` is new and goes to the end.
  const { movingComponents } = applyUpdateToAttachedShapes(
    { components: [box, flipped, line] },
    [line, box],
    [line, box],
  )
  expect(movingComponents.map(({ id }) => id)).toEqual(['line', 'box', 'flipped'])
})

test("a group's box lies around what is seen of the members that are left", () => {
  // Turned about its centre at 250, 10, this shape is seen from x 240 to 260 and y -40 to 60. With
  // the box that makes 10 to 260 across and -40 to 70 down. Sine and cosine aren't exact, hence
  // `closeTo`.
  const turned = shape('turned', 'rect', { left: 200, top: 0, width: 100, height: 20, transform: 'rotate(90deg)' })
  // The list holds an id that no component has and the group's own; both must drop out.
  const group = { ...shape('group', '', {}, { components: ['first', 'gone', 'turned', 'group'] }), type: 'group' }
  const { styles, blob } = new CardGroups([box, turned, group as Component]).withBounds(group as Component)
  expect(styles).toMatchObject({ left: 10, top: expect.closeTo(-40), width: 250, height: expect.closeTo(110) })
  expect(blob.components).toEqual(['first', 'turned'])
})

test('groups that hold each other lie around what they hold, and keep nobody going round', () => {
  const groups = ['one', 'two'].map((id, index) => {
    // Each group lists the other and the same shape, so a walk that doesn't remember where it has
    // been would never end.
    const components = [['two', 'one'][index]!, 'shape']
    return { id, type: 'group', styles: {}, blob: { components } }
  })
  const place = { left: 5, top: 5, width: 10, height: 10 }
  const card = [...groups, { id: 'shape', type: 'shape', styles: place, blob: {} }]
  expect(asShown(groups[0]!, card, { width: 800, height: 600 }).styles).toMatchObject(place)
  // Each component is held by some group, so none is outermost and no press selects a group.
  expect([withMembers(card, groups).length, outermost(card), outermostGroups(card).size]).toEqual([3, [], 0])
})

test('a press on a member selects the outermost group that holds it', () => {
  const part = (id: string, components?: string[]) => ({
    id,
    type: components ? 'group' : 'text',
    styles: {},
    blob: { components },
  })
  const inner = part('inner', ['a', 'b'])
  const outer = part('outer', ['inner'])
  const pair = part('pair', ['d', 'e'])
  // `c` is in no group, so it must be missing from the map, while `a` and `b` lead past `inner` to
  // `outer`.
  const card = [inner, part('a'), part('b'), part('c'), part('d'), part('e'), pair, outer]
  expect(outermostGroups(card)).toEqual(new Map(Object.entries({ d: pair, e: pair, a: outer, b: outer })))
})
