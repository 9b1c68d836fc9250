import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import type { Component, DocumentPage } from '../../model/Component.ts'
import { isSegmentCard } from '../../model/cardKinds.ts'
import { findCardById, getAllCards } from '../../model/findCardById.ts'
import type { Lesson } from '../../model/Lesson.ts'
import { applyLessonMessage } from '../../model/messages/applyLessonMessage.ts'
import { findRefusal, LESSON_REFUSAL } from '../../model/messages/findRefusal.ts'
import { seeTexts } from '../../model/messages/joinTexts.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { takeBack } from '../../model/messages/takeBack.ts'
import { flushPendingChanges } from '../../stage/card/pendingChanges.ts'
import { OpenPages } from '../../stage/ink/openPages.ts'
import type { HistoryRecord } from '../EditHistory.ts'
import type { LessonSession } from '../LessonSession.ts'
import { requireFreeCard } from './cardOperations.ts'

const NOTICE_TIME = 5000
/** Why a step can't be taken now, and perhaps can later. */
const MAY_PASS: readonly string[] = [LESSON_REFUSAL.CARD_IN_USE, LESSON_REFUSAL.TOO_LARGE, LESSON_REFUSAL.NO_ROOM]

/** Takes one step back, or forward again. It fails, and the lists stay, where a co-editor is in the way. */
export async function changeHistory(session: LessonSession, isRedo = false): Promise<void> {
  const { history } = session
  const [from, to] = isRedo ? (['redo', 'undo'] as const) : (['undo', 'redo'] as const)
  // Drawn first: ink and open texts go on showing what they have reported until it has come back to them.
  flushSync(flushPendingChanges)
  if (history.expected) await history.expected
  history.closeStep()
  const record = history[from].at(-1)
  if (!record) return

  const before = session.lesson
  const { messages, isPartial } = takeBackAll(session, record)
  if (messages.length === 0 && !isPartial) {
    // Whoever has deleted again what they had just typed means the step before.
    history.forget(record)
    session._notifyChange()
    return changeHistory(session, isRedo)
  }
  for (const { type, data } of messages) {
    if (type === 'cardRemove' && findCardById(before, data.id)) requireFreeCard(session, data.id)
  }
  const opposite: HistoryRecord = { ...record, timestamp: Date.now(), changes: [] }
  const onRefuse = (key: string) => {
    if (!MAY_PASS.includes(key)) history.forget(opposite)
    else if (history.has(opposite)) history.replace(opposite, record, from)
    session.tellRefusal(key)
  }

  session.operate(
    () => {
      commitPossible(session, messages, onRefuse)
      opposite.changes = [history.inOrder({ before, after: session.lesson })]
      if (session.lesson === before) history.forget(record)
      else history.replace(record, opposite, to)
      showChangedCard(session, before)
      showChangedPage(session, before)
      session._notifyChange()
    },
    { step: null, played: record.played },
  )
  if (isPartial || session.lesson === before)
    showNotice({ type: 'info', text: lang.lesson.error.changedSince, timeout: NOTICE_TIME })
}

/** What a co-editor has removed meanwhile stays removed. */
export function commitPossible(
  session: LessonSession,
  messages: readonly LessonMessage[],
  onRefuse?: (key: string) => void,
): void {
  for (const message of messages) {
    // Taking a step back has joined the texts with what they are now.
    if (isPossible(session.lesson, message)) session.commit(seeTexts(session.lesson, message), onRefuse && { onRefuse })
  }
}

/** The same beside the lesson that the page shows, which stays as it is. */
function applyPossible(lesson: Lesson, messages: readonly LessonMessage[]): Lesson {
  return messages.reduce(
    (next, message) => (isPossible(next, message) ? applyLessonMessage(next, seeTexts(next, message)) : next),
    lesson,
  )
}

const isPossible = (lesson: Lesson, message: LessonMessage): boolean =>
  !findRefusal(lesson, message) && applyLessonMessage(lesson, message) !== lesson

/** A step of typing may have been interrupted by the changes of others, so it is taken back piece by piece. */
function takeBackAll({ lesson: present, history }: LessonSession, { changes }: HistoryRecord) {
  let lesson = present
  let isPartial = false
  const messages = changes.flatMap((change) => {
    const taken = takeBack(lesson, change, (id) => history.isOthers(id, change))
    isPartial ||= taken.isPartial
    lesson = applyPossible(lesson, taken.messages)
    return taken.messages
  })
  return { messages, isPartial }
}

/** Whoever takes back what isn't on the screen would see nothing happen, and press again. */
function showChangedCard({ lesson, lessonEditingState, presence }: LessonSession, before: Lesson): void {
  const looks = new Map(getAllCards(before).map(({ id, lastModified }) => [id, lastModified]))
  const changed = getAllCards(lesson).filter((card) => !isSegmentCard(card) && looks.get(card.id) !== card.lastModified)
  const isSeen = changed.some(({ id }) => id === lessonEditingState.currentCard?.id)
  if (!isSeen) presence.selectCard({ cardId: changed[0]?.id, replaceSelection: true, isUnchosen: true })
}

/** The same holds for ink on another page of a document than the open one. */
function showChangedPage(session: LessonSession, before: Lesson): void {
  const [former, present] = [before, session.lesson].map(
    (lesson) => findCardById(lesson, session.lessonEditingState.currentCard?.id)?.components ?? [],
  ) as [Component[], Component[]]
  const changed = [...present.filter((one) => !former.includes(one)), ...former.filter((one) => !present.includes(one))]
  const open = OpenPages.of(session.lessonEditingState.currentCard?.id ?? '')
  const isOpen = ({ document, page }: DocumentPage) =>
    present.every((one) => one.id !== document || open.find(one) === page)
  const pages = changed.map(({ blob }) => (blob.onPage ? [blob.onPage] : (blob.erasedPages ?? [])))
  if (pages.some((some) => some.every(isOpen))) return
  const closed = pages.flat().find((page) => !isOpen(page))
  const document = present.find(({ id }) => id === closed?.document)
  if (!closed || !document) return
  open.turn(document, closed.page)
  // As when it is turned by hand: only a class follows.
  if (!session.params.isPresenter) return
  const data = { id: document.id, blob: [{ property: 'openPage', value: closed.page }] }
  session.operate(() => session.commit({ type: 'componentUpdate', data }), {
    step: null,
    played: true,
    isShowing: true,
  })
}
