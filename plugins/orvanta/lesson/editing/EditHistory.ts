import type { LessonMessage } from '../model/messages/LessonMessage.ts'
import type { EditData, EditEvent } from './EditEvent.ts'

/** The steps that can be taken back. Beyond them memory would only grow through a day at the board. */
const LIMIT = 200
/** After this many milliseconds without a letter, typing begins another step. */
const TYPING_PAUSE = 2000

/** One step: the event that began it, and the messages that take it back, made from what the lesson held. */
export interface HistoryRecord {
  type: string
  data?: EditData
  timestamp: number
  /** The latest event's first. That of a card's copy is known only when the copy is. */
  inverse: (LessonMessage[] | Promise<LessonMessage[]>)[]
}

/** This page's own edits, the oldest first. */
export class EditHistory {
  undo: HistoryRecord[] = []
  redo: HistoryRecord[] = []
  /** Takes the events of this turn of the event loop: grouping, for one, raises two. */
  private open: HistoryRecord | undefined
  private typing: { into: string; record: HistoryRecord; time: number } | undefined

  record({ type, data, typedInto }: EditEvent, inverse: HistoryRecord['inverse'][number]): HistoryRecord {
    if (!this.open) {
      const record = this.stepOfTyping(typedInto) ?? { type, data: { ...data }, timestamp: Date.now(), inverse: [] }
      this.open = record
      if (record !== this.undo.at(-1)) this.undo = [...this.undo.slice(1 - LIMIT), record]
      setTimeout(() => this.open === record && this.closeStep())
    }
    if (typedInto) this.typing = { into: typedInto, record: this.open, time: Date.now() }
    this.open.inverse.unshift(inverse)
    this.redo = []
    return this.open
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
  }

  /** The latest step, if it was typed into the same text a moment ago. A student's card reports every letter. */
  private stepOfTyping(componentId: string | undefined): HistoryRecord | undefined {
    const { into, record, time = 0 } = this.typing ?? {}
    return into === componentId && record === this.undo.at(-1) && Date.now() - time < TYPING_PAUSE ? record : undefined
  }
}
