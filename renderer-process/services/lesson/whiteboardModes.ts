import { fileAddress } from '#common/shell/fileAddress.ts'
import { readDataAddress } from '#common/shell/localFiles.ts'
import { wheelDisplay } from '#common/shell/windowUtils.ts'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { WHITEBOARD_START_EVENT } from '#foundation/hosts/ShellDesktop.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { host } from '../../host.ts'
import { painted } from '../../utils/painted.ts'
import { readSessionState } from '../../windows/session/SessionWindow.ts'
import { openEntity } from '../openEntity.ts'
import { addCardAfterCurrent, changeBackground, takesComponents } from './insertLocalFile.ts'
import type { OpenLesson } from './OpenLesson.ts'
import { getImageDimensions } from './ResourceService.ts'

/** The resource ids of the desktop's pictures, by their addresses. */
const captures = new Map<string | undefined, string>()

/** Shows a picture of the desktop on a card of the window's size. Undo never takes it from under the ink. */
export async function startAsDesktop(lesson: OpenLesson, background: string): Promise<void> {
  const folder = await lesson.ensureWorkingCopy()
  const copied = await openEntity.copyResource('lesson', folder, readDataAddress(background))
  const loading = getImageDimensions(copied.path)
  const [{ image }] = await Promise.all([loading, openEntity.listResource('lesson', folder, copied)])
  const backgroundImage = fileAddress(copied.path)
  captures.set(backgroundImage, copied.id)

  lesson.manager.flush()
  const current = lesson.manager.getCurrentCard()
  const card = current && isUntouched(lesson, current) ? current : await addCardAfterCurrent(lesson, true)
  const { width, height } = wheelDisplay().workArea
  await changeBackground(lesson, card, { backgroundImage, width, height }, true)
  dispatchEvent(new Event(WHITEBOARD_START_EVENT))
  await image.decode()
  await painted({ width: innerWidth, height: innerHeight })
  host.windows.get(host.windowId)?.thaw()
  await forgetCapture(lesson, card.styles.backgroundImage)
}

/** What was written stays. A picture of the desktop makes way for a blank card, a poll for the one that was written on. */
export async function startAsWhiteboard(lesson: OpenLesson): Promise<void> {
  const { manager, isWhiteboard } = lesson
  manager.flush()
  const current = manager.getCurrentCard()
  const isPicture = (card: Card) => captures.has(card.styles.backgroundImage)
  const isPoll = isWhiteboard && current?.type === CARD_TYPE.POLL
  const written = isPoll && manager.lesson.cards.filter((card) => takesComponents(card) && !isPicture(card)).at(-1)
  if (written) await manager.handleCardEvent({ type: CARD_EVENT.NAVIGATE, data: { cardID: written.id } })
  else if (!current || isPoll || isPicture(current)) await addCardAfterCurrent(lesson, true)
  dispatchEvent(new Event(WHITEBOARD_START_EVENT))
}

export async function startAsPollResults({ manager }: OpenLesson): Promise<void> {
  manager.flush()
  await manager.updatePollCardWithSession(readSessionState())
  await manager.startAsPollResults()
}

export function addPollingCard({ manager }: OpenLesson, card: NewCard): Promise<unknown> {
  const index = manager.lesson.cards.length
  const pollId = typeof card.pollId === 'string' ? card.pollId : undefined
  return manager.handleCardEvent({ type: CARD_EVENT.ADD, data: { cardType: CARD_TYPE.POLL, index, card, pollId } })
}

/** The empty cards of a stored lesson are the teacher's own, and stay as they are. */
function isUntouched({ isWhiteboard }: OpenLesson, card: Card): boolean {
  const { backgroundImage, backgroundColor } = card.styles
  const isBlank = isWhiteboard && !backgroundImage && !backgroundColor
  return takesComponents(card) && card.components.length === 0 && (isBlank || captures.has(backgroundImage))
}

/** A screen that nobody has written on must not travel on, unseen, in the lesson's file. */
async function forgetCapture({ manager, containerFolder }: OpenLesson, address: string | undefined): Promise<void> {
  const id = captures.get(address)
  if (!id || JSON.stringify(manager.lesson).includes(id)) return
  captures.delete(address)
  await openEntity.removeResource('lesson', containerFolder, id)
}
