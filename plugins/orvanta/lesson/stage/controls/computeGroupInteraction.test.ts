/*
 * Checks how a change to some boxes spreads over a card: from a group to its members, from shapes
 * to the line joined to them, and from a moved line to its own joins. The tests share one set of
 * records, and `change` lays new styles over some of them, runs `computeGroupInteraction` and
 * hands back the results by id.
 */
import { expect, test } from 'vitest'
import type { Component, ComponentBlob, ComponentStyles } from '../../model/Component.ts'
import { CardGroups } from '../geometry/groups.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { computeGroupInteraction } from './computeGroupInteraction.ts'
import { endsOf } from './moves/moveLineEnd.ts'

/**
 * Frozen styles and blobs make a write to a given record throw, as modules run in strict mode.
 */
const shape = (id: string, styles: ComponentStyles, blob: ComponentBlob = {}): Component =>
  Object.freeze({ id, type: 'shape', styles: Object.freeze(styles), blob: Object.freeze(blob) })

const a = shape('a', { left: 0, top: 0, width: 100, height: 50 })
const b = shape('b', { left: 200, top: 100, width: 60, height: 40, transform: 'rotate(30deg) scaleY(-1)' })
const c = shape('c', { left: 400, top: 0, width: 50, height: 50 })
/**
 * The arrow starts exactly on these vertices, 100, 0 of `a` and 400, 0 of `c`; a gap above 0.5
 * would part it.
 */
const joins = { url: 'pointer', joinTail: 'a', joinTailVert: 1, joinHead: 'c', joinHeadVert: 0 }
const arrow = shape('arrow', { left: 100, top: 0, x1: 100, y1: 0, x2: 400, y2: 0 }, joins)
const stale = { ...shape('group', { left: 7, top: 7, width: 1, height: 1 }, { components: ['a', 'b'] }), type: 'group' }
const components = [a, b, c, arrow, stale]
const group = new CardGroups(components).withBounds(stale)

function change(...changes: [Component, ComponentStyles][]) {
  const changed = changes.map(([component, styles]) => ({ ...component, styles: { ...component.styles, ...styles } }))
  const { movingComponents } = computeGroupInteraction(
    { components },
    changes.map(([component]) => component),
    changed,
  )
  return Object.fromEntries(movingComponents.map((component) => [component.id, component]))
}

test.each<ComponentStyles>([
  { left: 30, top: -20 },
  { transform: 'rotate(70deg)' },
  { transform: 'rotate(10deg) scaleX(-1)' },
])('every corner of a member goes where the group takes it by %j', (styles) => {
  const [from, to] = [transformOf(group), transformOf({ styles: { ...group.styles, ...styles } })]
  const after = change([group, styles])
  for (const member of [a, b]) {
    // Reads the corner's place inside the old group box, then puts that same place into the new
    // one.
    const goals = transformOf(member).corners.map((corner) => to.toCard(from.fromCard(corner)))
    const nearGoals = goals.map(({ x, y }) => ({ x: expect.closeTo(x, 2), y: expect.closeTo(y, 2) }))
    expect(transformOf(after[member.id]!).corners).toEqual(nearGoals)
  }
  // The turn goes into the members, and the group's own box is written back upright.
  expect(transformOf(after.group!).rangle).toBe(0)
})

test('a group that is made twice as wide stretches its members', () => {
  expect(change([group, { width: Number(group.styles.width) * 2 }]).a!.styles).toMatchObject({ width: 200, height: 50 })
})

test('a group whose stored box is out of date moves its members by as much as it moved', () => {
  // The stored left goes from 7 to 27, so `a` moves by 20 from 0, though the stored box doesn't
  // fit the members.
  expect(change([stale, { left: 27 }]).a!.styles).toEqual({ ...a.styles, left: 20 })
})

test('a line between two moved shapes follows with both ends', () => {
  const { arrow: moved } = change([a, { top: 100 }], [c, { top: 300 }])
  expect(endsOf(moved!)).toEqual([
    { x: 100, y: 100 },
    { x: 400, y: 300 },
  ])
  expect(moved!.blob).toEqual(joins)
})

test('a line that is nudged off its shapes is parted from them', () => {
  // Both ends now lie 20 from their vertices, so all four join fields go and only `url` stays.
  expect(change([arrow, { top: 20 }]).arrow!.blob).toEqual({ url: 'pointer' })
})
