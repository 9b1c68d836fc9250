import './card.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { createRef, Component as ReactComponent, type ReactNode } from 'react'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { ComponentEditingService } from '../../commands/ComponentEditingService.ts'
import { type EditHandler, sendEdit } from '../../commands/sendEdit.ts'
import type { CardUpdateMessage, EditEvent } from '../../editing/EditEvent.ts'
import { stopSounds } from '../../model/actions/sounds.ts'
import type { Component, NewComponent } from '../../model/Component.ts'
import { hasExclusiveContent } from '../../model/cardKinds.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card, NewCard } from '../../model/Lesson.ts'
import { InteractionLayer } from '../controls/InteractionLayer.tsx'
import { MovingComponents, MovingComponentsContext } from '../controls/MovingComponents.ts'
import { PolylineCreationLayer } from '../controls/PolylineCreationLayer.tsx'
import type { Point } from '../geometry/Point.ts'
import { AnnotationLayer } from '../ink/AnnotationLayer.tsx'
import { DebugLayer } from '../ink/DebugLayer.tsx'
import type { TextConversion } from '../ink/handwriting.ts'
import { OpenPages, onOpenPages } from '../ink/openPages.ts'
import { TextRecognitionSelectionLayer } from '../ink/TextRecognitionSelectionLayer.tsx'
import type { InkOfCard } from '../views/CardTool.tsx'
import { groundOf } from '../views/groundOf.ts'
import { inksOn } from '../views/inkOn.ts'
import { CardBackground } from './CardBackground.tsx'
import type { CardComponentLayer } from './CardComponentLayer.tsx'
import { CardContentLayer } from './CardContentLayer.tsx'
import { CardLayerContainer, Layers } from './CardLayerContainer.tsx'
import { CARD_VIEW_MODE, type CardMode, type InteractionMode } from './modes.ts'
import { flushPendingChanges } from './pendingChanges.ts'
import { type CardZoom, placeCard, scaleToFit } from './placeCard.ts'
import { playOperations, seenComponents } from './playOperations.ts'
import { ToolboxLayer } from './ToolboxLayer.tsx'
import type { ViewSettings } from './ViewProps.ts'

export interface CardViewProps {
  model?: NewCard
  /** The box in which the card is centred. */
  width?: number
  height?: number
  mode?: CardMode
  /** Without it the card fits its box. */
  view?: CardZoom
  debug?: boolean
  readOnly?: boolean
  editable?: boolean
  textEditable?: boolean
  annotateEnable?: boolean
  fillEnable?: boolean
  interactiveEnable?: boolean
  sneakPeekEnable?: boolean
  contextMenuEnable?: boolean
  actionIndicatorEnable?: boolean
  constructingPolyline?: boolean
  textRecognitionSelector?: boolean
  interactionMode?: InteractionMode
  /** Frame attributes by component id, and `pickMode`. */
  actionDecorations?: Record<string, unknown>
  selectedComponents?: readonly Component[]
  /** Who else has a component selected, by its id. */
  userComponentSelections?: Record<string, { firstName?: string; lastName?: string }>
  cardUpdateMessages?: readonly CardUpdateMessage[]
  isLocalApp?: boolean
  isBoardConnected?: boolean
  /** Set by the stage: only there does showing a card change it. */
  isOnStage?: boolean
  /** Ink and typed text are reported without the usual pause. */
  reportsAtOnce?: boolean
  context?: string
  urlPrefix?: string
  onCardEvent?: EditHandler
  onComponentEvent?: EditHandler
  onActionSelectComponent?: (component: Component) => unknown
  /** The card has created the shape by then; nothing comes when it was dropped. */
  onFinishPolyline?: (polyline?: NewComponent) => unknown
  onAnnotationDidConvert?: (component: NewComponent) => unknown
}

const NO_CARD: NewCard = {}

/** Draws one card, scaled and centred in a box, with its components in layers. */
export class CardView<Props extends CardViewProps = CardViewProps, State = object> extends ReactComponent<
  Props,
  State
> {
  static readonly MODE = CARD_VIEW_MODE
  static readonly defaultProps: CardViewProps = { mode: CARD_VIEW_MODE.STATIC }

  static getCardDimensions(card?: NewCard | null): Size {
    return getCardSize(card)
  }

  static getScaleToFit(card: NewCard | null | undefined, width: number, height: number): number {
    return scaleToFit(getCardSize(card), { width, height })
  }

  protected readonly moving = new MovingComponents()
  private readonly pages = this.props.isOnStage ? OpenPages.of(this.card.id) : new OpenPages()
  private readonly container = createRef<CardLayerContainer>()
  private readonly sheet = createRef<HTMLDivElement>()

  /** Cards that come from outside a lesson, such as covers, may lack any field. */
  get card(): Card {
    const model = this.props.model ?? NO_CARD
    return (model.components ? model : { ...model, components: [] }) as Card
  }

  get mode(): CardMode {
    return this.props.mode ?? CARD_VIEW_MODE.STATIC
  }

  get box(): Size {
    const size = getCardSize(this.card)
    const { width = size.width, height = size.height } = this.props
    return { width, height }
  }

  get scale(): number {
    return this.props.view?.scale || scaleToFit(getCardSize(this.card), this.box)
  }

  get offset(): Point {
    return placeCard(getCardSize(this.card), this.box, this.scale, this.props.view)
  }

  /** How long ink waits for more of it. Writing at a board has longer pauses. */
  get flushDelay(): number {
    const { reportsAtOnce, isBoardConnected, isLocalApp } = this.props
    if (reportsAtOnce) return 0
    return isBoardConnected || isLocalApp ? 2000 : 500
  }

  protected get showsActionBadges(): boolean {
    return Boolean(this.props.actionIndicatorEnable)
  }

  override componentDidMount(): void {
    if (!this.props.isOnStage) return
    OpenPages.ofCards.set(this.card.id, this.pages)
    this.triggerOnPresentActions()
  }

  override componentDidUpdate(before: Props): void {
    const { isOnStage, mode, model } = this.props
    const isNewShowing = !before.isOnStage || before.mode !== mode || before.model?.id !== model?.id
    if (isOnStage && isNewShowing) this.triggerOnPresentActions()
  }

  override componentWillUnmount(): void {
    if (this.props.isOnStage) stopSounds()
    if (OpenPages.ofCards.get(this.card.id) === this.pages) OpenPages.ofCards.delete(this.card.id)
  }

  /** Runs what the components do when their card is shown. It is nothing that the teacher would want to undo. */
  triggerOnPresentActions(): void {
    const ops = playOperations(this.card.components, this.mode)
    if (ops.length > 0) ComponentEditingService.invokeRuntime({ src: this, card: this.card, ops, skipHistory: true })
  }

  async flushPendingComponentChanges(): Promise<void> {
    flushPendingChanges()
  }

  /** Has a running activity or calculator keep a picture of itself. */
  async requestScreenshot(): Promise<unknown> {
    const key = hasExclusiveContent(this.card) ? 'layer-content' : 'layer-toolbox'
    return this.container.current?.getLayer<CardComponentLayer>(key)?.requestScreenshot()
  }

  /** Asks the page each time: it may have been scrolled, or the card moved, without the card being drawn again. */
  readonly getRelativePoint = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => {
    const { left = 0, top = 0, width = 0 } = this.sheet.current?.getBoundingClientRect() ?? {}
    const scale = width / getCardSize(this.card).width || this.scale || 1
    return { x: (clientX - left) / scale, y: (clientY - top) / scale }
  }

  protected readonly handleComponentEvent = (event: EditEvent) => sendEdit(this.props.onComponentEvent, event)

  /** Takes components out of this user's selection, unless all of them are held by others. */
  deselectComponents(components: readonly Component[] = []): void {
    const isOwn = components.some(({ id }) => !this.props.userComponentSelections?.[id])
    if (isOwn) void this.raise(COMPONENT_EVENT.CLEAR_SELECTION, { component: components })
  }

  private raise(type: string, data: EditEvent['data'], flags?: Partial<EditEvent>): Promise<void> {
    return this.handleComponentEvent({ src: this, type, data: { cardId: this.card.id, ...data }, ...flags })
  }

  private readonly handleAnnotationCreate = (components: NewComponent[], cardId: string) => {
    const creation = this.raise(COMPONENT_EVENT.BATCH_CREATE, { cardId, components })
    if (this.mode === CARD_VIEW_MODE.LEARNER) this.keepWrittenPage(components.at(-1))
    return creation
  }

  /** A student's card opens where they have written last. */
  private keepWrittenPage(stroke: NewComponent | undefined): void {
    const { document, page = 1 } = stroke?.blob?.onPage ?? {}
    const written = this.card.components.find(({ id }) => id === document)
    if (written && (written.blob.openPage ?? 1) !== page) this.keepPage(written, page)
  }

  private keepPage(component: Component, page: number): void {
    const changes = { blob: [{ property: 'openPage', value: page }] }
    void this.raise(COMPONENT_EVENT.UPDATE, { component, changes }, { isPlayed: true, skipHistory: true })
  }

  /** A class goes on at that page: on the students' devices, beside a poll, and when the card is shown again. */
  private readonly handlePageTurn = (document: Component, page: number): void => {
    // What has been written until now belongs to the page before.
    flushPendingChanges()
    this.pages.turn(document, page)
    OpenPages.ofCards.set(this.card.id, this.pages)
    if (this.mode === CARD_VIEW_MODE.PRESENTER) this.keepPage(document, page)
    this.forceUpdate()
  }

  private readonly handleFinishPolyline = (component?: NewComponent): void => {
    if (component) void this.raise(COMPONENT_EVENT.CREATE, { component })
    this.props.onFinishPolyline?.(component)
  }

  /** Both in one turn, which makes them one step to undo. The strokes must stay away as long as the text stays. */
  private readonly handleTextDidConvert = ({ strokes, component }: TextConversion): void => {
    void this.raise(COMPONENT_EVENT.BATCH_REMOVE, { components: strokes }, { isPlayed: false })
    void this.raise(COMPONENT_EVENT.CREATE, { component })
    this.props.onAnnotationDidConvert?.(component)
  }

  /** Under the fill tool the interaction layer leaves the background's presses alone. */
  private readonly handleBackgroundPress = (): void => {
    if (this.props.fillEnable) this.deselectComponents(this.props.selectedComponents)
  }

  private readonly getInk: InkOfCard = () => this.container.current?.getLayer('layer-annotation')

  orderLayers(): Layers {
    const { card, mode } = this
    const { selectedComponents, isOnStage, constructingPolyline, textRecognitionSelector } = this.props
    const { editable, textEditable } = this.viewSettings
    const annotateEnable = this.props.annotateEnable && !this.props.readOnly
    const shown = onOpenPages(card.components, this.pages)
    const seen = seenComponents(shown, mode, isOnStage ? [] : playOperations(card.components, mode))
    const compositionOf = (members: readonly string[]) => seen.filter(({ type }) => members.includes(type))
    const content = compositionOf(CardContentLayer.members)
    const toolbox = compositionOf(ToolboxLayer.members)
    const common = { settings: this.viewSettings, selectedComponents }

    const layers = new Layers()
    if (this.props.debug) layers.add('layer-debug', DebugLayer, {})
    if (content.length > 0) layers.add('layer-content', CardContentLayer, { ...common, composition: content })
    layers.add('layer-annotation', AnnotationLayer, {
      cardId: card.id,
      cardSize: getCardSize(card),
      composition: compositionOf(AnnotationLayer.members),
      pages: this.pages,
      editable,
      annotateEnable,
      flushTimer: this.flushDelay,
      onAnnotationCreate: this.handleAnnotationCreate,
    })
    if (toolbox.length > 0) {
      layers.add('layer-toolbox', ToolboxLayer, { ...common, composition: toolbox, getInk: this.getInk })
    }
    if (editable && !textRecognitionSelector) {
      const { interactionMode, actionDecorations, contextMenuEnable, onCardEvent, onActionSelectComponent } = this.props
      layers.add('layer-interaction', InteractionLayer, {
        ...{ mode, interactionMode, actionDecorations, contextMenuEnable, textEditable, annotateEnable },
        ...{ selectedComponents, onCardEvent, onActionSelectComponent },
        composition: [...content, ...toolbox],
        selectedByUser: this.props.userComponentSelections,
        moveView: this.props.view?.scale ? this.props.view.move : undefined,
        onComponentEvent: this.handleComponentEvent,
      })
    }
    if (editable && constructingPolyline) {
      layers.add('layer-polyline-creation', PolylineCreationLayer, { onFinishPolyline: this.handleFinishPolyline })
    }
    if (editable && textRecognitionSelector) {
      layers.add('text-recognition-selection-layer', TextRecognitionSelectionLayer, {
        composition: compositionOf(TextRecognitionSelectionLayer.members),
        onTextDidConvert: this.handleTextDidConvert,
      })
    }
    return layers
  }

  private get viewSettings(): ViewSettings {
    const { props, card } = this
    const editable = props.editable && !props.readOnly
    return {
      ...getCardSize(card),
      cardId: card.id,
      mode: this.mode,
      scaleFactor: this.scale,
      editable,
      textEditable: editable && props.textEditable,
      interactiveEnable: props.interactiveEnable,
      sneakPeekEnable: props.sneakPeekEnable,
      actionIndicatorEnable: this.showsActionBadges,
      isOnStage: props.isOnStage,
      changeNotifyDelay: props.reportsAtOnce ? 0 : undefined,
      context: props.context,
      urlPrefix: props.urlPrefix,
      onComponentEvent: this.handleComponentEvent,
      pages: this.pages,
      pageTurns: this.pages.turns,
      onPageDidTurn: this.handlePageTurn,
    }
  }

  override render(): ReactNode {
    const { card, offset } = this
    const { editable, readOnly, fillEnable, urlPrefix, context, onCardEvent } = this.props
    const modifiers = { 'mod-editable': editable && !readOnly, 'mod-builder': this.mode === CARD_VIEW_MODE.BUILDER }
    return (
      <CardFrame className={clsx('card ov-card-view', modifiers)} {...{ card, urlPrefix }} size={this.box}>
        <MovingComponentsContext value={this.moving}>
          {/* What a layer still holds of one card goes to that card, not to the next. */}
          <CardLayerContainer
            key={card.id}
            ref={this.container}
            sheetRef={this.sheet}
            model={card}
            {...getCardSize(card)}
            layers={this.orderLayers()}
            offsetX={offset.x}
            offsetY={offset.y}
            scaleFactor={this.scale}
            context={context}
            getRelativePoint={this.getRelativePoint}
          >
            <CardBackground
              model={card}
              fillEnable={fillEnable}
              urlPrefix={urlPrefix}
              onCardEvent={onCardEvent}
              onSelectionDidClear={this.handleBackgroundPress}
            />
          </CardLayerContainer>
        </MovingComponentsContext>
      </CardFrame>
    )
  }
}

interface CardFrameProps {
  className: string
  card: Card
  urlPrefix?: string
  size: Size
  children: ReactNode
}

/** Text without a colour of its own takes one that suits the card, also once its picture has come. */
const CardFrame = observer(function CardFrame({ className, card, urlPrefix, size, children }: CardFrameProps) {
  const style = { ...size, ...inksOn(groundOf(card, urlPrefix)) }
  return (
    <div className={className} style={style} dir="ltr" data-card-id={card.id}>
      {children}
    </div>
  )
})
