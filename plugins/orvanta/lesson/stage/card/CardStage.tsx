/*
 * Shows the last of the given cards, or with `toggleZoom` a pile of floating ones that can be
 * moved, resized and closed. New props are merged into the state before rendering, which settles
 * what is shown, what is fading out and which segment lends its background. The measured size of
 * the stage and a card's own `cardState` give its box, and the card then goes to a renderer chosen
 * by mode and card type. Presses reported by the renderers start a grip; the stage's pointer
 * handlers follow it and end it.
 */
import './stage.css'
import clsx from 'clsx'
import {
  type ComponentType,
  createRef,
  type MouseEvent,
  Component as ReactComponent,
  type ReactNode,
  type Ref,
  type TouchEvent,
} from 'react'
import { Board } from '#foundation/board/Board.ts'
import { debounce } from '#foundation/events/debounce.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { hasExclusiveContent, isSegmentCard, isStandAloneCard } from '../../model/cardKinds.ts'
import { STANDARD_CARD_SIZE } from '../../model/cardSizes.ts'
import { findSegmentCardFromCardId } from '../../model/findCardById.ts'
import type { Card, Lesson } from '../../model/Lesson.ts'
import type { Box, Point } from '../geometry/Point.ts'
import { StageKeyboardCapture } from '../keyboard/StageKeyboardCapture.tsx'
import { backgroundAddress } from '../views/addresses.ts'
import type { CardViewProps } from './CardView.tsx'
import { fillRoom } from './fillRoom.ts'
import { asItIsNow, cardPlace, cardRoom, clientPointOf, type FloatingState, withGivenCards } from './floatingCards.ts'
import { CARD_VIEW_MODE, type CardMode, INTERACTION_MODES, type InteractionMode } from './modes.ts'
import { flushPendingChanges } from './pendingChanges.ts'
import {
  CardRendererFactory,
  type Renderer,
  type RendererClass,
  type RendererProps,
} from './renderers/CardRendererFactory.ts'

/** These go to each card's renderer as they are. */
const PASSED_ON = [
  'mode',
  'readOnly',
  'view',
  'actionDecorations',
  'constructingPolyline',
  'textRecognitionSelector',
  'annotateEnable',
  'fillEnable',
  'toggleZoom',
  'reportsAtOnce',
  'isWhiteboard',
  'isLocalApp',
  'isPreviewMode',
  'presenterSessionManager',
  'onShowPreviewMode',
  'onPollStart',
  'onFinishPolyline',
  'onAnnotationDidConvert',
  'onActionSelectComponent',
  'onCardEvent',
  'onComponentEvent',
] as const

export interface CardContainerProps extends RendererProps {
  CardRender: RendererClass
  ref?: Ref<Renderer>
}

export interface CardStageProps
  extends Pick<RendererProps, (typeof PASSED_ON)[number] | 'selectedComponents' | 'cardUpdateMessages'> {
  cards?: readonly (Card | null | undefined)[]
  lesson?: Pick<Lesson, 'cards' | 'notes'>
  selectedCard?: { id: string } | null
  /** By card id. */
  userComponentSelections?: Record<string, CardViewProps['userComponentSelections']>
  /** When it changes, the card counts as another although its id is the same. */
  cardTimeStamp?: number | string
  /** Chooses the renderer, where that isn't the one of `mode`. */
  rendererMode?: CardMode
  /** Stands between the stage and each renderer. */
  CardContainer?: ComponentType<CardContainerProps>
  padding?: number
  /** The background also follows changes of the segment that is shown. */
  syncCardBackground?: boolean
  wrapperCls?: string
  isBeingHovered?: boolean
  transitionEnabled?: boolean
  /** A finger that drags on the stage doesn't scroll the page. */
  preventUnknownStageDrag?: boolean
  onCardDidClose?: (card: Card) => unknown
  onCardSelectionDidChange?: (card: Card) => unknown
  onLessonStageDidClick?: (event: MouseEvent) => unknown
  onNotesDidClick?: (card: Card) => unknown
  onToggleZoom?: (card: Card) => unknown
  onStageResize?: () => unknown
}

interface CardStageState extends Size {
  /**
   * The cards of the latest props without the gaps, kept so that the next props can be compared
   * with them.
   */
  given: Card[]
  /** The cards of a zoomed stage, the lowest first. */
  floating?: Card[]
  /**
   * By card id, the box that a drag has given the card; closing the card empties its entry.
   */
  cardState: Record<string, FloatingState>
  /** Cards that have left the stage, while they fade. */
  leaving: Card[]
  currentSegment?: Card
  isBoardConnected: boolean
}

/** A floating card under the pointer: how it lay at the press, and where that was. */
interface Grip {
  kind: 'move' | 'resize'
  id: string
  box: Box
  press: Point
}

const RESIZE_PAUSE = 250
/** As long as the fading in stage.css. */
const LEAVE_TIME = 100
const SMALLEST_CARD = 120

/** The surface on which builder, presenter and students see cards. It fills its parent. */
export class CardStage extends ReactComponent<CardStageProps, CardStageState> {
  static readonly MODE = CARD_VIEW_MODE
  static readonly defaultProps: CardStageProps = { mode: CARD_VIEW_MODE.BUILDER, preventUnknownStageDrag: true }

  /**
   * The standard size serves until `measure` has found the real one after mounting.
   */
  override state: CardStageState = {
    ...STANDARD_CARD_SIZE,
    given: [],
    leaving: [],
    cardState: {},
    isBoardConnected: false,
  }

  private readonly element = createRef<HTMLDivElement>()
  private readonly renderers = new Map<string, Renderer>()
  private listening = new AbortController()
  private observer: ResizeObserver | undefined
  private grip: Grip | undefined
  private shown: (Size & { card: Card; filled: Card }) | undefined
  private leaveTimer: ReturnType<typeof setTimeout> | undefined

  static getDerivedStateFromProps(props: CardStageProps, state: CardStageState): Partial<CardStageState> {
    const given = props.cards?.flatMap((card) => card ?? []) ?? []
    // On the first pass with `toggleZoom` there is no pile yet, and an empty list is passed as the
    // earlier cards instead of those of the unzoomed stage.
    const floating = props.toggleZoom
      ? withGivenCards(state.floating ?? [], given, state.floating ? state.given : [])
      : undefined
    // A card that is shown by itself stands on its own background.
    const segment = findSegmentCardFromCardId(props.lesson, given.at(-1)?.id) ?? (props.lesson && given.at(-1))
    // The same segment keeps the card object of before, so an edit to its colour isn't seen on the
    // stage unless `syncCardBackground` is set. A different segment is taken over at once.
    const keepsBackground = !props.syncCardBackground && segment?.id === state.currentSegment?.id
    // What was on the stage joins what is still fading, less what is on it now: from a1 to a2,
    // `leaving` becomes [a1]. Going back to a1 in time takes it off the list and adds a2;
    // otherwise a1 would be drawn twice with one key.
    const gone = props.transitionEnabled ? [...state.leaving, ...(state.floating ?? state.given.slice(-1))] : []
    const leaving = gone.filter(({ id }) => !(floating ?? given.slice(-1)).some((card) => card.id === id))
    return { given, floating, leaving, currentSegment: keepsBackground ? state.currentSegment : segment }
  }

  override componentDidMount(): void {
    const element = this.element.current!
    // Unmounting aborts the controller for good, and React's strict mode mounts the same instance
    // again, so each mount takes a new one.
    this.listening = new AbortController()
    const { signal } = this.listening
    const reportResize = debounce(() => signal.aborted || this.reportResize(), RESIZE_PAUSE)
    window.addEventListener('resize', reportResize, { signal })
    reportResize()
    // React listens for `touchmove` passively, where `preventDefault` has no effect, so this
    // listener is added by hand.
    element.addEventListener('touchmove', this.handleTouchDrag, { signal, passive: false })
    this.observer = new ResizeObserver(() => this.measure())
    this.observer.observe(element)
    // Measured right away too: React applies state that is set here before the browser paints, so
    // the standard size isn't seen.
    this.measure()
    this.setState({ isBoardConnected: Board.isConnected() })
  }

  /**
   * Runs after each update but keeps to one timer at a time; cards that leave while it runs go
   * together with the first. Changes are flushed at the start, while the renderers of the leaving
   * cards are still mounted.
   */
  override componentDidUpdate(): void {
    if (this.state.leaving.length === 0 || this.leaveTimer !== undefined) return
    flushPendingChanges()
    this.leaveTimer = setTimeout(() => {
      this.leaveTimer = undefined
      this.setState({ leaving: [] })
    }, LEAVE_TIME)
  }

  override componentWillUnmount(): void {
    // The timer would otherwise set state on a stage that is gone. Aborting removes the window and
    // touch listeners and silences a delayed resize report.
    clearTimeout(this.leaveTimer)
    this.listening.abort()
    this.observer?.disconnect()
  }

  async flushPendingComponentChanges(): Promise<void> {
    flushPendingChanges()
  }

  /**
   * Asks the renderers mounted now, fading ones included, and rejects if one of them does. With
   * none it resolves to an empty list.
   */
  async requestScreenshot(): Promise<unknown> {
    return Promise.all([...this.renderers.values()].map((renderer) => renderer.requestScreenshot()))
  }

  /** The room inside the stage's padding. A stage that is out of sight keeps the size that it had. */
  private measure(): void {
    const element = this.element.current
    if (!element?.clientWidth || !element.clientHeight) return
    const style = getComputedStyle(element)
    const sum = (...lengths: string[]) => lengths.reduce((all, length) => all + (Number.parseFloat(length) || 0), 0)
    // `clientWidth` includes the padding: 1000 with 20 on either side leaves 960. A length that
    // isn't a number counts as 0.
    const width = element.clientWidth - sum(style.paddingLeft, style.paddingRight)
    const height = element.clientHeight - sum(style.paddingTop, style.paddingBottom)
    if (width !== this.state.width || height !== this.state.height) this.setState({ width, height })
  }

  /** A video that fills the screen is no new size of the stage. */
  private reportResize(): void {
    const { fullscreenElement, documentElement } = document
    if (!fullscreenElement || fullscreenElement === documentElement) this.props.onStageResize?.()
  }

  private readonly handleTouchDrag = (event: Event): void => {
    const { preventUnknownStageDrag, readOnly, mode } = this.props
    if (!preventUnknownStageDrag || readOnly || mode === CARD_VIEW_MODE.STATIC || !event.cancelable) return
    // Live content, an open text and a poll's card have drags of their own.
    const target = event.target as Element
    const isOwn = target === this.element.current || target.closest('.ov-card-view, .card-gutter, .card-control')
    if (isOwn && !target.closest('.ov-live-content, [contenteditable=true]')) event.preventDefault()
  }

  private get cards(): Card[] {
    const { given, floating } = this.state
    // Floating cards are swapped for what `asItIsNow` returns, and those for which it returns
    // nothing fall out. Without a pile the last given card is shown.
    const cards = floating?.flatMap((card) => asItIsNow(card, given, this.props.lesson) ?? []) ?? given.slice(-1)
    return cards.filter(isDrawn)
  }

  private get interactionMode(): InteractionMode | undefined {
    const { fillEnable, actionDecorations = {} } = this.props
    if (fillEnable) return INTERACTION_MODES.FILL
    return Object.values(actionDecorations ?? {}).some(Boolean) ? INTERACTION_MODES.ACTION : undefined
  }

  private boxOf(card: Card): Box {
    const { mode = CARD_VIEW_MODE.BUILDER, rendererMode = mode, padding = 15, readOnly, toggleZoom } = this.props
    const { width, height, cardState } = this.state
    const stage = { width, height }
    const size = cardRoom(card, { mode: rendererMode, stage, padding, readOnly, toggleZoom }, cardState[card.id])
    // Floating cards are placed with regard to where the stage lies in the window. On the first
    // render there is no element yet, and both values are 0.
    const { left = 0, top = 0 } = (toggleZoom && this.element.current?.getBoundingClientRect()) || {}
    return { ...size, ...cardPlace(card, size, { ...stage, left, top }, cardState[card.id]) }
  }

  private readonly startGrip = (kind: Grip['kind']) => (card: Card, x: number, y: number) => {
    // Keeps the box and the pointer of the press, so that each move is reckoned from there and
    // small errors don't add up.
    this.grip = { kind, id: card.id, box: this.boxOf(card), press: { x, y } }
    this.bringToFront(card)
  }

  private readonly handlePointerMove = (event: MouseEvent | TouchEvent): void => {
    if (!this.grip) return
    const { kind, id, box, press } = this.grip
    const { x, y } = clientPointOf(event)
    const [dx, dy] = [x - press.x, y - press.y]
    // One factor for both sides keeps the shape. A box of 400 × 300 dragged by 40 and 60 gives 1.1
    // and 1.2; the larger wins and makes it 480 × 360. The last term, here 0.3, keeps the width
    // from falling below 120.
    const factor = Math.max(1 + dx / box.width, 1 + dy / box.height, SMALLEST_CARD / box.width)
    const change =
      kind === 'move'
        ? { left: box.left + dx, top: box.top + dy }
        : { width: box.width * factor, height: box.height * factor }
    // Stores all four values, so that a moved card keeps the size it had at the press and a
    // resized one its top left corner.
    this.setState(({ cardState }) => ({ cardState: { ...cardState, [id]: { ...box, ...change } } }))
  }

  /**
   * Takes in the last position before letting go. Leaving the stage with the mouse ends the drag
   * too, since a release outside wouldn't be heard here.
   */
  private readonly handleStageMouseUp = (event: MouseEvent | TouchEvent): void => {
    this.handlePointerMove(event)
    this.grip = undefined
  }

  /**
   * The sort is stable, so the others keep their order: [a, b, c] with a brought to the front
   * becomes [b, c, a].
   */
  private bringToFront(card: Card): void {
    this.setState(({ floating }) => ({
      floating: floating?.toSorted((a, b) => Number(a.id === card.id) - Number(b.id === card.id)),
    }))
  }

  /**
   * Must stand after `startGrip`, which is called while the fields are initialised. The other
   * entries read the props when they are called, so one object serves every render.
   */
  private readonly handlers: RendererProps = {
    onMoveStart: this.startGrip('move'),
    onResizeStart: this.startGrip('resize'),
    onNotesToggle: (_, card) => this.props.onNotesDidClick?.(card),
    onZoomToggle: (_, card) => this.props.onToggleZoom?.(card),
    // A press on the card that is already selected raises it but isn't reported as a change.
    onSelect: (_, card) => {
      this.bringToFront(card)
      if (card.id !== this.props.selectedCard?.id) this.props.onCardSelectionDidChange?.(card)
    },
    onCloseToggle: (_, card) => {
      this.setState(({ floating, cardState }) => ({
        floating: floating?.filter(({ id }) => id !== card.id),
        cardState: { ...cardState, [card.id]: {} },
      }))
      this.props.onCardDidClose?.(card)
    },
  }

  /** A game that has its card to itself takes all of the board, whatever the card's shape. */
  private asShown(card: Card): Card {
    const { mode, toggleZoom, readOnly } = this.props
    const isPresented = mode === CARD_VIEW_MODE.PRESENTER && !toggleZoom && !readOnly
    if (!isPresented || !hasExclusiveContent(card) || card.components.length > 1) return card
    const { width, height } = this.state
    // Keeps the last filled card until the card or the stage's size changes, so that the renderer
    // gets the same object from one render to the next.
    const { shown } = this
    if (shown?.card !== card || shown.width !== width || shown.height !== height)
      this.shown = { card, width, height, filled: fillRoom(card, { width, height }) }
    return this.shown!.filled
  }

  private renderCard(given: Card, zIndex: number): ReactNode {
    const { props } = this
    const card = this.asShown(given)
    const { CardContainer, readOnly, toggleZoom, cardTimeStamp } = props
    const CardRender = CardRendererFactory.create(props.rendererMode ?? props.mode, card.type, props.isWhiteboard)
    const { left, top, width, height } = this.boxOf(card)
    const isEditable = !readOnly && props.mode !== CARD_VIEW_MODE.STATIC
    const rendererProps = {
      ...(Object.fromEntries(PASSED_ON.map((name) => [name, props[name]])) as RendererProps),
      ...this.handlers,
      model: card,
      cardData: card,
      width,
      height,
      style: toggleZoom ? { position: 'absolute' as const, left, top, zIndex } : undefined,
      cardUpdateMessages: props.cardUpdateMessages?.filter(({ cardId }) => cardId === card.id),
      userComponentSelections: props.userComponentSelections?.[card.id],
      selectedComponents: card.id === props.selectedCard?.id ? props.selectedComponents : [],
      interactionMode: this.interactionMode,
      enableDrop: isEditable && !props.isPreviewMode,
      editable: isEditable,
      isOnStage: isEditable,
      showNotesIcon: Boolean(props.lesson?.notes || card.notes),
      isBoardConnected: this.state.isBoardConnected,
      // React calls the returned function when the ref is detached, so the map holds mounted
      // renderers alone.
      ref: (renderer: Renderer) => {
        this.renderers.set(card.id, renderer)
        return () => void this.renderers.delete(card.id)
      },
    }
    // A new time stamp makes a new key, such as `a1 2` after `a1 1`, and React mounts a fresh
    // renderer.
    const key = `${card.id ?? card.ordinal} ${cardTimeStamp}`
    const drawn = CardContainer ? (
      <CardContainer key={key} {...rendererProps} CardRender={CardRender} />
    ) : (
      <CardRender key={key} {...rendererProps} />
    )
    if (!props.transitionEnabled) return drawn
    // Looks for the card as given, since `card` may be the filled one, which isn't in the list.
    const isLeaving = this.state.leaving.includes(given)
    return (
      <div key={key} className={clsx('ov-card-stage__fade', isLeaving && 'mod-leaving')} inert={isLeaving}>
        {drawn}
      </div>
    )
  }

  override render(): ReactNode {
    const { wrapperCls, toggleZoom, mode, isBeingHovered, onLessonStageDidClick } = this.props
    const { currentSegment } = this.state
    const { backgroundColor, backgroundSize } = currentSegment?.styles ?? {}
    const picture = currentSegment ? backgroundAddress(currentSegment) : ''
    const { cards } = this
    // Stacked by `zIndex` alone: a frame that changed its place among its siblings would load again.
    const inOrder = [...cards, ...this.state.leaving.filter(isDrawn)].toSorted((a, b) => (a.id < b.id ? -1 : 1))
    // A card's depth is its place in the pile. One that is leaving isn't in `cards` and gets -1,
    // so that it fades beneath the others.
    return (
      // biome-ignore lint/a11y: follows the grips of floating cards, and tells of clicks beside a panel
      <div
        ref={this.element}
        className={clsx(wrapperCls, 'stage ov-card-stage', {
          'zoom-stage': toggleZoom,
          'card-drop-zone': mode === CARD_VIEW_MODE.PRESENTER && isBeingHovered,
          'mod-builder': mode === CARD_VIEW_MODE.BUILDER,
        })}
        style={{ backgroundColor, backgroundSize, backgroundImage: picture ? cssUrl(picture) : undefined }}
        onClick={onLessonStageDidClick}
        onMouseMove={this.handlePointerMove}
        onTouchMove={this.handlePointerMove}
        onMouseUp={this.handleStageMouseUp}
        onMouseLeave={this.handleStageMouseUp}
        onTouchEnd={this.handleStageMouseUp}
        onTouchCancel={this.handleStageMouseUp}
      >
        {mode === CARD_VIEW_MODE.BUILDER && !this.props.readOnly && !this.props.isPreviewMode && (
          <StageKeyboardCapture
            card={cards[0] ?? this.state.given.at(-1)}
            selectedComponents={this.props.selectedComponents}
            onCardEvent={this.props.onCardEvent}
            onComponentEvent={this.props.onComponentEvent}
          />
        )}
        {currentSegment?.name && (
          <div className="stage-name" hidden={cards.length > 0}>
            {currentSegment.name}
          </div>
        )}
        {inOrder.map((card) => this.renderCard(card, cards.indexOf(card)))}
      </div>
    )
  }
}

/**
 * Segment cards aren't drawn as cards unless they stand alone; the stage shows the segment's name
 * and background instead.
 */
const isDrawn = (card: Card) => !isSegmentCard(card) || isStandAloneCard(card)
