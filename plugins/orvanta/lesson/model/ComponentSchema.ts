// Kept for its names: nothing in the product uses this file.

import { build } from '#foundation/records/Schema.ts'
import { AuditableSchema } from '#foundation/records/SharedSchemas.ts'
import { ComponentActionsSchema } from './ComponentActionsSchema.ts'

/**
 * Describes a component to `build` as nested schemas, from points and strokes up to the blob, the
 * styles and the component that holds them. Each constant is read by later ones while the module
 * loads, so the parts must stay above what uses them. Values without a fixed set of fields are
 * marked as JSON instead of being described.
 */
const JSON_VALUE = { json: true } as const
/**
 * Shared by the three opacities: where none is given, 1 stands for full opacity, whereas 0 would
 * make the component invisible.
 */
const OPAQUE = { type: Number, default: 1 } as const

export const PointSchema = build({ x: Number, y: Number })

export const OffsetSchema = build({
  sx: Number,
  sy: Number,
  top: Number,
  left: Number,
  width: Number,
  height: Number,
  rangle: Number,
})

export const PrimitiveSchema = build({
  type: String,
  p1: PointSchema,
  p2: PointSchema,
  p1Decoration: String,
  p2Decoration: String,
  majorRadius: Number,
  minorRadius: Number,
  orientation: Number,
  startAngle: Number,
  sweepAngle: Number,
})

/**
 * Width and height lie beside the index and the image, not in an object of their own, as in the
 * `annotationCache` of `ComponentBlob`.
 */
export const AnnotationCacheSchema = build({ index: Number, width: Number, height: Number, dataURL: String })

export const StrokePointsSchema = build({
  type: String,
  radius: Number,
  angles: [Number],
  center: PointSchema,
  points: [PointSchema],
})

/**
 * Takes over the fields of a stroke's points but gives `center` anew, as a list of numbers instead
 * of a point with `x` and `y`.
 */
export const StrokeAnglesSchema = build(StrokePointsSchema.extend({ center: [Number] }))

export const StrokeGroupSchema = build({
  fill: String,
  fine: Number,
  opacity: Number,
  points: [StrokePointsSchema],
  angles: [StrokeAnglesSchema],
})

/**
 * Lengths are numbers here, though the `Length` of a lesson may also be a text such as "115px";
 * `borderWidth` is the exception and is a text.
 */
export const ComponentStylesSchema = build({
  anchor: Boolean,
  cloneable: Boolean,
  fill: String,
  height: Number,
  left: Number,
  stroke: String,
  strokeWidth: Number,
  top: Number,
  transform: String,
  'transform-origin': String,
  width: Number,
  strokeDashArray: String,
  borderColor: String,
  borderStyle: String,
  borderWidth: String,
  backgroundColor: String,
  fillOpacity: OPAQUE,
  strokeOpacity: OPAQUE,
  baseOpacity: OPAQUE,
  x1: Number,
  x2: Number,
  y1: Number,
  y2: Number,
  polylineClosed: Boolean,
  points: JSON_VALUE,
})

export const ComponentResourceSchema = build({
  id: String,
  contentType: String,
  convertedPages: Number,
  resourceType: String,
})

/**
 * Ink, actions and recognised shapes have schemas of their own; `properties`, the bubble fields
 * and `connectionData` are JSON, as their content varies with the kind of component.
 */
export const ComponentBlobSchema = build({
  content: String,
  annotationCache: AnnotationCacheSchema,
  __groups: [StrokeGroupSchema],
  components: [String],
  offsets: [OffsetSchema],
  type: String,
  thumbnail: String,
  url: String,
  targetId: String,
  createId: String,
  title: String,
  isLink: Boolean,
  actions: ComponentActionsSchema,
  mode: String,
  color: String,
  shape: String,
  colorFlip: Boolean,
  originX: Number,
  originY: Number,
  spotlightX: Number,
  spotlightY: Number,
  spotlightRadius: Number,
  toolType: String,
  properties: JSON_VALUE,
  transientId: String,
  learningActivityId: String,
  desmosState: String,
  contentType: String,
  resourceType: String,
  resourceId: String,
  convertedPages: Number,
  serverDomain: String,
  subscriptionProductId: String,
  svgPath: String,
  joinHead: String,
  joinTail: String,
  joinHeadVert: Number,
  joinTailVert: Number,
  primitiveWidth: Number,
  primitiveHeight: Number,
  primitives: [PrimitiveSchema],
  bubbleContent: JSON_VALUE,
  bubbleMetadata: JSON_VALUE,
  connectionData: JSON_VALUE,
})

/**
 * The fields that tell who created and changed the component come from the shared schema; those
 * given here are added to them.
 */
export const ComponentSchema = build(
  AuditableSchema.extend({
    blob: ComponentBlobSchema,
    elementType: String,
    ordinal: Number,
    resource: ComponentResourceSchema,
    styles: ComponentStylesSchema,
    type: String,
  }),
)
