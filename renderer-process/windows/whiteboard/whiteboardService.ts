import type { Card } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { host } from '../../host.ts'
import { EVENTS } from '../../services/lesson/EVENTS.ts'
import { lessonService } from '../../services/lesson/LessonService.ts'
import { SessionWindow } from '../session/SessionWindow.ts'
import { WhiteboardWindow } from './WhiteboardWindow.ts'

/** What the web application may ask of the whiteboard, from whichever page. */
export const whiteboardService = {
  exitWhiteboard: async (): Promise<void> => host.windows.events.emit(EVENTS.EXIT_WHITEBOARD),

  /** The builder hands its lesson over and closes. It stays when the whiteboard doesn't take the lesson. */
  async showLessonForWhiteboard(lesson: { lessonContainerFolder?: string }): Promise<void> {
    await lessonService.writeAll()
    try {
      await WhiteboardWindow.showAsLesson(String(lesson.lessonContainerFolder))
    } catch (reason) {
      if (reason === 'refused') return
      throw reason
    }
    await lessonService.exitBuilder(lesson)
  },

  /** The wheel opens files: this page never learns where they lie. */
  openLessonForWhiteboard: (): void => host.sendTo('wheel', 'whiteboard-lesson-choose'),

  addPollCardForWhiteboard: (card: Card): void => host.sendTo(WINDOW_ID.WHITEBOARD, EVENTS.ADD_POLLING_CARD, card),

  startPollFromWhiteboard: (poll: { pollType: string; pollOptions?: unknown }, card: Card, index: number) =>
    SessionWindow.startPoll(poll.pollType, poll.pollOptions, card, index),
  bindPollCardToSessionFromWhiteboard: (card: Card): void => SessionWindow.bindPollCardToSession(card),
  isActivityInProgressFromWhiteboard: () => SessionWindow.isActivityInProgress(),
  stopActivityFromWhiteboard: () => SessionWindow.stopActivity(),
}
