import { forgetPickedColors } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import type { Component } from '../model/Component.ts'
import {
  hasAssessment,
  hasExclusiveContent,
  isHiddenCard,
  isPollCard,
  isSegmentCard,
  isStandAloneCard,
} from '../model/cardKinds.ts'
import { isOfOtherClass } from '../model/isOfOtherClass.ts'
import type { Card, Lesson } from '../model/Lesson.ts'
import { type AnnotationMode, PEN_MODE, type PenMode, PenState } from '../stage/ink/PenState.ts'
import { createStore } from './createStore.ts'
import { fillCursor } from './fillCursor.ts'

/** The lesson that the page shows, and the components that are selected on its card. */
export const LessonEditStore = createStore(
  { lesson: undefined as Lesson | undefined, currentComponents: [] as Component[], excludeSections: false },
  {
    get hasLesson(): boolean {
      return Boolean(this.lesson)
    },
    get cards(): Card[] {
      const cards = this.lesson?.cards ?? []
      return this.excludeSections
        ? cards.filter((card) => !isSegmentCard(card) && !LessonSessionStore.isPassed(card))
        : cards
    },
    reset(): void {
      Object.assign(this, { lesson: undefined, currentComponents: [], excludeSections: false })
    },
  },
)

/** The poll or question set that runs in the class session, as far as cards and tools need it. */
export interface SessionActivity {
  id?: string
  status?: string
  questionSetMode?: string
}

export const LessonSessionStore = createStore(
  {
    sessionActivity: undefined as SessionActivity | null | undefined,
    showNames: false,
    /** The teacher has "Send" open. */
    isChoosingReceivers: false,
    /** The session in which the lesson is presented, by its name in the class's history. */
    trackerId: undefined as string | undefined,
    /** The session that sees the answers now. */
    shownTo: undefined as string | undefined,
  },
  {
    begin(trackerId: string | undefined): void {
      if (!trackerId) return
      this.trackerId = trackerId
      this.showTo(trackerId)
    },
    /** Another class than before doesn't see who has answered what. */
    showTo(session: string | undefined): void {
      if (!session || this.shownTo === session) return
      this.shownTo = session
      this.showNames = false
    },
    /** Whether the class is led past this card of the page's lesson. */
    isPassed(card: Card): boolean {
      return LessonEditStore.lesson ? isOfOtherClass(LessonEditStore.lesson, card, this.trackerId) : false
    },
    reset(): void {
      this.sessionActivity = undefined
    },
  },
)

const DRAWING_PENS: PenMode[] = [PEN_MODE.PEN, PEN_MODE.FINE_PEN, PEN_MODE.HIGHLIGHTER, PEN_MODE.SHAPE_RECOGNITION]
const RECOGNIZING_PENS: PenMode[] = [PEN_MODE.TEXT_RECOGNITION, PEN_MODE.MATH_RECOGNITION]

const AT_START = {
  toolName: '',
  hasUndo: false,
  hasRedo: false,
  /** In per cent; unset until the stage has found the zoom that fits the card. */
  zoom: undefined as number | undefined,
  zoomOverride: false,
  showCarousel: false,
  showCarouselStudent: false,
}

/** The active tool and the tools' settings. Opacities are in per cent. */
export const LessonToolStore = createStore(
  {
    ...AT_START,
    currentShape: undefined as string | undefined,
    fillColor: 'rgb(27, 87, 242)',
    componentFill: '#dadada',
    componentFillOpacity: 100,
    componentBorder: '#8f8f8f',
    componentBorderWidth: 3,
    componentBorderOpacity: 100,
    componentBorderStyle: '0',
    componentOpacity: 100,
    lastShapeComponentFill: '#dadada',
    lastShapeComponentFillOpacity: 100,
    lastShapeComponentBorder: '#8f8f8f',
    lastShapeComponentBorderWidth: 3,
    lastShapeComponentBorderOpacity: 100,
    lastShapeComponentBorderStyle: '0',
    lastShapeComponentOpacity: 100,
    /** The last pen that draws, and the last one that recognises. */
    penPenMode: PEN_MODE.PEN as PenMode,
    hwrPenMode: PEN_MODE.TEXT_RECOGNITION as PenMode,
  },
  {
    get penMode(): PenMode {
      return PenState.penMode
    },
    get penColor(): string | undefined {
      return PenState.penColor
    },
    get penPenColor(): string | undefined {
      return PenState.penColorForMode(PenState.flattenColorAndWidth(this.penPenMode))
    },
    get penWidth(): number {
      return PenState.penWidth
    },
    get annotationMode(): AnnotationMode {
      return PenState.annotationMode
    },
    get fillCursor(): string {
      return fillCursor(this.fillColor)
    },
    setPenMode(mode: PenMode): void {
      PenState.penMode = mode
      if (DRAWING_PENS.includes(mode)) this.penPenMode = mode
      if (RECOGNIZING_PENS.includes(mode)) this.hwrPenMode = mode
    },
    setPenColor(color: string): void {
      PenState.penColor = color
    },
    setPenWidth(width: number): void {
      PenState.penWidth = width
    },
    setAnnotationMode(mode: AnnotationMode): void {
      PenState.annotationMode = mode
    },
    toggleShowCarousel(): void {
      this.showCarousel = !this.showCarousel
    },
    reset(): void {
      Object.assign(this, AT_START)
      forgetPickedColors()
    },
  },
)

/** The card that is shown, and what kind it is. */
export const LessonActiveCardStore = createStore(
  { card: undefined as Card | undefined, first: false, last: false },
  {
    get isSegmentCard(): boolean {
      return isSegmentCard(this.card)
    },
    get isStandAloneCard(): boolean {
      return isStandAloneCard(this.card)
    },
    get isPollCard(): boolean {
      return isPollCard(this.card)
    },
    get hasAssessment(): boolean {
      return hasAssessment(this.card)
    },
    get hasExclusiveContent(): boolean {
      return hasExclusiveContent(this.card)
    },
    get disableTools(): boolean {
      const isBareSegment = this.isSegmentCard && !this.isStandAloneCard
      return !this.card || isBareSegment || this.isPollCard || this.hasExclusiveContent
    },
    /** A student card counts at its teacher card's place. The arrows step over sections and hidden cards. */
    setCard(_lesson: Lesson | undefined, cards: readonly Card[], activeCard?: Card | null): void {
      const id = activeCard?.teacherCard?.id ?? activeCard?.id
      const place = cards.findIndex((card) => card.id === id)
      const isReached = (card: Card) => !isSegmentCard(card) && !isHiddenCard(card)
      this.card = activeCard ?? undefined
      this.first = place >= 0 && !cards.slice(0, place).some(isReached)
      this.last = place >= 0 && !cards.slice(place + 1).some(isReached)
    },
  },
)
