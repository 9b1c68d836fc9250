import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { changeEvents } from '#lesson/commands/changeEvents.ts'
import type { Component } from '#lesson/model/Component.ts'
import type { PointerPlace, PointerRecord } from '#lesson/stage/controls/createPointerEvents.ts'
import { followDrag } from '#lesson/stage/controls/followDrag.ts'
import { followPointer } from '#lesson/stage/controls/followPointer.ts'
import type { Point } from '#lesson/stage/geometry/Point.ts'
import { Transform } from '#lesson/stage/geometry/Transform.ts'
import { SAME_CONTACT } from '#lesson/stage/ink/listenToPens.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { findAction, type InstrumentAction } from './findAction.ts'
import type { Grip, Outcome, Phase, Properties } from './InstrumentActionBase.ts'

/** An instrument's place while a hand changes it. */
export interface Held {
  T: Transform
  action: string
}

export interface HandsProps extends InstrumentProps {
  actions: readonly InstrumentAction[]
  properties: Properties
}

/** The pointers that are down on one instrument: one that moves, turns or resizes it, or any number that draw. */
export class InstrumentHands {
  props: HandsProps
  private readonly show: (held?: Held) => void
  private held?: Held
  /** Stops following the pointer that has hold of it. */
  private letGo?: () => void
  /** For each stroke under way, what ends it and where it began. */
  private readonly strokes = new Map<() => void, PointerPlace>()

  constructor(props: HandsProps, show: (held?: Held) => void) {
    this.props = props
    this.show = show
  }

  press(record: PointerRecord, toCard: (place: PointerPlace) => Point): void {
    if ([...this.strokes.values()].some((start) => distance(start, record.pointer) < SAME_CONTACT)) return
    const grip = this.gripAt(toCard(record.pointer))
    const { action, handler } = findAction(this.props.actions, grip.T, grip.start, this.props.scaleFactor)
    const run = (place: PointerPlace, phase: Phase) => handler(toCard(place), grip, phase)
    if (run(record.pointer, 'down').point) this.draw(record, action, run)
    else if (!this.letGo && this.strokes.size === 0) this.hold(record, action, run)
  }

  /** A button that is worked without a pointer. Handles get a step to the right or left, or down or up. */
  actuate({ handler }: InstrumentAction, at: Point, step: Point = { x: 0, y: 0 }): void {
    this.commit(handler({ x: at.x + step.x, y: at.y + step.y }, this.gripAt(at), 'up'))
  }

  /** The instrument leaves the page. */
  close(): void {
    this.letGo?.()
    for (const end of this.strokes.keys()) end()
  }

  private gripAt(start: Point): Grip {
    const { model, properties, width, height } = this.props
    return { start, properties, T: this.held?.T ?? Transform.fromFundaraStyles(model.styles), card: { width, height } }
  }

  private hold(record: PointerRecord, action: string, run: (place: PointerPlace, phase: Phase) => Outcome): void {
    const { T: _, ...tapped } = run(record.pointer, 'up')
    const isSwitch = Boolean(tapped.properties || tapped.isRemoved)
    this.letGo = followDrag(record, {
      onMove: (place) => this.setHeld(run(place, 'move').T, action),
      onDrop: (place) => (!isSwitch || distance(place, record.pointer) < SLIP) && this.commit(run(place, 'up')),
      onTap: () => this.commit(tapped),
      onEnd: () => {
        this.letGo = undefined
        this.setHeld(undefined, action)
      },
    })
  }

  private draw(record: PointerRecord, action: string, run: (place: PointerPlace, phase: Phase) => Outcome): void {
    // From now on the other hand only steadies the instrument.
    this.letGo?.()
    this.letGo = undefined
    this.settle()

    const ink = this.props.getInk()
    let last = record.pointer
    const moveTo = (place: PointerPlace) => {
      const { T, point } = run(place, 'move')
      last = place
      this.setHeld(T, action)
      ink?.handlePointerMove(record, point)
    }
    const end = () => {
      stop()
      this.strokes.delete(end)
      this.settle()
      ink?.handlePointerUp(record, run(last, 'up').point)
    }
    ink?.handlePointerDown(record, run(last, 'down').point)
    // An arc begins with its first move.
    moveTo(last)
    const stop = followPointer(record, {
      onMove: ({ pointer }) => moveTo(pointer),
      onRelease({ pointer }) {
        moveTo(pointer)
        end()
      },
      onCancel: end,
    })
    this.strokes.set(end, record.pointer)
  }

  private setHeld(T: Transform | undefined, action: string): void {
    this.held = T && { T, action }
    this.show(this.held)
  }

  /** Stores where the instrument is shown. */
  private settle(): void {
    this.commit({ T: this.held?.T })
    this.setHeld(undefined, '')
  }

  private commit({ T, properties, isRemoved }: Outcome): void {
    const { model, cardId, onComponentEvent } = this.props
    const changed: Component = {
      ...model,
      styles: { ...model.styles, ...T?.storedStyles },
      blob: { ...model.blob, ...(properties && { properties }) },
    }
    const removal = { type: COMPONENT_EVENT.REMOVE, data: { cardId, component: model } }
    for (const event of isRemoved ? [removal] : changeEvents(cardId, [model], [changed]))
      onComponentEvent({ ...event, src: this })
  }
}

/** A finger that has slid further than this, in pixels, no longer means the button that it pressed. */
const SLIP = 22

const distance = (a: PointerPlace, b: PointerPlace) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY)
