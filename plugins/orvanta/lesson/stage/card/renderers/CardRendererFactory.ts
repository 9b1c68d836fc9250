/*
 * Picks the component class that draws a card, from its view mode, its type and whether it is a
 * whiteboard. A card that is no poll is looked up by mode alone in a fixed table, while polls are
 * decided by a few conditions. Every choice takes the same RendererProps, so the caller renders
 * the returned class and then reaches the Renderer methods through its ref.
 */
import type { ComponentType, CSSProperties, Ref } from 'react'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Card, NewCard } from '../../../model/Lesson.ts'
import type { CardViewProps } from '../CardView.tsx'
import { type CardMode, CARD_VIEW_MODE as MODE, THUMB_MODES } from '../modes.ts'
import { ThumbnailCard } from '../ThumbnailCard.tsx'
import { BuilderCardRenderer } from './BuilderCardRenderer.tsx'
import { PresenterAltCardRenderer } from './PresenterAltCardRenderer.tsx'
import { PresenterCardRenderer } from './PresenterCardRenderer.tsx'
import {
  LearnerCardRenderer,
  PlannerThumbnailCard,
  PresenterThumbnailCard,
  StaticCardRenderer,
} from './plainRenderers.ts'
import { PollBuilderCard, PollCard, PollThumbnail } from './pollRenderers.tsx'

/** What every renderer answers. */
export interface Renderer {
  flushPendingComponentChanges(): Promise<void>
  requestScreenshot(): Promise<unknown>
}

type CardAction = (renderer: Renderer, card: Card) => unknown
type CardGrip = (card: Card, clientX: number, clientY: number) => unknown

export interface RendererProps extends CardViewProps {
  /** The same card as `model`. */
  cardData?: NewCard
  style?: CSSProperties
  hidden?: boolean
  /** Picture files may be dropped on the card. */
  enableDrop?: boolean
  /** The stage shows several cards, at free places. */
  toggleZoom?: boolean
  /**
   * PresenterCardRenderer ignores this while toggleZoom is set, as its notes button belongs to the
   * single card.
   */
  showNotesIcon?: boolean
  isWhiteboard?: boolean
  onSelect?: CardAction
  onZoomToggle?: CardAction
  onNotesToggle?: CardAction
  onCloseToggle?: CardAction
  onMoveStart?: CardGrip
  onResizeStart?: CardGrip

  /** This and the following are for poll cards. */
  presenterSessionManager?: unknown
  isPreviewMode?: boolean
  pollingShowNames?: boolean
  onPollStart?: (poll: never) => unknown
  onShowPreviewMode?: () => unknown
}

export type RendererClass = ComponentType<RendererProps & { ref?: Ref<Renderer> }>

/**
 * There is no entry for the static mode: it reaches StaticCardRenderer through the fallback in
 * create.
 */
const RENDERERS = new Map<CardMode | undefined, ComponentType<RendererProps>>([
  [MODE.BUILDER, BuilderCardRenderer],
  [MODE.PRESENTER, PresenterCardRenderer],
  [MODE.PRESENTER_ALT, PresenterAltCardRenderer],
  [MODE.LEARNER, LearnerCardRenderer],
  [MODE.THUMB, ThumbnailCard],
  [MODE.PLANNER_THUMB, PlannerThumbnailCard],
  [MODE.PRESENTER_THUMB, PresenterThumbnailCard],
])

export const CardRendererFactory = {
  create(mode?: CardMode, cardType?: string, isWhiteboard = false): RendererClass {
    // A missing or unlisted mode gives the card on which nothing can be changed. The whiteboard
    // flag plays no part here.
    if (cardType !== CARD_TYPE.POLL) return RENDERERS.get(mode) ?? StaticCardRenderer
    if (mode && THUMB_MODES.has(mode)) return PollThumbnail
    // A poll on a whiteboard is drawn in full even in the builder: BUILDER with true gives
    // PollCard, with false PollBuilderCard. A poll without a mode also ends as PollCard.
    return mode === MODE.BUILDER && !isWhiteboard ? PollBuilderCard : PollCard
  },
}
