import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { FORMULA_CLASS } from '#foundation/richText/keptMarkup.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { Component, NewComponent } from '../../model/Component.ts'
import { boundingBox, boxHolds } from '../controls/boundingBox.ts'
import { type Box, boxAround } from '../geometry/Point.ts'

const FONT_SIZE = 36
const LABEL_PADDING = 15

/** Handwriting and the text that takes its place. */
export interface TextConversion {
  strokes: Component[]
  component: NewComponent
}

/** The pen strokes whose middles lie in a box. Highlights and the eraser's strokes are no writing. */
export function strokesWithin(ink: readonly Component[], box: Box): Component[] {
  return ink.filter((stroke) => {
    const { center: x, middle: y } = boundingBox(stroke)
    return stroke.type === COMPONENT_TYPE.SCRIBBLE && stroke.blob.__groups?.[0]?.fill && boxHolds(box, { x, y })
  })
}

/** The strokes with the eraser's that came after the first of them, backmost first: what was rubbed out isn't read. */
export function withErasers(strokes: readonly Component[], ink: readonly Component[]): Component[] {
  const since = ink.slice(ink.findIndex((one) => strokes.includes(one)))
  return since.filter((one) => strokes.includes(one) || !one.blob.__groups?.[0]?.fill)
}

export function getSelectionBox(components: readonly Component[], margin = 15): Box | undefined {
  if (components.length === 0) return undefined
  const corners = components.map(boundingBox).flatMap(({ left, top, right, bottom }) => [
    { x: left - margin, y: top - margin },
    { x: right + margin, y: bottom + margin },
  ])
  return boxAround(corners)
}

export function getLabelSize(text: string): Size {
  const context = document.createElement('canvas').getContext('2d')
  if (context) context.font = `${FONT_SIZE}px "Open Sans"`
  return { width: (context?.measureText(text).width ?? 0) + LABEL_PADDING, height: FONT_SIZE + LABEL_PADDING }
}

/** Typeset, a formula is larger than its letters: it has room around its signs, and a fraction has two storeys. */
function getFormulaSize(latex: string): Size {
  const { width, height } = getLabelSize(latex.replace(/\\frac|[{}^]/g, '').replace(/[-+=<>]|\\[a-z]+/g, ' = '))
  return { width: width * 1.3, height: latex.includes('\\frac') ? height + FONT_SIZE : height }
}

/** A text box or formula where the strokes are, in the colour of the first. */
export function convertHandwriting(strokes: Component[], text: string, isMath: boolean): TextConversion {
  const { left = 0, top = 0 } = getSelectionBox(strokes, 0) ?? {}
  const { width, height } = isMath ? getFormulaSize(text) : getLabelSize(text)
  const words = isMath ? `<span class="${FORMULA_CLASS}">${escapeHtml(text)}</span>` : escapeHtml(text)
  const color = escapeHtml(strokes[0]?.blob.__groups?.[0]?.fill ?? '#000000')
  const content = `<p><span style="font-size: ${FONT_SIZE}px; font-family: Open Sans; color: ${color}">${words}</span></p>`
  // With room for the box's own padding, so that the line isn't broken.
  const styles = { left, top, width: Math.ceil(width) + LABEL_PADDING, height }
  return { strokes, component: { type: COMPONENT_TYPE.TEXT, styles, blob: { content } } }
}
