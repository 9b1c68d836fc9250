import type { ShapeType } from '#lesson/stage/geometry/shapeTypes.ts'

export type OfferedShape = Exclude<ShapeType, 'hwr'>

const POLYGONS = [
  'rect',
  'roundedRect',
  'circle',
  'triangle',
  'rightTriangle',
  'pentagon',
  'hexagon',
  'octagon',
] as const
const STARS = ['four_star', 'star', 'eight_star', 'twelve_star'] as const
const SLANTED = ['parallelogram', 'trapezoid'] as const

/** What can be added to a card, in the order of the panel. */
export const CARD_SHAPES: readonly OfferedShape[] = [
  ...(['line', 'pointer', 'dual_pointer', 'hline', 'vline'] as const),
  ...POLYGONS,
  ...STARS,
  ...SLANTED,
  ...(['arrow', 'smiley', 'speech_bubble', 'checkmark', 'polyline'] as const),
]

/** What the hole of a spotlight can look like. */
export const SPOTLIGHT_SHAPES: readonly OfferedShape[] = [
  ...POLYGONS,
  ...SLANTED,
  ...STARS,
  'arrow',
  'speech_bubble',
  'smiley',
]
