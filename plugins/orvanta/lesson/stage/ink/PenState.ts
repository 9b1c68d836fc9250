import { makeAutoObservable } from 'mobx'
import { namesOf } from '#foundation/constants/namesOf.ts'

export const PEN_MODE = namesOf(
  'PEN',
  'ERASER',
  'FINE_PEN',
  'MAGIC_INK',
  'HIGHLIGHTER',
  'MATH_RECOGNITION',
  'TEXT_RECOGNITION',
  'SHAPE_RECOGNITION',
)
export type PenMode = keyof typeof PEN_MODE

/** The drawing styles: a stroke is free, or held to one axis. */
export const ANNOTATION_MODE = namesOf('FREEHAND', 'VERTICAL', 'HORIZONTAL')
export type AnnotationMode = keyof typeof ANNOTATION_MODE

export const ICONS: Record<PenMode, string> = {
  PEN: 'p-icon-pen',
  ERASER: 'p-icon-eraser',
  FINE_PEN: 'p-icon-pencil',
  MAGIC_INK: 'p-icon-magic',
  HIGHLIGHTER: 'p-icon-highlighter',
  SHAPE_RECOGNITION: 'p-icon-tool-shaperecog',
  MATH_RECOGNITION: 'p-icon-tool-recognition-math',
  TEXT_RECOGNITION: 'p-icon-tool-recognition-text',
}

/** Inside the desktop shell the contacts of a board's pens are numbered from here, and those of its erasers from there. */
export const BASE_PEN_ID = 100_000
export const BASE_ERASE_ID = 200_000

export const USUAL_PEN_WIDTH = 1

const RECOGNITION_MODES: PenMode[] = ['TEXT_RECOGNITION', 'MATH_RECOGNITION', 'SHAPE_RECOGNITION']

class PenSettings {
  private mode: PenMode = PEN_MODE.PEN
  private readonly colors: Partial<Record<PenMode, string>> = {
    PEN: '#1b57f2',
    FINE_PEN: '#1b57f2',
    MAGIC_INK: '#1b57f2',
    HIGHLIGHTER: '#33ffff',
  }
  private readonly widths: Partial<Record<PenMode, number>> = {
    PEN: USUAL_PEN_WIDTH,
    ERASER: 5,
    FINE_PEN: 0.5,
    MAGIC_INK: 5,
    HIGHLIGHTER: 5,
  }
  private readonly styles: Record<'PEN' | 'ERASER', AnnotationMode> = { PEN: 'FREEHAND', ERASER: 'FREEHAND' }

  constructor() {
    makeAutoObservable(this)
  }

  get penMode(): PenMode {
    return this.mode
  }

  set penMode(mode: PenMode) {
    this.mode = mode
  }

  get activePenAlgoFine(): boolean {
    return this.mode === PEN_MODE.FINE_PEN || this.mode === PEN_MODE.SHAPE_RECOGNITION
  }

  get penColor(): string | undefined {
    return this.penColorForMode(this.flattenColorAndWidth(this.mode))
  }

  set penColor(color: string | undefined) {
    this.colors[this.flattenColorAndWidth(this.mode)] = color
  }

  get penWidth(): number {
    return this.penWidthForMode(this.flattenColorAndWidth(this.mode))
  }

  set penWidth(width: number) {
    this.widths[this.flattenColorAndWidth(this.mode)] = width
  }

  get annotationMode(): AnnotationMode {
    return this.annotationModeForMode(this.mode)
  }

  set annotationMode(style: AnnotationMode) {
    this.styles[this.flattenAnnotationMode(this.mode)] = style
  }

  penColorForMode(mode: PenMode): string | undefined {
    return mode === PEN_MODE.ERASER ? undefined : this.colors[mode]
  }

  penWidthForMode(mode: PenMode): number {
    return this.widths[mode] || 1
  }

  annotationModeForMode(mode: PenMode): AnnotationMode {
    return this.styles[this.flattenAnnotationMode(mode)] ?? ANNOTATION_MODE.FREEHAND
  }

  /** The mode whose colour and width a mode writes with: the recognising pens share the pen's. */
  flattenColorAndWidth(mode: PenMode): PenMode {
    return RECOGNITION_MODES.includes(mode) ? PEN_MODE.PEN : mode
  }

  /** All pens share one drawing style; the eraser has its own. */
  flattenAnnotationMode(mode: PenMode): 'PEN' | 'ERASER' {
    return mode === PEN_MODE.ERASER ? PEN_MODE.ERASER : PEN_MODE.PEN
  }
}

/** The pen that is in the teacher's hand on this page. Tools write it; the ink layer reads it. */
export const PenState = new PenSettings()
