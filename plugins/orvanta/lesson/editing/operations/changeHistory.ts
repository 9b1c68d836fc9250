import { findCardById } from '../../model/findCardById.ts'
import { applyLessonMessage } from '../../model/messages/applyLessonMessage.ts'
import { diffLessons } from '../../model/messages/diffLessons.ts'
import { findRefusal, LESSON_REFUSAL } from '../../model/messages/findRefusal.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { flushPendingChanges } from '../../stage/card/pendingChanges.ts'
import type { HistoryRecord } from '../EditHistory.ts'
import type { LessonSession } from '../LessonSession.ts'
import { requireFreeCard } from './cardOperations.ts'

/** Takes one step back, or forward again. It fails, and the lists stay, where a co-editor is in the way. */
export async function changeHistory(session: LessonSession, isRedo = false): Promise<void> {
  const { history } = session
  const [from, to] = isRedo ? (['redo', 'undo'] as const) : (['undo', 'redo'] as const)
  flushPendingChanges()
  history.closeStep()
  const record = history[from].at(-1)
  if (!record) return
  if (!record.inverse.every(Array.isArray)) {
    record.inverse = await Promise.all(record.inverse)
    return history.has(record) ? changeHistory(session, isRedo) : undefined
  }

  const messages = (record.inverse as LessonMessage[][]).flat()
  const before = session.lesson
  for (const { type, data } of messages) {
    if (type === 'cardRemove' && findCardById(before, data.id)) requireFreeCard(session, data.id)
  }
  const opposite: HistoryRecord = { ...record, timestamp: Date.now(), inverse: [] }
  const onRefuse = (key: string) => {
    if (key !== LESSON_REFUSAL.CARD_IN_USE) history.forget(opposite)
    else if (history.has(opposite)) history.replace(opposite, record, from)
  }

  session.operate(
    () => {
      commitPossible(session, messages)
      opposite.inverse = [diffLessons(session.lesson, before)]
      if (session.lesson === before) history.forget(record)
      else history.replace(record, opposite, to)
      session._notifyChange()
    },
    { onRefuse },
  )
}

/** What a co-editor has removed meanwhile stays removed. */
export function commitPossible(session: LessonSession, messages: readonly LessonMessage[]): void {
  for (const message of messages) {
    const { lesson } = session
    if (!findRefusal(lesson, message) && applyLessonMessage(lesson, message) !== lesson) session.commit(message)
  }
}
