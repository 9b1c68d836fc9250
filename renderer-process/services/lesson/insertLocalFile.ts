/*
 * Brings a file from the computer into an open lesson. It is copied into the lesson's working
 * copy, gets a thumbnail where one can be drawn, is listed as a resource and then shown through an
 * event to the lesson's manager. An activity goes its own way, because it needs a card to itself.
 * The working copy must be there before anything is copied, and the resource is listed before a
 * card refers to it. The helpers for cards also serve the whiteboard, which can ask them to skip
 * the history.
 */
import { ENTITY_EXTENSIONS } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { fileAddress } from '#common/shell/fileAddress.ts'
import { i18n } from '#common/shell/i18n.ts'
import { DOCUMENT_EXTENSION, type LocalFile, PICTURE_EXTENSIONS, SOUND_EXTENSIONS } from '#common/shell/localFiles.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, CARD_TYPE, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { placeMedium } from '#lesson/editing/operations/toDriveComponent.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { NEW_PICTURE } from '#lesson/model/newPicture.ts'
import type { ResourceFacts } from '#main-process/services/lesson/resourceFiles.ts'
import { folderOf } from '../../utils/fileName.ts'
import { openEntity } from '../openEntity.ts'
import type { OpenLesson } from './OpenLesson.ts'
import { COMPONENT_EXTENSIONS, EndlessPicture, ResourceService } from './ResourceService.ts'

/**
 * Extensions in USES keep their leading dot; chooseFile cuts off the first character of each.
 */
const ACTIVITY_EXTENSION = `.${ENTITY_EXTENSIONS.activity}`

/** What a file may become, with the files that can. */
export const USES = {
  component: [...COMPONENT_EXTENSIONS, ACTIVITY_EXTENSION],
  background: PICTURE_EXTENSIONS,
  sound: SOUND_EXTENSIONS,
}

export type Use = keyof typeof USES

export interface InsertedResource {
  resourceId: string
  /** The copy's file address. */
  path: string
}

/** Copies a file into the lesson and puts it on the card, or behind it; a sound is only copied. Fails in a teacher's words. */
export async function insertLocalFile(
  lesson: OpenLesson,
  file: LocalFile,
  use: Use,
  card = lesson.manager.getActiveCards()[0],
): Promise<InsertedResource | undefined> {
  const texts = i18n.components.lesson.insert
  const { extension } = ResourceService.getResourceProperties(file)
  if (!USES[use].includes(extension)) throw new Error(texts.unknownKind)
  // This comes before the check of the card, because an activity makes a new card when the current
  // one won't do.
  if (extension === ACTIVITY_EXTENSION) return addLocalActivityToLesson(lesson, String(file))
  // A background may go behind a poll or a segment card, but a component can't go on one. The
  // check stands before the copying, so a refusal leaves no file behind.
  if (!card || (use === 'component' && !takesComponents(card))) throw new Error(texts.noCard)

  const folder = await lesson.ensureWorkingCopy()
  const copied = await openEntity.copyResource('lesson', folder, file)
  // From here on the copy exists, so a failure of any later step has to take it out again.
  try {
    const resource = { ...copied, ...(await drawThumbnails(copied, extension)) }
    await openEntity.listResource('lesson', folder, resource)
    const path = fileAddress(resource.path)
    // The card is looked up anew by its id, since the lesson may have changed during the copying
    // and the new component is placed by what the card is now.
    if (use === 'background') await changeBackground(lesson, card, { backgroundImage: path })
    else if (use === 'component')
      await create(lesson, card, toComponent(resource, findCardById(lesson.manager.lesson, card.id)))
    return { resourceId: resource.id, path }
  } catch (error) {
    await openEntity.removeResource('lesson', folder, copied.id)
    throw error
  }
}

/** An activity fills a card, so it takes the current one only if that is empty. */
export async function addLocalActivityToLesson(lesson: OpenLesson, filePath: string): Promise<undefined> {
  const { manager } = lesson
  const desktopLessonFolder = await lesson.ensureWorkingCopy()
  const learningActivityId = await openEntity.copyActivityIntoLesson(desktopLessonFolder, filePath)
  // Flush before the current card is read, because whether it is empty decides where the activity
  // goes.
  manager.flush()
  const current = manager.getCurrentCard()
  // An empty teacher card is used as it is. With one shape on it, or if it is a poll, a new card
  // is added after it.
  const isFree = current && takesComponents(current) && current.components.length === 0
  const card = isFree ? current : await addCardAfterCurrent(lesson)
  const { width, height } = card.styles
  await create(lesson, card, {
    type: COMPONENT_TYPE.LEARNINGACTIVITY,
    blob: { learningActivityId, desktopLessonFolder },
    styles: { width, height, fillOpacity: 1, strokeOpacity: 1, baseOpacity: 1 },
    ordinal: 10,
    childComponents: [],
  })
  // A free card is the current one already; a new one has to be opened.
  if (!isFree) await manager.handleCardEvent({ type: CARD_EVENT.NAVIGATE, data: { cardID: card.id } })
}

export function addCardAfterCurrent({ manager }: OpenLesson, skipHistory = false): Promise<Card> {
  // With the current card at ordinal 2 the new one gets index 3. Without a current card, a lesson
  // of 5 cards gives 4 + 1 = 5, which is the end.
  const index = (manager.getCurrentCard()?.ordinal ?? manager.lesson.cards.length - 1) + 1
  const data = { cardType: CARD_TYPE.TEACHER, index }
  // This event answers with the card that it has made.
  return manager.handleCardEvent({ type: CARD_EVENT.ADD, data, skipHistory }) as Promise<Card>
}

export function changeBackground(
  { manager }: OpenLesson,
  card: Card,
  own: Card['styles'],
  skipHistory = false,
): Promise<unknown> {
  // The caller's styles come last and win over these defaults; the desktop's picture brings a
  // width and height as well.
  const styles = { backgroundSize: '100% 100%', backgroundColor: 'transparent', ...own }
  // The old styles are copied before the event, so that setting new values on the card can't
  // change them too.
  const data = { card, styles, oldStyles: { ...card.styles } }
  return manager.handleCardEvent({ type: CARD_EVENT.CHANGE_BACKGROUND, data, skipHistory })
}

export const takesComponents = (card: Card): boolean => !isSegmentCard(card) && card.type !== CARD_TYPE.POLL

/**
 * Its failure matters to insertLocalFile, which then removes the copied resource.
 */
async function create({ manager }: OpenLesson, card: Card, component: NewComponent): Promise<void> {
  const event = { type: COMPONENT_EVENT.CREATE, data: { cardId: card.id, component } }
  // The card may have gone while the file was copied.
  if (!(await manager.handleComponentEvent(event))) throw new Error(i18n.components.lesson.insert.noCard)
}

/** Only a document can't do without its pictures, and no page can show a picture without end. */
async function drawThumbnails({ id, path }: ResourceFacts, extension: string): Promise<Partial<ResourceFacts>> {
  try {
    const drawn = await ResourceService.generateThumbnailImage(path, folderOf(path), id)
    // A plain string is the one thumbnail. Otherwise pages were drawn: the first becomes the
    // thumbnail, and their count goes along as convertedPages.
    if (typeof drawn === 'string') return { thumbnail: drawn }
    // This lands in the catch below, so it reaches the teacher for a document, while another kind
    // of file just goes without a thumbnail.
    if (drawn.thumbnailPaths.length === 0) throw new Error(i18n.components.panels.Apps.fileErrors.damaged)
    return { thumbnail: drawn.thumbnailPaths[0], convertedPages: drawn.pageCount }
  } catch (error) {
    if (extension === DOCUMENT_EXTENSION || error instanceof EndlessPicture) throw error
    logService.info('insertLocalFile -> no thumbnail', error)
    return {}
  }
}

function toComponent({ id, path, thumbnail, convertedPages }: ResourceFacts, card?: Card): NewComponent {
  const { componentType, contentType, resourceType } = ResourceService.getResourceProperties(path)
  // A webm or mp4 may hold sound without a picture. If no thumbnail could be drawn, "talk.webm"
  // becomes an audio component instead of the type that its extension suggests.
  const isOnlySound = !thumbnail && /\.(webm|mp4|mp3)$/i.test(path)
  const type = isOnlySound ? COMPONENT_TYPE.AUDIO : componentType
  const addresses = { url: fileAddress(path), thumbnail: thumbnail ? fileAddress(thumbnail) : '' }
  return {
    type,
    blob: { ...addresses, contentType, resourceType, resourceId: id, convertedPages },
    styles: { anchor: false, ...(type === COMPONENT_TYPE.IMAGE ? NEW_PICTURE : placeMedium(card, type)) },
    resource: { id, resourceType, contentType },
  }
}
