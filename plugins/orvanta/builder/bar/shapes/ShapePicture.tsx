/*
 * Draws shapes as icons in a box of 20 by 20 units and wraps them as choices for a picker.
 * Pointers are drawn by `renderPointer`; other shapes become one filled path, taken from `PATHS`
 * where there is an entry and from `ShapePaths.pathFactory` otherwise.
 */
import { lang } from '#foundation/locale/lang.ts'
import { renderPointer } from '#lesson/stage/geometry/renderPointer.tsx'
import { ShapePaths } from '#lesson/stage/geometry/ShapePaths.ts'
import type { ToolChoice } from '../base/dropdownParts.tsx'
import type { OfferedShape } from './shapeLists.ts'

/**
 * Corners within the 20 by 20 box, in drawing order: [2, 6] becomes { x: 2, y: 6 }.
 */
const POLYLINE = [
  [2, 6],
  [7, 2],
  [18, 6],
  [13, 10],
  [16, 17],
  [6, 19],
  [9, 13],
].map(([x = 0, y = 0]) => ({ x, y }))

/**
 * An entry here wins over the general factory. The values are functions, so a path is built only
 * when its shape is drawn.
 */
const PATHS: Partial<Record<OfferedShape, () => unknown>> = {
  // The path is filled and not stroked, so a line needs an area: this one is a bar 20 wide and 2
  // high.
  hline: () => ShapePaths.rect(0, 8, 20, 2),
  vline: () => ShapePaths.rect(8, 0, 2, 20),
  line: () => ShapePaths.line(0, 20, 20, 0, { closed: true, thickness: 2 }),
  polyline: () => ShapePaths.polyline(POLYLINE, 0, 0, 20, 20, { closed: true }),
  roundedRect: () => ShapePaths.roundedRect(0, 0, 20, 20, 3),
}

/** A shape as a small picture in the colour of the text. */
export function ShapePicture({ type }: { type: OfferedShape }) {
  // Kept out of the path branch, as `renderPointer` strokes its line and adds a head; its last
  // argument is true only for `dual_pointer`.
  const isPointer = type === 'pointer' || type === 'dual_pointer'
  return (
    <svg className="ov-shape-picture" viewBox="0 0 20 20" width={20} height={20} aria-hidden="true">
      {isPointer ? (
        renderPointer(
          'M 0 20 20 0',
          { stroke: 'currentColor', strokeWidth: 2, headHalfWidth: 4 },
          type === 'dual_pointer',
        )
      ) : (
        <path
          d={String(PATHS[type]?.() ?? ShapePaths.pathFactory(type, 0, 0, 20, 20))}
          fill="currentColor"
          fillRule="evenodd"
        />
      )}
    </svg>
  )
}

export function shapeChoices(types: readonly OfferedShape[]): ToolChoice<OfferedShape>[] {
  // Keeps the order of `types`, and each shape needs a text under its own name in `lang`.
  return types.map((value) => ({
    value,
    text: lang.card.components.shapes[value],
    picture: <ShapePicture type={value} />,
  }))
}
