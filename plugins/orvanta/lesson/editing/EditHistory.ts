import { findCardOfComponent, getAllCards } from '../model/findCardById.ts'
import type { Lesson } from '../model/Lesson.ts'
import { diffCards } from '../model/messages/diffLessons.ts'
import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import { changedByMessage } from '../model/messages/namedByMessage.ts'
import type { LessonChange } from '../model/messages/takeBack.ts'
import { isRemoval } from '../model/messages/writtenOn.ts'
import { openCard, storeCard } from '../model/storedForm.ts'
import type { EditData, EditEvent } from './EditEvent.ts'

/** The steps that can be taken back. Beyond them memory would only grow through a day at the board. */
const LIMIT = 200
/** After this many milliseconds without a letter, typing begins another step. */
const TYPING_PAUSE = 2000

/** One step: the event that began it, and what it has done to the lesson, the latest first. */
export interface HistoryRecord {
  type: string
  data?: EditData
  timestamp: number
  changes: RecordedChange[]
  /** It only played with the lesson, and so does whoever takes it back. */
  played?: boolean
}

interface RecordedChange extends LessonChange {
  /** Counts this page's changes and those of others in their order. */
  order: number
}

/** This page's own edits, the oldest first. */
export class EditHistory {
  undo: HistoryRecord[] = []
  redo: HistoryRecord[] = []
  /** Takes the events of this turn of the event loop: grouping, for one, raises two. */
  private open: HistoryRecord | undefined
  private typing: { into: string; record: HistoryRecord; time: number } | undefined
  /** Text boxes grow before what is typed in them is reported. */
  private growths: { of: string; change: RecordedChange }[] = []
  private order = 0
  /** When somebody else has last changed a card or a component, by its id. */
  private readonly others = new Map<string, number>()
  private readonly underway = new Set<Promise<unknown>>()

  record({ type, data, typedInto }: EditEvent, change: LessonChange): HistoryRecord {
    if (!this.open) {
      const record = this.stepOfTyping(typedInto) ?? { type, data: { ...data }, timestamp: Date.now(), changes: [] }
      this.open = record
      if (record !== this.undo.at(-1)) this.undo = [...this.undo.slice(1 - LIMIT), record]
      setTimeout(() => this.open === record && this.closeStep())
    }
    if (typedInto) this.typing = { into: typedInto, record: this.open, time: performance.now() }
    const { changes } = this.open
    const [latest] = changes
    if (latest?.after === change.before) latest.after = change.after
    else changes.unshift(this.inOrder(change))
    changes.push(...this.growths.filter(({ of }) => of === typedInto).map(({ change }) => change))
    if (typedInto) this.growths = []
    this.redo = []
    return this.open
  }

  /** A text box has become higher by what its user types. */
  noteGrowth(componentId: string, change: LessonChange): void {
    const typed = this.stepOfTyping(componentId)
    if (typed) typed.changes.unshift(this.inOrder(change))
    else this.growths = [{ of: componentId, change: this.inOrder(change) }, ...this.growths.slice(0, LIMIT)]
  }

  inOrder(change: LessonChange): RecordedChange {
    this.order += 1
    return { ...change, order: this.order }
  }

  /** For an edit whose effect comes later: whoever presses Undo meanwhile means this one. */
  expect(work: Promise<unknown>): void {
    const settled: Promise<unknown> = work.catch(() => undefined).then(() => this.underway.delete(settled))
    this.underway.add(settled)
  }

  get expected(): Promise<unknown> | undefined {
    return this.underway.size > 0 ? Promise.all(this.underway) : undefined
  }

  /** Somebody else has changed the lesson. */
  noteOthers(lesson: Lesson, message: LessonMessage): void {
    this.order += 1
    for (const id of workedOn(message, lesson)) {
      this.others.set(id, this.order)
      const card = findCardOfComponent(lesson, id)
      if (card) this.others.set(card.id, this.order)
    }
  }

  /** The lesson was loaded anew: what is no longer as this page had it was changed by others. */
  noteReload(before: Lesson, after: Lesson): void {
    this.noteOthers(after, { type: 'lessonMetaUpdate', data: { properties: {} } })
    const twins = new Map(getAllCards(before).map((card) => [card.id, card]))
    for (const card of getAllCards(after)) {
      const twin = twins.get(card.id)
      if (!twin || twin.lastModified === card.lastModified) continue
      const [was, became] = [twin, card].map((one) => openCard(storeCard({ ...one, tracks: undefined })))
      for (const message of diffCards(was!, became!)) this.noteOthers(after, message)
    }
  }

  isOthers(id: string, { order }: RecordedChange): boolean {
    return (this.others.get(id) ?? 0) > order
  }

  closeStep(): void {
    this.open = undefined
  }

  forget(record: HistoryRecord): void {
    if (this.open === record) this.closeStep()
    this.undo = this.undo.filter((one) => one !== record)
    this.redo = this.redo.filter((one) => one !== record)
  }

  /** Puts a record in the place of the one that it was made from, at the end of a list. */
  replace(old: HistoryRecord, record: HistoryRecord, list: 'undo' | 'redo'): void {
    this.forget(old)
    this[list] = [...this[list], record]
  }

  has(record: HistoryRecord): boolean {
    return this.undo.includes(record) || this.redo.includes(record)
  }

  clear(): void {
    this.closeStep()
    this.undo = []
    this.redo = []
    this.others.clear()
  }

  /** The latest step, if it was typed into the same text a moment ago. A student's card reports every letter. */
  private stepOfTyping(componentId: string | undefined): HistoryRecord | undefined {
    const { into, record, time = 0 } = this.typing ?? {}
    return into === componentId && record === this.undo.at(-1) && performance.now() - time < TYPING_PAUSE
      ? record
      : undefined
  }
}

/**
 * The cards and components that a message changes one by one; a theme or a ratio is nobody's work on one of them. What
 * somebody has removed and brought back is as it was.
 */
function workedOn(message: LessonMessage, lesson: Lesson): string[] {
  const { type, data } = message
  if (type === 'lessonMetaUpdate') return [lesson.id]
  if (type === 'lessonCoverCardUpdate' || type === 'cardClone' || isRemoval(message)) return []
  if (type === 'cardCreate') return [data.card.teacherCard?.id ?? []].flat()
  const own = ['id', 'cardId', 'to'].flatMap((field) => (Reflect.get(data, field) as string | undefined) ?? [])
  return [...changedByMessage(message), ...own]
}
