import { joinParagraphs } from '#foundation/richText/joinParagraphs.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { bringBack, brings, inFreePlace, listRemoved } from '../../model/messages/bringBack.ts'
import { findRefusal } from '../../model/messages/findRefusal.ts'
import { joinTexts, type TextChange } from '../../model/messages/joinTexts.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { writtenOn } from '../../model/messages/writtenOn.ts'
import { applyOnPage, stampChangedCards } from './applyOnPage.ts'

/** Removals by others that are kept in mind. Whoever writes on what has gone does so within a moment. */
const MOST_REMOVED = 100

/** As the server will do it, which has the last word. */
const joinForNow = ({ seen, written, present }: TextChange) =>
  joinParagraphs({ loaded: seen, sent: written, stored: present })

export interface Letter {
  uid: string
  message: LessonMessage
}

/** The lesson as the server has confirmed it, with this page's messages laid on top until their echoes come. */
export class Outbox<Own extends Letter> {
  private confirmed: Lesson
  /** Those that the confirmed lesson holds already, though their echoes are still to come. */
  private taken: ReadonlySet<string> = new Set()
  /** Each with the lesson as it is after it. */
  private layers: { letter: Own; lesson: Lesson }[] = []
  /** What others have removed, the latest first. The server brings it back where this page has written on it. */
  private removed: LessonMessage[] = []

  constructor(confirmed: Lesson) {
    this.confirmed = confirmed
  }

  get shown(): Lesson {
    return this.layers.at(-1)?.lesson ?? this.confirmed
  }

  get letters(): Own[] {
    return this.layers.map(({ letter }) => letter)
  }

  get size(): number {
    return this.layers.length
  }

  find(uid: string | undefined): Own | undefined {
    return this.layers.find(({ letter }) => letter.uid === uid)?.letter
  }

  add(letter: Own): void {
    this.layers.push({ letter, lesson: this.taken.has(letter.uid) ? this.shown : this.foresee(letter.message) })
  }

  /** The server has applied it: as it was sent, which changes nothing on the screen, or in this other form. */
  confirm(letter: Own, altered?: LessonMessage): void {
    const [first] = this.layers
    if (first?.letter === letter && !altered) {
      this.confirmed = first.lesson
      this.layers.shift()
    } else this.rebuild(applyOnPage(this.confirmed, altered ?? letter.message), letter)
  }

  /** The server has refused it, or the confirmed lesson holds it already. */
  takeOut(letter: Own): void {
    const index = this.layers.findIndex((layer) => layer.letter === letter)
    const beneath = this.layers[index - 1]?.lesson ?? this.confirmed
    // After a lesson without a connection, thousands lie on top.
    if (this.layers[index]?.lesson === beneath) this.layers.splice(index, 1)
    else this.rebuild(this.confirmed, letter)
  }

  /** A co-editor's message, which the server has applied before all of ours. */
  underlay(message: LessonMessage): void {
    const confirmed = applyOnPage(this.confirmed, message)
    if (confirmed === this.confirmed) return
    this.noteRemoved(confirmed)
    this.rebuild(confirmed)
  }

  /** The lesson has been loaded again, with those of our messages in it that the school has `taken`. */
  replace(loaded: Lesson, taken: readonly string[]): void {
    this.taken = new Set(taken)
    this.noteRemoved(loaded)
    this.rebuild(stampChangedCards(this.confirmed, loaded, (a, b) => JSON.stringify(a) === JSON.stringify(b)))
  }

  /** The lesson as the server will make it of a message. */
  private foresee(message: LessonMessage): Lesson {
    const find = (id: string) => {
      const found = this.removed.find((one) => brings(one, id))
      return found && { message: found }
    }
    const restored = bringBack(this.shown, writtenOn(message), find)
    const lesson = restored.reduce((before, one) => applyOnPage(before, one.message), this.shown)
    const placed = inFreePlace(lesson, message)
    return findRefusal(lesson, placed) ? this.shown : applyOnPage(lesson, joinTexts(lesson, placed, joinForNow))
  }

  private noteRemoved(confirmed: Lesson): void {
    this.removed = [...listRemoved(this.confirmed, confirmed), ...this.removed].slice(0, MOST_REMOVED)
  }

  private rebuild(confirmed: Lesson, without?: Own): void {
    const { letters } = this
    this.confirmed = confirmed
    this.layers = []
    for (const letter of letters) if (letter !== without) this.add(letter)
  }
}
