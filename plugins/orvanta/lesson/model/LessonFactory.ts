import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { reasonOf } from '#foundation/notices/showRefusal.ts'
import { HouseIdPool } from '#foundation/users/HouseIdPool.ts'
import { generateHouseList } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { nearestCardRatio } from './cardSizes.ts'
import { decorateLesson } from './decorateLesson.ts'
import { LegacyLessonModel } from './LegacyLessonModel.ts'
import type { Card, Lesson, NewLesson } from './Lesson.ts'
import { LessonPersistence } from './LessonPersistence.ts'
import { laterRooms, POLL_STARTERS } from './laterRooms.ts'
import { openLesson } from './openLesson.ts'
import { setAspectRatio } from './operations/applyAspectRatio.ts'
import { openComponent } from './storedForm.ts'

/** Makes new lessons, and loads the one that the builder edits. @public */
export const LessonFactory = {
  createLesson,
  getBuilderLesson,
  getEmptyLesson,
  getOVDWhiteboardLesson,
  getPresenterLessonForceNew,
  getInstantPollLesson,
  sendLessonMessage,
}

/** Saved at once, in the ratio that fits this page. */
export async function createLesson(driveDirectory?: unknown, fields: NewLesson = {}): Promise<Lesson> {
  const lesson = newLesson(await HouseIdPool.get(3), { name: lang.lesson.defaultName, ...fields })
  const { clientWidth: width, clientHeight: height } = document.documentElement
  setAspectRatio(lesson, nearestCardRatio({ width, height }))
  try {
    return (await LessonPersistence.saveLesson({ ...lesson, ...(driveDirectory ? { driveDirectory } : {}) })).toJSON()
  } catch (error) {
    ErrorLog.error('LessonFactory -> createLesson', error)
    // Callers only learn that it failed.
    const reason = typeof error === 'string' && reasonOf(error)
    if (reason) showError(reason)
    throw 'save failed'
  }
}

/** In the shell's offline windows the id is that of the lesson's working copy. */
export async function getBuilderLesson(
  lessonId: string,
  isLocalApp = isOfflineWindow(),
  board?: string,
): Promise<Lesson | null> {
  const shell = isLocalApp ? DesktopBridge.lessonService : undefined
  const loaded = shell
    ? await shell.getFullyLoadedLesson(lessonId)
    : await LessonPersistence.getLessonById(lessonId, board)
  return loaded ? decorateLesson(loaded as NewLesson) : null
}

/** A segment and one teacher card, saved nowhere. */
export async function getEmptyLesson(): Promise<Lesson> {
  return newLesson(generateHouseList(3))
}

export async function getOVDWhiteboardLesson(): Promise<Lesson> {
  const lesson = newLesson(await HouseIdPool.get(3))
  const { availWidth: width, availHeight: height } = globalThis.screen ?? {}
  const size = width && height ? { width, height } : {}
  const cards = lesson.cards.map((card, index) => ({
    ...card,
    styles: { ...card.styles, ...size },
    ...(index === 1 && { _to_be_removed_by_whiteboard: true }),
  }))
  return { ...lesson, styles: { ...lesson.styles, ...size }, cards }
}

/** In no folder of the drive until the teacher files it. */
export function getPresenterLessonForceNew(fields?: NewLesson): Promise<Lesson> {
  return createLesson(undefined, { ...fields, temporary: true })
}

/** A fresh lesson whose last card shows the answers to a poll that starts now. */
export async function getInstantPollLesson(
  pollType: keyof typeof POLL_STARTERS,
  options?: unknown,
  fields?: NewLesson,
  cardName?: string,
): Promise<Lesson> {
  if (!Object.hasOwn(POLL_STARTERS, pollType)) throw lang.lesson.error.pollNotStarted
  const polls = await laterRooms.loadPollService()
  // It fails when no poll is running, which is just as good.
  polls.stopPoll().then(undefined, () => undefined)
  const lesson = await getPresenterLessonForceNew(fields)
  polls.setCurrentLessonId(lesson.id)
  polls.setCurrentCard({})
  const { id: pollId } = await polls[POLL_STARTERS[pollType]](options)

  const poll = openComponent({
    type: COMPONENT_TYPE.POLL,
    styles: { left: 0, top: 0 },
    blob: { bubbleMetadata: { pollId } },
  })
  const card: Card = { ...lesson.cards.at(-1)!, type: CARD_TYPE.POLL, name: cardName, components: [poll] }
  await LessonPersistence.saveCard(lesson, card)
  await polls.bindPollCardToSession(card.id)
  return { ...lesson, cards: [...lesson.cards.slice(0, -1), card] }
}

export interface LessonFrame {
  type: 'send' | 'publish'
  address: string
  body: unknown
  headers?: Record<string, unknown>
}

/** Settles when the frame is handed over. It never waits for a connection, which would let it overtake lost ones. */
export async function sendLessonMessage({ type, address, body, headers }: LessonFrame): Promise<void> {
  const { bus } = ConnectionManager
  if (!bus) throw 'Connection Lost'
  bus[type](address, body, undefined, headers)
}

function newLesson([id, ...cardIds]: string[], fields: NewLesson = {}): Lesson {
  const lesson = new LegacyLessonModel(fields).toJSON()
  const cards = lesson.cards?.map(({ transientId: _, ...card }, index) => ({
    ...card,
    id: cardIds[index],
    type: card.type ?? (card.segment ? CARD_TYPE.TEACHER : CARD_TYPE.SEGMENT),
  }))
  return openLesson({ ...lesson, id, cards })
}

function isOfflineWindow(): boolean {
  return DesktopBridge.isDesktopApp() && !DesktopBridge.onlineOV
}
