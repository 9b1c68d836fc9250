import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import type { ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { ShapePaths } from '#lesson/stage/geometry/ShapePaths.ts'
import { blendStyles } from '../style/restyle.ts'

export interface Place {
  top: number
  left: number
}

const SIZE = 100
const STEP = 30
/** More steps than the cascade has places on any card. */
const MOST_STEPS = 5000

/** Where the last shape was put, on whichever card. */
let cursor: Place | undefined

/** A shape for the next place of the cascade, in the look that the last shape was given. */
export function newShape(type: string, card: Card): NewComponent {
  cursor = nextShapePlace(card, cursor)
  const { top, left } = cursor
  const [width, height] = [type === 'vline' ? 0 : SIZE, type === 'hline' ? 0 : SIZE]
  const box = { top, left, width, height, x1: left, y1: top, x2: left + width, y2: top + height }
  return ShapePaths.createShapeComponentModel(type, { ...box, ...lastShapeStyles() })
}

export function lastShapeStyles(): ComponentStyles {
  const last = LessonToolStore
  const visible = (color: string, otherwise: string) => (color === 'transparent' ? otherwise : color)
  return blendStyles({
    fill: visible(last.lastShapeComponentFill, '#dadada'),
    stroke: visible(last.lastShapeComponentBorder, '#8f8f8f'),
    strokeWidth: last.lastShapeComponentBorderWidth,
    strokeDashArray: last.lastShapeComponentBorderStyle,
    baseOpacity: last.lastShapeComponentOpacity / 100,
    fillOpacity: last.lastShapeComponentFillOpacity / 100,
    strokeOpacity: last.lastShapeComponentBorderOpacity / 100,
  })
}

/** One step down and to the right of the last place, and on while a shape stands exactly there. */
export function nextShapePlace(card: Card, last?: Place): Place {
  const { width, height } = getCardSize(card)
  const shapes = card.components.filter(({ type }) => type === COMPONENT_TYPE.SHAPE)
  const taken = new Set(shapes.map(({ styles }) => `${styles.top} ${styles.left}`))
  const advance = (place: number, size: number) => (place > 0.75 * size ? 100 : place + STEP)
  let { top, left } = last ?? { top: 0.25 * height - STEP, left: 0.5 * width - STEP }
  for (let step = 0; step === 0 || (step < MOST_STEPS && taken.has(`${top} ${left}`)); step++) {
    top = advance(top, height)
    left = advance(left, width)
  }
  return { top, left }
}
