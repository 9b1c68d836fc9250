import type { Size } from '#foundation/utils/geometry.ts'

export interface Auditable {
  createdBy?: string
  createdOn?: number
  lastUpdatedBy?: string
  lastUpdatedOn?: number
}

/** A component before it is on a card: the controller gives it an id and puts it in front. */
export interface NewComponent extends Auditable {
  id?: string
  /** A value of `COMPONENT_TYPE`; in a stored lesson the id of its code. */
  type: string
  /** Higher is in front. A card's list is not sorted by it. */
  ordinal?: number
  styles?: ComponentStyles
  blob?: ComponentBlob
  /** The theme's element that it stands for. */
  elementType?: string
  resource?: { id: string; contentType?: string; convertedPages?: number; resourceType?: string }
  /** It is selected once it exists. */
  _focusOnCreate?: boolean
  [field: string]: unknown
}

export interface Component extends NewComponent {
  id: string
  styles: ComponentStyles
  blob: ComponentBlob
}

/** Card pixels. Older lessons also hold texts such as "115px" and "100%": see `readPixels`. */
export type Length = number | string

export interface Point {
  x: number
  y: number
}

export interface ComponentStyles {
  top?: Length
  left?: Length
  width?: Length
  height?: Length
  transform?: string
  'transform-origin'?: string
  anchor?: boolean
  cloneable?: boolean
  visibility?: 'hidden' | 'visible'
  fill?: string
  stroke?: string
  strokeWidth?: number
  strokeDashArray?: string
  borderColor?: string
  borderStyle?: string
  borderWidth?: Length
  backgroundColor?: string
  fillOpacity?: number
  strokeOpacity?: number
  baseOpacity?: number
  x1?: number
  y1?: number
  x2?: number
  y2?: number
  polylineClosed?: boolean
  points?: Point[]
  /** There while a theme's text still shows its placeholder. */
  template?: { content?: string; placeholder?: string }
  [style: string]: unknown
}

export interface DocumentPage {
  /** The component's id. */
  document: string
  page: number
}

export interface ComponentBlob {
  content?: string
  /** What other components' actions call this one. */
  targetId?: string
  /** What other new components call this one. */
  transientId?: string
  actions?: ComponentActions

  __groups?: StrokeGroup[]
  annotationCache?: Size & { index: number; dataURL: string }
  createId?: string
  /** The page of a document on the card to which the ink belongs. */
  onPage?: DocumentPage
  /** The pages that were open under an eraser: ink on others it has spared. */
  erasedPages?: DocumentPage[]

  /** A group's members, by id. */
  components?: string[]
  offsets?: Offset[]

  type?: string
  url?: string
  imageUrl?: string
  thumbnail?: string
  title?: string
  isLink?: boolean
  contentType?: string
  resourceType?: string
  resourceId?: string
  convertedPages?: number
  /** To which page of the document its class has come. */
  openPage?: number
  serverDomain?: string
  subscriptionProductId?: string
  learningActivityId?: string
  desktopLessonFolder?: string

  mode?: string
  color?: string
  shape?: string
  colorFlip?: boolean
  originX?: number
  originY?: number
  spotlightX?: number
  spotlightY?: number
  spotlightRadius?: number

  toolType?: string
  properties?: Record<string, unknown>
  desmosState?: string

  svgPath?: string
  joinHead?: string
  joinTail?: string
  joinHeadVert?: number
  joinTailVert?: number
  primitiveWidth?: number
  primitiveHeight?: number
  primitives?: Primitive[]
  currentAngle?: number
  lastAngle?: number

  bubbleContent?: unknown
  bubbleMetadata?: { pollId?: string; [field: string]: unknown }
  connectionData?: unknown
  [field: string]: unknown
}

/** One stroke of ink. */
export interface StrokeGroup {
  /** The eraser has none. */
  fill?: string
  fine?: number
  opacity?: number
  points: StrokeSegment[]
  angles?: unknown[]
}

export interface StrokeSegment {
  type?: string
  radius?: number
  angles?: number[]
  center?: Point
  points?: Point[]
}

/** Where a member lies in its group. */
export interface Offset {
  sx?: number
  sy?: number
  top?: number
  left?: number
  width?: number
  height?: number
  rangle?: number
}

/** A line or an arc of a recognised shape. */
export interface Primitive {
  type?: string
  p1?: Point
  p2?: Point
  p1Decoration?: string
  p2Decoration?: string
  majorRadius?: number
  minorRadius?: number
  orientation?: number
  startAngle?: number
  sweepAngle?: number
}

/** An action twice: as the builder's panel edits it, and as the stage carries it out. */
export interface ComponentActions {
  builder?: BuilderAction
  restrictors?: Restrictors
  /** Run when the card is presented. */
  play?: RuntimeOperation[]
  /** Run when the card is shown in the builder. */
  builderPlay?: RuntimeOperation[]
  trigger?: Trigger
}

/** Its keys are the chosen components' target ids. */
export type ComponentModels = Record<string, unknown>

export interface SoundEffect {
  sound?: string
  /** Where the desktop shell keeps its file. */
  _localPath?: string
}

export interface BuilderAction {
  anchor?: { enabled?: boolean }
  cloneOnDrag?: { enabled?: boolean }
  showAndHide?: {
    hideOnPlay?: boolean
    showComponentModels?: ComponentModels
    hideComponentModels?: ComponentModels
    hiddenFirstComponentModels?: ComponentModels
  }
  reorder?: { order?: string; componentModels?: ComponentModels }
  dragAndDrop?: { success?: SoundEffect; failure?: SoundEffect; componentModels?: ComponentModels }
  goToCard?: { nav?: string; cardId?: string }
}

export interface Restrictors {
  anchor?: boolean
  anchorMove?: boolean
  anchorResize?: boolean
  anchorRotate?: boolean
  axisX?: boolean
  axisY?: boolean
  rotateClockwise?: boolean
  rotateCounterClockwise?: boolean
  snapToGrid?: number
}

export interface Trigger {
  type?: string
  /** The target id of where a drag should end. */
  target?: string
  start?: RuntimeOperation[]
  success?: RuntimeOperation[]
  failure?: RuntimeOperation[]
}

export interface RuntimeOperation {
  type: string
  target?: string | string[]
  top?: Length
  left?: Length
  url?: string
  order?: string
  nav?: string
  cardId?: string
}
