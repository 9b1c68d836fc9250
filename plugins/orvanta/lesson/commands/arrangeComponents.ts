/*
 * Works out new places and turns for components as pure functions: the originals stay untouched
 * and changed copies are returned. Boxes are read from the styles through Transform, and placeAt
 * writes a single coordinate back.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '../model/Component.ts'
import { Transform } from '../stage/geometry/Transform.ts'

export type Axis = 'horizontal' | 'vertical'
export type Turn = 'CLOCKWISE' | 'COUNTER_CLOCKWISE' | 'FLIP_HORIZONTAL' | 'FLIP_VERTICAL'

/** Which part of each box is brought into line: its start, its middle or its end. */
export type Edge = 0 | 0.5 | 1

const AXES = { horizontal: { start: 'x', size: 'w' }, vertical: { start: 'y', size: 'h' } } as const

/** The box around the components, each taken unturned. */
export function selectionBounds(components: readonly Component[]) {
  // Needs at least one component: for an empty list Math.min gives Infinity and the box is
  // meaningless.
  const boxes = components.map(boxOf)
  const [left, top] = [Math.min(...boxes.map(({ x }) => x)), Math.min(...boxes.map(({ y }) => y))]
  const [right, bottom] = [Math.max(...boxes.map(({ x, w }) => x + w)), Math.max(...boxes.map(({ y, h }) => y + h))]
  return { left, top, width: right - left, height: bottom - top }
}

export function alignComponents(components: readonly Component[], axis: Axis, edge: Edge): Component[] {
  const { start, size } = AXES[axis]
  const bounds = Transform.fromFundaraStyles(selectionBounds(components))
  // The shared line lies at the same fraction of the common box as of each component. For a box
  // from 100 to 300 and edge 0.5 it is at 200, so a component 50 wide gets 200 - 25 = 175.
  const line = bounds[start] + bounds[size] * edge
  return components.map((component) => placeAt(component, axis, line - boxOf(component)[size] * edge))
}

/** The outer components stay; the gaps between neighbours become equal. */
export function distributeComponents(components: readonly Component[], axis: Axis): Component[] {
  const { start, size } = AXES[axis]
  const row = components.map((component) => ({ component, box: boxOf(component) }))
  row.sort((a, b) => a.box[start] - b.box[start])
  const [first, last] = [row[0]?.box, row.at(-1)?.box]
  if (!first || !last || row.length < 2) return [...components]
  const taken = row.reduce((sum, { box }) => sum + box[size], 0)
  // The free space is split evenly, and is negative when the boxes overlap. Starts 0, 30, 90 with
  // widths 10, 20, 10 span 100 and fill 40, so each gap is 30 and the starts become 0, 40, 90.
  const gap = (last[start] + last[size] - first[start] - taken) / (row.length - 1)
  let place = first[start]
  return row.map(({ component, box }) => {
    const placed = placeAt(component, axis, place)
    place += box[size] + gap
    return placed
  })
}

export function turnComponent(component: Component, turn: Turn): Component {
  const box = boxOf(component)
  // Three quarters of a turn end where a quarter turn back would.
  if (turn === 'CLOCKWISE') box.rotate(Math.PI / 2)
  else if (turn === 'COUNTER_CLOCKWISE') box.rotate(1.5 * Math.PI)
  else if (turn === 'FLIP_HORIZONTAL') box.scale(-box.sx, box.sy)
  else box.scale(box.sx, -box.sy)
  const { transform, 'transform-origin': origin } = box.storedStyles
  const { styles } = component
  // A straight line has no extent across; anything else without a size is a sound, which is as large as its player.
  const size =
    component.type === COMPONENT_TYPE.SHAPE ? {} : { width: styles.width || 356, height: styles.height || 12 }
  // left and top stay as stored; only the transform, its origin and a missing size are written.
  return { ...component, styles: { ...styles, ...size, transform, 'transform-origin': origin } }
}

export function moveComponent(component: Component, across: number, down: number): Component {
  const { x, y } = boxOf(component)
  // Moves along one axis per call: down counts only when across is 0.
  return across ? placeAt(component, 'horizontal', x + across) : placeAt(component, 'vertical', y + down)
}

function placeAt(component: Component, axis: Axis, place: number): Component {
  return { ...component, styles: { ...component.styles, [axis === 'horizontal' ? 'left' : 'top']: place } }
}

const boxOf = ({ styles }: Component): Transform => Transform.fromFundaraStyles(styles)
