/*
 * Turns a template's shares into areas in pixels. Areas are stacked from the top in the order of
 * the template, and the parts of an area stand side by side from the left border. An area's own
 * box spans its parts, and both are reachable on the same object.
 */
import type { Size } from '#foundation/utils/geometry.ts'
import type { LayoutTemplate } from './LAYOUTS.ts'

/** In pixels of the stage, by its centre. */
export interface Area extends Size {
  x: number
  y: number
}

export interface Layout<Template extends LayoutTemplate = LayoutTemplate> extends Omit<LayoutTemplate, 'areas'> {
  areas: { [Name in keyof Template['areas']]: Area & { [Part in keyof Template['areas'][Name]]: Area } }
}

/**
 * On a stage of 1000 by 500, the columns 0.62 and 0.32 become 620 and 320 wide. With a border and
 * a gap of 20 each, their centres lie at x 330 and 820, and their area is 620 + 20 + 320 = 960
 * wide.
 */
export function buildLayout<Template extends LayoutTemplate>(template: Template, stage: Size): Layout<Template> {
  const scale = ({ width, height }: Size) => ({ width: width * stage.width, height: height * stage.height })
  const contentSpacing = scale(template.contentSpacing)
  const { left, top } = template.borderPadding
  const borderPadding = { left: left * stage.width, top: top * stage.height }
  const rightOf = (last: Area | undefined) =>
    last ? last.x + last.width / 2 + contentSpacing.width : borderPadding.left
  const below = (last: Area | undefined) =>
    last ? last.y + last.height / 2 + contentSpacing.height : borderPadding.top
  // Takes the upper left corner and answers with the centre.
  const at = (x: number, y: number, size: Size): Area => ({ ...size, x: x + size.width / 2, y: y + size.height / 2 })

  const areas: Record<string, Area> = {}
  let lastPart: Area | undefined
  let lastArea: Area | undefined
  for (const [name, shares] of Object.entries(template.areas)) {
    const parts: Record<string, Area> = {}
    for (const [index, [partName, share]] of Object.entries(shares).entries()) {
      // A first part starts at the left border again. `lastArea` serves here as a sign that an
      // area is complete: until then all parts share the top border, afterwards a part goes below
      // the one before it.
      lastPart = at(rightOf(index > 0 ? lastPart : undefined), below(lastArea && lastPart), scale(share))
      parts[partName] = lastPart
    }
    const sizes = Object.values(parts)
    const width = sizes.reduce((sum, part, index) => sum + part.width + (index > 0 ? contentSpacing.width : 0), 0)
    // The 0 is for an area without parts, where `Math.max` would give -Infinity.
    const height = Math.max(0, ...sizes.map((part) => part.height))
    lastArea = at(borderPadding.left, below(lastArea), { width, height })
    areas[name] = { ...parts, ...lastArea }
  }
  // The names are the template's.
  return { areas: areas as Layout<Template>['areas'], contentSpacing, borderPadding }
}

/** Cuts an area into an upper part of that height and a lower one, with a gap between them. */
export function splitArea({ x, y, width, height }: Area, upperHeight: number, gap: number): [Area, Area] {
  // A height of 300 around y 150, cut at 100 with a gap of 20, leaves 180 for the lower part. The
  // centres are then 50 and 210.
  const lowerHeight = height - upperHeight - gap
  return [
    { x, y: y - (height - upperHeight) / 2, width, height: upperHeight },
    { x, y: y + (height - lowerHeight) / 2, width, height: lowerHeight },
  ]
}
