import type { Component } from '../model/Component.ts'
import { findCardById, findCardIndex } from '../model/findCardById.ts'
import type { Card, Lesson } from '../model/Lesson.ts'

/** What this page is working on. */
export class LessonEditingState {
  currentLesson: Lesson | undefined = undefined
  private cardId: string | undefined = undefined
  private componentIds: readonly string[] = []
  private snapshot: Card | undefined = undefined

  private constructor() {}

  static create(): LessonEditingState {
    const state = new LessonEditingState()
    Object.seal(state)
    return state
  }

  set currentCardId(card: string | { id?: string } | null | undefined) {
    const id = typeof card === 'string' ? card : card?.id
    if (id === this.cardId) return
    this.cardId = id
    // Cards are never changed in place, so the record itself will do.
    this.snapshot = this.currentCard
  }

  set currentComponentIds(ids: readonly string[] | null | undefined) {
    this.componentIds = ids ?? []
  }

  get currentCard(): Card | undefined {
    return findCardById(this.currentLesson, this.cardId)
  }

  /** The current card as it was when it became current: what a reset goes back to. */
  get originalCard(): Partial<Card> {
    return this.snapshot ?? {}
  }

  get currentCardIndex(): number {
    return findCardIndex(this.currentLesson, this.cardId)
  }

  get currentComponents(): Component[] {
    return this.currentCard?.components.filter(({ id }) => this.componentIds.includes(id)) ?? []
  }
}
