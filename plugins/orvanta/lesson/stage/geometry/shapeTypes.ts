/** Stored shapes hold these in their blob's `url`. */
export const ALL_SHAPE_TYPES = Object.freeze({
  ARROW: 'arrow',
  CHECKMARK: 'checkmark',
  CIRCLE: 'circle',
  DUAL_POINTER: 'dual_pointer',
  EIGHT_STAR: 'eight_star',
  FOUR_STAR: 'four_star',
  HEXAGON: 'hexagon',
  HLINE: 'hline',
  LINE: 'line',
  OCTAGON: 'octagon',
  PARALLELOGRAM: 'parallelogram',
  PENTAGON: 'pentagon',
  POINTER: 'pointer',
  POLYLINE: 'polyline',
  RECT: 'rect',
  RIGHT_TRIANGLE: 'rightTriangle',
  ROUNDED_RECT: 'roundedRect',
  SMILEY: 'smiley',
  SPEECH_BUBBLE: 'speech_bubble',
  STAR: 'star',
  TRAPEZOID: 'trapezoid',
  TRIANGLE: 'triangle',
  TWELVE_STAR: 'twelve_star',
  VLINE: 'vline',
  /** Drawn from what the handwriting recognition found. */
  HWR: 'hwr',
})

/**
 * Derived from the values above, so a new entry there widens the type by itself.
 */
export type ShapeType = (typeof ALL_SHAPE_TYPES)[keyof typeof ALL_SHAPE_TYPES]

/**
 * The parameters are checked against the known types, so a misspelt name does not compile. The
 * result is a list of plain strings, so that a stored value of type string can be looked up in it
 * without a cast.
 */
const list = (...types: ShapeType[]): readonly string[] => Object.freeze(types)

/**
 * Closed shapes with curved parts, such as circle, roundedRect, speech_bubble and smiley, are left
 * out.
 */
export const POLYGONAL_CLOSED_SHAPE_TYPES = list(
  'arrow',
  'hexagon',
  'octagon',
  'parallelogram',
  'pentagon',
  'polyline',
  'rect',
  'rightTriangle',
  'star',
  'four_star',
  'eight_star',
  'twelve_star',
  'trapezoid',
  'triangle',
  'checkmark',
)
export const POINTER_SHAPE_TYPES = list('pointer', 'dual_pointer')
export const LINE_SHAPE_TYPES = list('line', 'hline', 'vline')
/**
 * Built from the two lists above, so a type added to either counts as open too.
 */
export const OPEN_SHAPE_TYPES = Object.freeze([...LINE_SHAPE_TYPES, ...POINTER_SHAPE_TYPES])
