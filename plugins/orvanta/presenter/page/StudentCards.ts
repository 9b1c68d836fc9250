import { reaction } from 'mobx'
import { LessonActiveCardStore, LessonEditStore } from '#lesson/commands/lessonToolStores.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'

/** Whoever leafs on before that sends nothing. */
const PAUSE = 3000

/**
 * Sends the class the student card of what the board shows, where its teacher has ticked that. Each goes only once, so that
 * leafing back interrupts nobody; a poll or a test leaves the students' screens empty, so after it they may go again.
 */
export class StudentCards {
  private readonly sent = new Set<string>()
  private timer: ReturnType<typeof setTimeout> | undefined
  private readonly stopWatching: () => void

  constructor(manager: Pick<PresenterSessionManager, 'status' | 'activityInProgress'>, send: (card: Card) => unknown) {
    const isFree = () => manager.status === 'ready' && !manager.activityInProgress
    const begin = (id: string | undefined) => {
      clearTimeout(this.timer)
      if (id === undefined) this.sent.clear()
      if (!id || this.sent.has(id)) return
      this.timer = setTimeout(() => {
        this.sent.add(id)
        send(findStudentCard()!)
      }, PAUSE)
    }
    this.stopWatching = reaction(() => (isFree() ? (findStudentCard()?.id ?? '') : undefined), begin, {
      fireImmediately: true,
    })
  }

  /** The teacher has just sent something, which is to stay on the screens. */
  leaveOut(): void {
    clearTimeout(this.timer)
    const card = findStudentCard()
    if (card) this.sent.add(card.id)
  }

  destroy(): void {
    clearTimeout(this.timer)
    this.stopWatching()
  }
}

/** Beside the card on the board, or on the board itself. */
function findStudentCard(): Card | undefined {
  const { lesson } = LessonEditStore
  const [card] = lesson?.cards[findCardIndex(lesson, LessonActiveCardStore.card?.id)]?.tracks ?? []
  return card?.autoSend && card.components.length > 0 ? card : undefined
}
