/*
 * Drags the selected components over the card. Each one that is free to move gets the pointer's
 * way added to the position from its transform, then near guides pull its box, and the result is
 * written into the component's own styles. Line ends come last, as they follow from the snapped
 * left and top. The guides in the context are shared by the whole selection: a pull marks them
 * active and they are stretched along the box.
 */
import type { Component } from '../../../model/Component.ts'
import { transformOf } from '../../geometry/ShapePaths.ts'
import { boundingBox } from '../boundingBox.ts'
import { freedomsOf, restrictorsOf } from '../cardInteractions.ts'
import type { Guide, InteractionContext } from '../interaction.ts'

/** Nearer than this, in card units, a guide pulls. */
const SNAP_DISTANCE = 5

/** Moves components by the pointer's way, as far as their restrictors allow, and snaps them to the guides. */
export function translate(context: InteractionContext): Component[] {
  const { inBuilder, selectedComponents, startPointInCardSpace: start, currentPointInCardSpace: current } = context
  for (const component of selectedComponents) {
    if (!freedomsOf(component, inBuilder).move) continue
    const { axisX, axisY, snapToGrid = 0 } = restrictorsOf(component)
    // A grid of 0, the default, leaves values alone and so avoids dividing by zero. With 20, a
    // pointer at 47 counts as 40.
    const onGrid = (value: number) => (snapToGrid > 0 ? Math.round(value / snapToGrid) * snapToGrid : value)
    const { styles } = component
    const { x, y, w, h } = transformOf(component)
    // The names cross over: axisY holds left still and axisX holds top still.
    styles.left = x + (axisY ? 0 : onGrid(current.x) - start.x)
    styles.top = y + (axisX ? 0 : onGrid(current.y) - start.y)

    // A component's own guides would lie right at its edges and hold it in place.
    const foreign = (guides: Guide[] = []) => guides.filter(({ source }) => source !== component.id)
    const [xGuides, yGuides] = [foreign(context.guides?.xGuides), foreign(context.guides?.yGuides)]
    // Measured only now, since left and top have just been written. The pull is a distance, so it
    // can be added to styles even where the box differs from them.
    const box = boundingBox(component)
    const left = short(styles.left + pullOf(xGuides, box.left, box.center, box.right))
    const top = short(styles.top + pullOf(yGuides, box.top, box.middle, box.bottom))
    Object.assign(styles, { left, top })

    // The pull has moved the component, so its box is taken again. Guides for x run down the card
    // and are stretched by top and bottom, those for y by left and right.
    const snapped = boundingBox(component)
    widen(xGuides, snapped.top, snapped.bottom)
    widen(yGuides, snapped.left, snapped.right)

    const [x1, x2] = endsOf(styles.x1, styles.x2, left, w)
    const [y1, y2] = endsOf(styles.y1, styles.y2, top, h)
    Object.assign(styles, { x1, x2, y1, y2 })
  }
  return selectedComponents
}

/** How far the guides move a box along one axis. Every near one becomes active; the last decides. */
function pullOf(guides: Guide[], near: number, middle: number, far: number): number {
  let pull = 0
  // Pass 1 is the middle, which only inner guides pull; the two edges answer to the others. With
  // edges at 97 and 197 and outer guides at 100 and 201, the pull is first 3, then 4, and 4 is
  // returned.
  for (const [pass, place] of [near, middle, far].entries()) {
    for (const guide of guides) {
      if (guide.inner !== (pass === 1) || Math.abs(guide.value - place) >= SNAP_DISTANCE) continue
      guide.active = true
      pull = guide.value - place
    }
  }
  return pull
}

function widen(guides: Guide[], from: number, to: number): void {
  for (const guide of guides) {
    if (guide.active) Object.assign(guide, { from: Math.min(guide.from, from), to: Math.max(guide.to, to) })
  }
}

/** A line keeps its direction. */
function endsOf(tail: number | undefined, head: number | undefined, start: number, length: number): [number, number] {
  const end = short(start + length)
  // With ends 50 and 10, a start of 30 and a length of 40, the tail was the greater one, so the
  // ends become 70 and 30.
  return tail !== undefined && head !== undefined && tail <= head ? [start, end] : [end, start]
}

/**
 * Cuts off floating-point noise, so that 0.1 + 0.2 is stored as 0.3.
 */
const short = (value: number) => Number(value.toFixed(4))
