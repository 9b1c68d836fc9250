/*
 * Keeps what is open, dragged or being written on a polling card, and passes lasting changes to
 * CardEdits. Gestures on bubbles, lines and the viewport arrive as method calls, which change the
 * observable fields and so redraw the components that read them. A new note lives in the note
 * field alone until it has words, a picture or a drawing; findStored tells whether a bubble is
 * already in the content.
 */
import { makeAutoObservable, observableRef, observableShallow, runInAction } from 'mobx'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { PollRequest } from '../../../session/manager/startActivity.ts'
import { describeSessionFailure } from '../../../session/sessionFailures.ts'
import { POLL_KINDS, type PollKind } from '../../service/pollKinds.ts'
import { BUBBLE_TYPES, type BubbleRecord, type BubbleValue, DISPLAY_COLOR, hasPicture } from '../model/BubbleRecord.ts'
import type { CanvasContent } from '../model/buildComponents.ts'
import type { BubbleChanges, CardEdits } from '../model/CardEdits.ts'
import { BLOCKS, findClosestFreeGridSpace } from '../model/grid.ts'
import type { Shown } from '../model/spreadBubbles.ts'
import { type CanvasView, keepOnCanvas } from './CanvasView.ts'

const { TEACHER } = BUBBLE_TYPES
/**
 * How far outside a bubble a connection may be dropped and still reach it, in canvas units.
 */
const DROP_MARGIN = 15
/**
 * Dragged bubbles are held on the canvas by this size, not by their own.
 */
const LEAST_BUBBLE = { width: 120, height: 80 }

export type PanelName = 'help' | 'preview' | 'scribble' | 'attachment'

/** The open menu of a bubble, and how far the teacher has gone in it. */
export interface Menu {
  id: string
  step: 'menu' | 'context' | 'poll' | 'starting'
  /**
   * Set when a poll could not be started. Changing the step drops it.
   */
  failure?: string
}

/** What the teacher is doing on a polling card, and what of it is handed on to be stored. */
export class CanvasState {
  /**
   * MobX does not watch this field, so assigning it redraws nothing by itself.
   */
  content: CanvasContent = { bubbles: [], connections: [], anchors: [] }
  /** Where the bubbles of the content were last drawn. */
  shown: ReadonlyMap<string, Shown> = new Map()
  /** Where the bubbles are that a finger holds, or has only just let go. */
  readonly dragged = new Map<string, Point>()
  /**
   * The bubble touched last has the highest number.
   */
  readonly zIndexes = new Map<string, number>()
  /** The note that is being written, as it stands. A new one is nowhere else. */
  note: BubbleRecord | undefined = undefined
  menu: Menu | undefined = undefined
  panel: { name: PanelName; bubble?: BubbleRecord } | undefined = undefined
  /** The connection that is being drawn. */
  pin: { id: string; place: Point } | undefined = undefined
  liveCurrentDeleteConnection: string | undefined = undefined
  isPreviewMode = false
  readonly view: CanvasView
  private readonly edits: CardEdits
  private zCount = 0

  constructor(view: CanvasView, edits: CardEdits) {
    this.view = view
    this.edits = edits
    // These records are watched as references: replace them whole, since a change inside one goes
    // unnoticed. It also keeps the objects as they are, so handleStartPoll can compare a menu by
    // identity.
    const records = { note: observableRef, menu: observableRef, panel: observableRef, pin: observableRef }
    const plain = {
      view: false,
      edits: false,
      zCount: false,
      content: false,
      shown: false,
      isPreviewMode: false,
    } as const
    // The shallow map keeps the points as given, which onBubbleEnd relies on. Bound methods can be
    // passed on as plain handlers, as saveNote is.
    makeAutoObservable<this, 'edits' | 'zCount'>(
      this,
      { ...records, ...plain, dragged: observableShallow },
      { autoBind: true },
    )
  }

  onBubbleStart({ id }: BubbleRecord): void {
    this.zIndexes.set(id, ++this.zCount)
    // An open menu of the same bubble stays, back at its first step, so that the tap that follows
    // can close it. Closed here, it would be opened again by that tap.
    this.menu = this.menu?.id === id ? { id, step: 'menu' } : undefined
    this.liveCurrentDeleteConnection = undefined
    if (this.note?.id !== id) this.closeNote()
  }

  onBubbleMove({ id }: BubbleRecord, place: Point): void {
    if (!this.isPreviewMode) this.dragged.set(id, keepOnCanvas(place, LEAST_BUBBLE))
  }

  async onBubbleEnd(bubble: BubbleRecord): Promise<void> {
    const place = this.dragged.get(bubble.id)
    // No place means that the bubble was not moved.
    if (!place) return
    const [x, y] = [Math.round(place.x), Math.round(place.y)]
    await this.change(bubble, { x, y }, { styles: { left: x, top: y } })
    // The dragged place stays until the change is stored, so the bubble does not jump back
    // meanwhile. If a new drag has put another point there by then, that one must stay.
    runInAction(() => this.dragged.get(bubble.id) === place && this.dragged.delete(bubble.id))
  }

  onBubbleTap({ id }: BubbleRecord): void {
    this.menu = this.menu?.id === id ? undefined : { id, step: 'menu' }
  }

  /**
   * A picture opens the preview, a card the drawing panel or the preview, and a teacher's words
   * the editor. Students' words do nothing here.
   */
  onBubbleDoubleTap(bubble: BubbleRecord): void {
    const { type, card } = bubble
    const isEditable = type === TEACHER && !this.isPreviewMode
    if (hasPicture(bubble)) this.openPanel('preview', bubble)
    else if (card) this.openPanel(isEditable ? 'scribble' : 'preview', bubble)
    else if (isEditable) this.editNote(bubble)
  }

  onBubbleContextMenuTap({ id }: BubbleRecord): void {
    // A second tap leads from the context step back to the menu.
    this.menu = { id, step: this.menu?.step === 'menu' ? 'context' : 'menu' }
    this.saveNote()
  }

  onBubbleColorChange(bubble: BubbleRecord, color: string): void {
    void this.change(bubble, { color }, { styles: { borderColor: color } })
  }

  closeMenu(): void {
    this.menu = undefined
  }

  showMenuStep(step: Menu['step']): void {
    if (this.menu) this.menu = { id: this.menu.id, step }
  }

  async handleStartPoll(bubble: BubbleRecord, request: PollRequest): Promise<void> {
    // Must come before the menu is set: closing an empty note deletes it, and that clears the
    // menu.
    this.closeNote()
    const starting: Menu = { id: bubble.id, step: 'starting' }
    const hasBars = POLL_KINDS[request.pollType as PollKind].answer === 'option'
    const position = findClosestFreeGridSpace(bubble, this.view.measureBubbles(), hasBars ? [BLOCKS.bars] : undefined)
    this.menu = starting
    // Both outcomes become a value: undefined for success, a menu with the failure otherwise.
    const after = await this.edits.onPollStart(bubble, { ...request, position }).then(
      () => undefined,
      (reason): Menu => ({ id: bubble.id, step: 'poll', failure: describeSessionFailure(reason) }),
    )
    runInAction(() => {
      // Success closes the menu only if it is still the one from this start. A failure is shown
      // even over a menu opened since.
      if (this.menu === starting || after) this.menu = after
    })
  }

  onBubbleDelete(bubble: BubbleRecord): void {
    const { id } = bubble
    // Collected before anything is deleted, so that no connection is left with a missing end.
    const ends = this.content.connections.filter(({ start, end }) => start === id || end === id)
    if (this.note?.id === id) this.note = undefined
    this.menu = undefined
    // A new note has nothing stored to delete.
    if (bubble.type === TEACHER && !this.findStored(id)) return
    void this.edits.onBubbleDelete(bubble)
    for (const connection of ends) void this.edits.onConnectionDelete(connection.id)
  }

  onBubblePinMove({ id }: BubbleRecord, place: Point): void {
    this.pin = { id, place }
  }

  /** Without a place the drag was broken off. */
  onBubblePinEnd(source: BubbleRecord, place?: Point): void {
    this.pin = undefined
    if (!place) return
    const { x, y } = place
    // Where several bubbles are near, the last one in the list wins.
    const hit = this.view.measureBubbles().findLast(({ id, left, top, right, bottom }) => {
      // The largest overhang over the four edges, negative inside the bubble. With the right edge
      // at 100, a drop at x = 112 hits and one at 116 misses.
      const isNear = Math.max(left - x, x - right, top - y, y - bottom) <= DROP_MARGIN
      return isNear && id !== source.id
    })
    // A note that is not stored yet cannot be a target.
    const target = hit && this.findStored(hit.id)
    // Holds in both directions, so a line from B to A rules out one from A to B.
    const joins = (ids: string[]) => ids.includes(source.id) && ids.includes(target?.id ?? '')
    if (target && !this.content.connections.some(({ start, end }) => joins([start, end])))
      void this.edits.onConnectionAdd(source, target)
  }

  onConnectionClicked(id: string): void {
    // Clears the former mark, so it has to come before the new one is set.
    this.onViewportMoveStart()
    if (!this.isPreviewMode) this.liveCurrentDeleteConnection = id
  }

  onConnectionDelete(id: string): void {
    this.liveCurrentDeleteConnection = undefined
    void this.edits.onConnectionDelete(id)
  }

  onViewportMoveStart(): void {
    this.menu = undefined
    this.liveCurrentDeleteConnection = undefined
    this.closeNote()
  }

  onViewportDoubleTap(place: Point): void {
    if (this.isPreviewMode) return
    const [x, y] = [Math.round(place.x), Math.round(place.y)]
    this.editNote({ id: generateHouseId(), type: TEACHER, x, y, color: DISPLAY_COLOR.GREY, value: { text: '' } })
  }

  onBubbleInputChange(text: string): void {
    if (this.note) this.note = { ...this.note, value: { text } }
  }

  /** Stores what is written, and goes on writing. */
  saveNote(): void {
    const { note } = this
    const text = note?.value?.text ?? ''
    // Blank words and words equal to the stored ones cause no update.
    if (!note || !text.trim() || text === this.findStored(note.id)?.value?.text) return
    void this.edits.onBubbleUpdate(note, { content: { text } })
  }

  /** A note without words goes, unless something else is just being made for it. */
  closeNote(): void {
    const { note } = this
    if (!note) return
    // This also deletes a stored note whose words have been erased. With a panel open it stays,
    // since fillNote may still give it a picture or a drawing.
    if (note.value?.text?.trim()) this.saveNote()
    else if (!this.panel) this.onBubbleDelete(note)
    this.note = undefined
  }

  openPanel(name: PanelName, bubble?: BubbleRecord): void {
    this.menu = undefined
    this.panel = { name, bubble }
  }

  closePanel(): void {
    this.panel = undefined
  }

  /** A picture or a drawing from the open panel takes the place of its note's words. */
  fillNote(content: BubbleValue | { card: NewCard }): void {
    // Read before the panel is cleared. The note is then dropped without storing its words, which
    // the new content replaces.
    const bubble = this.panel?.bubble
    this.panel = undefined
    this.note = undefined
    if (!bubble) return
    // After a picture the bubble's menu opens; after a drawing it stays closed.
    this.menu = 'card' in content ? undefined : { id: bubble.id, step: 'menu' }
    void this.edits.onBubbleUpdate(bubble, { content })
  }

  onPreviewPanelAddToLesson(bubble: BubbleRecord): void {
    this.panel = undefined
    void this.edits.onAddToLesson(bubble)
  }

  private editNote(note: BubbleRecord): void {
    // Starting again on the same note would put the passed record over what has been typed.
    if (this.note?.id === note.id) return
    this.closeNote()
    this.menu = undefined
    this.note = note
    this.zIndexes.set(note.id, ++this.zCount)
  }

  /** A new note keeps the change to itself until it has something to store. */
  private async change(bubble: BubbleRecord, live: Partial<BubbleRecord>, changes: BubbleChanges): Promise<void> {
    // The open note is patched as well, or it would go on showing its former place or color.
    if (this.note?.id === bubble.id) this.note = { ...this.note, ...live }
    const shown = this.findStored(bubble.id)
    if (shown) await this.edits.onBubbleUpdate(shown, changes)
  }

  private findStored(id: string): BubbleRecord | undefined {
    return this.content.bubbles.find((bubble) => bubble.id === id)
  }
}
