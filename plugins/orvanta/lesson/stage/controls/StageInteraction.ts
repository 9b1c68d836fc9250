import { action, makeObservable, observableRef } from 'mobx'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { withMembers } from '../../commands/groupComponents.ts'
import { type EditHandlers, sendEdit } from '../../commands/sendEdit.ts'
import type { Component } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card } from '../../model/Lesson.ts'
import { CARD_MODES, type CardMode, INTERACTION_MODES, type InteractionMode } from '../card/modes.ts'
import { type Box, boxAround, type Point } from '../geometry/Point.ts'
import { ShapePaths, transformOf } from '../geometry/ShapePaths.ts'
import { Transform } from '../geometry/Transform.ts'
import { EditorStateStore, type TextPlace } from '../views/EditorStateStore.ts'
import { boundingBox, boxesMeet } from './boundingBox.ts'
import { isDraggable } from './cardInteractions.ts'
import { commitGesture } from './commitGesture.ts'
import { isAdding, isPrimaryPress, isTouchEvent, type PointerPlace, type PointerRecord } from './createPointerEvents.ts'
import { followDrag } from './followDrag.ts'
import { Gesture } from './Gesture.ts'
import { InteractionControlFactory } from './InteractionControlFactory.ts'
import type {
  ActionDecorations,
  AnchorAction,
  CoEditor,
  Guides,
  JoinPoint,
  MenuRequest,
  OnStep,
} from './interaction.ts'
import type { MovingComponents } from './MovingComponents.ts'
import { translate } from './moves/translate.ts'
import { ClickThroughSelectionControl, SelectionControl } from './SelectionControl.tsx'
import { asShown, outermostGroups, SELECTION_ID } from './selection.ts'

export interface StageInteractionProps extends EditHandlers {
  model: Card
  /** The components that are drawn, backmost first. */
  composition: readonly Component[]
  mode: CardMode
  scaleFactor: number
  interactionMode?: InteractionMode
  selectedComponents?: readonly Component[]
  selectedByUser?: Record<string, CoEditor | undefined>
  actionDecorations?: ActionDecorations
  textEditable?: boolean
  contextMenuEnable?: boolean
  /** The pen has the card: no control may take its presses. */
  annotateEnable?: boolean
  /** Moves a card that is zoomed: two fingers do so, and while presenting whoever drags its free ground. */
  moveView?(dx: number, dy: number): void
  getRelativePoint(place: Pick<PointerPlace, 'clientX' | 'clientY'>): Point
  onActionSelectComponent?: (component: Component) => unknown
}

/** What is drawn beside the controls while a pointer drags. */
export interface DragMarks extends Guides {
  joinPoints?: JoinPoint[]
  marquee?: Box
}

const MOVE: AnchorAction = { onInteractionMove: translate }
const INK: string[] = [COMPONENT_TYPE.SCRIBBLE, COMPONENT_TYPE.HIGHLIGHT]
/** A board makes no double clicks, so two taps within this many milliseconds count as one. */
const DOUBLE_TAP = 450

/** What presses and drags on one card come to: a selection, a gesture, or a text that opens for typing. */
export class StageInteraction {
  props: StageInteractionProps
  /** Cropping, or editing the pivot or the points: it lasts while that component alone is selected. */
  editing?: { id: string; mode: InteractionMode } = undefined
  marks?: DragMarks = undefined
  menuRequest?: MenuRequest = undefined
  private readonly moving: MovingComponents
  private known?: { of: Card; components: Component[]; groups: Map<string, Component> }
  /** Ends the drag that is under way. */
  private stopDrag?: () => void
  /** What is under way only selects: a finger that rests on the ground does so, too. */
  private isSelecting = false
  private lastTap?: { id: string; time: number }

  constructor(props: StageInteractionProps, moving: MovingComponents) {
    this.props = props
    this.moving = moving
    makeObservable(this, {
      editing: observableRef,
      marks: observableRef,
      menuRequest: observableRef,
      setEditing: action,
      setMarks: action,
      setMenuRequest: action,
    })
  }

  get inBuilder(): boolean {
    return this.props.mode === CARD_MODES.BUILDER
  }

  /** All of the card but its ink, each with the box that it is seen in. */
  get components(): Component[] {
    return this.survey().components
  }

  /** As the card holds them now; the owner's list may be of an earlier moment. */
  get selected(): Component[] {
    return (this.props.selectedComponents ?? []).flatMap(({ id }) => this.find(id) ?? [])
  }

  /** Nothing on the card can be selected: a finger on its ground scrolls the page. */
  get isOnlyRead(): boolean {
    const { composition, moveView } = this.props
    return !this.inBuilder && !moveView && !composition.some((component) => this.isSelectable(component))
  }

  find(id: string | undefined): Component | undefined {
    return this.components.find((component) => component.id === id)
  }

  setEditing(editing: StageInteraction['editing']): void {
    this.editing = editing
  }

  setMarks(marks: DragMarks | undefined): void {
    this.marks = marks
  }

  setMenuRequest(request: MenuRequest | undefined): void {
    this.menuRequest = request
  }

  /** Selects a component, unless it is selected among others, and asks for the menu of the selection. */
  openMenu(pressed: Component, { clientX, clientY }: Pick<PointerPlace, 'clientX' | 'clientY'>): void {
    const whole = this.wholeOf(pressed)
    const { selected } = this
    const isAmongOthers = selected.length > 1 && selected.includes(whole)
    if (!isAmongOthers) this.select([whole])
    this.setMenuRequest({ id: isAmongOthers ? SELECTION_ID : whole.id, clientX, clientY })
  }

  /** Whether something lies on a co-editor's component that this page may still press. */
  isCovered(held: Component): boolean {
    const { selectedByUser } = this.props
    const above = this.components.filter(
      ({ id, ordinal = 0 }) => !selectedByUser?.[id] && ordinal > (held.ordinal ?? 0),
    )
    const box = boundingBox(held)
    return above.some((component) => boxesMeet(boundingBox(component), box))
  }

  /** Whether it lies wholly beside the selection, and could be selected too. */
  isNeighbour(component: Component): boolean {
    const box = boundingBox(component)
    // A level line has no height, and doesn't meet itself.
    const isBeside = (one: Component) => one !== component && !boxesMeet(boundingBox(one), box)
    return this.isSelectable(component) && this.selected.every(isBeside)
  }

  /** Whether a press on the component's own view, or a rectangle around it, selects it. */
  isSelectable(component: Component): boolean {
    const [control] = InteractionControlFactory.create(component, this.props.mode, INTERACTION_MODES.SELECT)
    return (control === SelectionControl || control === ClickThroughSelectionControl) && !this.isHeld(component)
  }

  /** What a press on a component means: the outermost group that holds it, or else itself. */
  wholeOf(component: Component): Component {
    return this.survey().groups.get(component.id) ?? component
  }

  /** Selects a component and drags the selection at once. Answers false when the press comes to nothing. */
  pressComponent(pressed: Component, press: PointerRecord, anchor = MOVE): boolean {
    const { interactionMode, actionDecorations, onActionSelectComponent } = this.props
    if (this.stopDrag || !isPrimaryPress(press.event)) return false
    if (interactionMode === INTERACTION_MODES.ACTION) {
      if (actionDecorations?.pickMode) onActionSelectComponent?.(pressed)
      return false
    }
    if (!this.inBuilder && isDraggable(pressed)) return this.drag([pressed], press, anchor)
    const whole = this.wholeOf(pressed)
    if (this.isHeld(whole)) return false

    const before = this.selected
    const wasSelected = before.some(({ id }) => id === whole.id)
    const standsAlone = !this.isSelectable(whole)
    if (isAdding(press) && !standsAlone) {
      const after = wasSelected ? before.filter(({ id }) => id !== whole.id) : [...before, whole]
      this.select(after)
      return wasSelected || this.drag(after, press, anchor)
    }
    const after = wasSelected && !standsAlone ? before : [whole]
    this.select(after)
    return this.drag(after, press, anchor, () => this.tap(pressed, press, wasSelected && before.length === 1))
  }

  /**
   * Drags a handle of the selection's frame. Without a drag it is a tap on the component that lies under the handle, where a
   * finger opens a text at once: the handles reach further for it than is seen.
   */
  pressAnchor(press: PointerRecord, anchor = MOVE, beneath?: Component): void {
    if (this.stopDrag || !isPrimaryPress(press.event)) return
    const { selected } = this
    const isOpening = isTouchEvent(press.event) && selected.length === 1
    this.drag(selected, press, anchor, () => beneath && this.tap(beneath, press, isOpening))
  }

  /** A finger that drags a text which is being typed moves it. A tap is the browser's, and sets the cursor. */
  pressTyped(typed: Component, press: PointerRecord): void {
    if (!this.stopDrag) this.drag([this.wholeOf(typed)], press, MOVE)
  }

  /** Moves a handle of the selection's frame by an arrow key, as a drag would. */
  stepAnchor: OnStep = async (anchor, handle, by) => {
    const { model: card, scaleFactor, getRelativePoint } = this.props
    const { components, selected, inBuilder } = this
    const { left, top, width, height } = handle.getBoundingClientRect()
    const start = getRelativePoint({ clientX: left + width / 2, clientY: top + height / 2 })
    const gesture = new Gesture({
      components,
      card: getCardSize(card),
      selected,
      anchor,
      start,
      inBuilder,
      scaleFactor,
    })
    const [picture] = selected.filter(({ type }) => type === COMPONENT_TYPE.IMAGE)
    const point = picture
      ? moveOutwards(start, transformOf(picture).center, by)
      : { x: start.x + by.x, y: start.y + by.y }
    gesture.move(point)
    await commitGesture({ src: this.props, before: card, card, after: gesture.complete(), point })
  }

  /** Selects what a dragged rectangle meets, or moves the view of a zoomed card that is presented; a tap selects nothing. */
  pressBackground(press: PointerRecord): void {
    if (this.stopDrag || !isPrimaryPress(press.event)) return
    const emptyText = isAdding(press) ? undefined : this.findNewText()
    if (emptyText) {
      this.placeText(emptyText, press)
      return
    }
    if (this.props.moveView && !this.inBuilder && !isAdding(press)) {
      this.dragView(press)
      return
    }
    const kept = isAdding(press) ? this.selected : []
    const start = this.props.getRelativePoint(press.pointer)
    const boxTo = (place: PointerPlace) => boxAround([start, this.props.getRelativePoint(place)])
    leaveFields()
    this.select(kept)
    this.isSelecting = true
    this.stopDrag = followDrag(press, {
      onMove: (place) => this.setMarks({ marquee: boxTo(place) }),
      onDrop: (place) => this.select([...kept, ...this.met(boxTo(place))]),
      onEnd: () => this.endDrag(),
    })
  }

  select(components: readonly Component[]): void {
    const { model, selectedComponents = [], onComponentEvent } = this.props
    const isAmong = (list: readonly Component[], { id }: Component) => list.some((other) => other.id === id)
    const send = (type: string, component: Component[]) =>
      component.length > 0 && sendEdit(onComponentEvent, { src: this, type, data: { cardId: model.id, component } })
    const gone = selectedComponents.filter((component) => !isAmong(components, component))
    const added = [...new Set(components)].filter((component) => !isAmong(selectedComponents, component))
    send(COMPONENT_EVENT.CLEAR_SELECTION, gone)
    send(COMPONENT_EVENT.SELECT, added)
  }

  /** Selects the component above the selected one, or beneath it. False past the ends. */
  selectNext(step: 1 | -1): boolean {
    const inOrder = this.components.toSorted((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
    const wholes = [...new Set(inOrder.map((component) => this.wholeOf(component)))]
    const order = wholes.filter((whole) => this.isSelectable(whole))
    const current = this.selected.at(step > 0 ? -1 : 0)
    const next = order[(current ? order.indexOf(current) : -1) + step]
    if (next) this.select([next])
    return Boolean(next)
  }

  /** Opens a text, or the inside of a shape, for typing: where it was pressed, or at its end. */
  editText(component: Component, place?: TextPlace): void {
    const isShape = component.type === COMPONENT_TYPE.SHAPE && !ShapePaths.isOpenShape(component)
    const takesText = isShape || component.type === COMPONENT_TYPE.TEXT
    if (takesText && this.props.textEditable && !this.editing) EditorStateStore.editText(component.id, place)
  }

  /**
   * Two fingers mean the view, not what one of them holds, also when they come at the same moment. On a whole card in front
   * of a class the second is rather somebody else's, and disturbs nobody. Outside the builder, one that rests on the ground
   * holds up nobody. Answers whether they were taken.
   */
  takeSecondFinger(touches: number): boolean {
    const { mode, moveView } = this.props
    if (this.isSelecting && !this.inBuilder) this.cancel()
    const isOnePersons = this.inBuilder || mode === CARD_MODES.LEARNER || moveView
    if (!isOnePersons || (!this.stopDrag && touches < 2)) return false
    this.cancel()
    return true
  }

  /** Drops the drag that is under way, and puts all back. */
  cancel(): void {
    this.stopDrag?.()
    this.endDrag()
    this.moving.show([])
  }

  /** A box that was just made, and waits for its first letter. */
  private findNewText(): Component | undefined {
    const opened = this.props.model.components.find(({ id }) => id === EditorStateStore.editingId)
    return opened?.type === COMPONENT_TYPE.TEXT && opened._focusOnCreate && !opened.blob.content ? opened : undefined
  }

  /** Who presses where the text is to be goes on typing there. */
  private placeText(text: Component, press: PointerRecord): void {
    const { model: card, getRelativePoint } = this.props
    const point = getRelativePoint(press.pointer)
    const { w, h } = Transform.fromFundaraStyles(text.styles)
    const size = getCardSize(card)
    const start = LocaleStore.isRTL() ? point.x - w : point.x
    const left = Math.max(0, Math.min(start, size.width - w))
    const top = Math.max(0, Math.min(point.y - h / 2, size.height - h))
    // The focus stays in the text.
    press.event.preventDefault()
    const after = [{ ...text, styles: { ...text.styles, left, top } }]
    void commitGesture({ src: this.props, before: card, card, after, point })
  }

  private dragView(press: PointerRecord): void {
    let { clientX, clientY } = press.pointer
    leaveFields()
    this.select([])
    this.stopDrag = followDrag(press, {
      onMove: (place) => {
        this.props.moveView?.(place.clientX - clientX, place.clientY - clientY)
        ;({ clientX, clientY } = place)
      },
      onDrop: () => undefined,
      onEnd: () => this.endDrag(),
    })
  }

  private drag(selected: readonly Component[], press: PointerRecord, anchor: AnchorAction, onTap?: () => void): true {
    const { model: card, scaleFactor, getRelativePoint } = this.props
    const { components, inBuilder } = this
    const start = getRelativePoint(press.pointer)
    let gesture: Gesture | undefined
    const moveTo = (place: PointerPlace) => {
      gesture ??= new Gesture({ components, card: getCardSize(card), selected, anchor, start, inBuilder, scaleFactor })
      const { copies, guides } = gesture.move(this.props.getRelativePoint(place))
      this.moving.show(copies)
      this.setMarks({ ...guides, joinPoints: gesture.joinPoints })
    }
    const drop = async (place: PointerPlace) => {
      moveTo(place)
      const dropped = inBuilder ? undefined : selected.find(isDraggable)
      const point = this.props.getRelativePoint(place)
      await commitGesture({
        src: this.props,
        before: card,
        card: this.props.model,
        after: gesture!.complete(),
        isMove: gesture!.isMove,
        dropped,
        point,
      })
      // The copies stay until the lesson has the change, or the components would jump back for a moment.
      if (!this.stopDrag) this.moving.show([])
    }

    // The browser would select texts, or carry off a picture.
    if (press.event.type === 'mousedown') press.event.preventDefault()
    if (!isTyping(press.event)) leaveFields()
    this.moving.show([])
    this.stopDrag = followDrag(press, {
      onMove: moveTo,
      onDrop: drop,
      onTap,
      onCancel: () => this.moving.show([]),
      onEnd: () => this.endDrag(),
    })
    return true
  }

  private endDrag(): void {
    this.stopDrag = undefined
    this.isSelecting = false
    this.setMarks(undefined)
  }

  /** A text opens when it is empty or was selected already; a shape, or a member of a group, at a double tap. */
  private tap(component: Component, { pointer }: PointerRecord, wasSelected: boolean): void {
    const time = performance.now()
    const isDouble = this.lastTap?.id === component.id && time - this.lastTap.time < DOUBLE_TAP
    this.lastTap = { id: component.id, time }
    const isLoneText = component.type === COMPONENT_TYPE.TEXT && this.wholeOf(component) === component
    const isEmpty = !component.blob.content || Boolean(component.styles.template)
    if (isDouble || (isLoneText && (wasSelected || isEmpty))) this.editText(component, pointer)
  }

  private met(box: Box): Component[] {
    const drawn = new Set(this.props.composition.map(({ id }) => id))
    const touched = this.components.filter((one) => drawn.has(one.id) && boxesMeet(boundingBox(one), box))
    return touched.map((component) => this.wholeOf(component)).filter((whole) => this.isSelectable(whole))
  }

  private isHeld(component: Component): boolean {
    return withMembers(this.components, [component]).some(({ id }) => this.props.selectedByUser?.[id])
  }

  private survey(): NonNullable<StageInteraction['known']> {
    const { model } = this.props
    if (this.known?.of !== model) {
      const records = (model.components ?? []).filter(({ type }) => !INK.includes(type))
      const components = records.map((record) => asShown(record, records, getCardSize(model)))
      this.known = { of: model, components, groups: outermostGroups(components) }
    }
    return this.known
  }
}

/** A picture keeps its ratio: its corner goes away from the middle or towards it. */
function moveOutwards(corner: Point, middle: Point, by: Point): Point {
  const share = (by.x + by.y) / Math.hypot(corner.x - middle.x, corner.y - middle.y)
  return { x: corner.x + (corner.x - middle.x) * share, y: corner.y + (corner.y - middle.y) * share }
}

/** Whether the press is in a text that is open for typing. */
export function isTyping({ target }: Event): boolean {
  return target instanceof Element && target.closest('[contenteditable="true"]') !== null
}

/** After a press on the card the keys are for the card, whatever field had them. */
function leaveFields(): void {
  EditorStateStore.blurCurrentEditor()
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}
