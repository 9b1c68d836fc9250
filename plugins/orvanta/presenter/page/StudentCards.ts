import { compareStructural, reaction } from 'mobx'
import { LessonActiveCardStore, LessonEditStore, LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'

/** Whoever leafs on before that sends nothing. */
const PAUSE = 3000

/**
 * Sends the class the student card of what the board shows, where its teacher has ticked that. Each goes only once, so that
 * leafing back interrupts nobody, and none while she chooses who gets a card. A poll or a test leaves the students' screens
 * empty: until something is sent, each may go again.
 */
export class StudentCards {
  private readonly sent = new Set<string>()
  private areScreensEmpty = false
  private timer: ReturnType<typeof setTimeout> | undefined
  private readonly stopWatching: () => void

  constructor(manager: Pick<PresenterSessionManager, 'status' | 'activityInProgress'>, send: (card: Card) => unknown) {
    const look = () => ({
      id: findStudentCard()?.id ?? '',
      isReady: manager.status === 'ready',
      isAsking: manager.activityInProgress,
      isChoosing: LessonSessionStore.isChoosingReceivers,
    })
    const begin = (
      { id, isReady, isAsking, isChoosing }: ReturnType<typeof look>,
      before?: ReturnType<typeof look>,
    ) => {
      clearTimeout(this.timer)
      if (!isReady) this.sent.clear()
      if (before?.isAsking && !isAsking) this.areScreensEmpty = true
      const isOut = this.sent.has(id) && !this.areScreensEmpty
      if (!isReady || isAsking || isChoosing || !id || isOut) return
      this.timer = setTimeout(() => {
        this.leaveOut()
        send(findStudentCard()!)
      }, PAUSE)
    }
    this.stopWatching = reaction(look, begin, { fireImmediately: true, equals: compareStructural })
  }

  /** The teacher has just sent something, which is to stay on the screens. */
  leaveOut(): void {
    clearTimeout(this.timer)
    this.areScreensEmpty = false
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
