import { Compression } from '#foundation/compression/Compression.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { post } from '#foundation/rest/post.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { EditingPage } from '#tenant-server/contract/lessons.ts'
import { LessonThemeService } from '../themes/LessonThemeService.ts'
import { storedTemplates } from '../themes/parseTheme.ts'
import { decodeCard, decodeComponentType } from './decodeCard.ts'
import type { Card, Lesson, LessonTheme, NewCard, NewLesson } from './Lesson.ts'
import { openLesson } from './openLesson.ts'
import { listCardsChanges } from './operations/applyAspectRatio.ts'
import { resizeCard } from './operations/resizeCard.ts'
import { getStoredType, storeCard, withoutPageKeys } from './storedForm.ts'

/** Reads and writes lessons: at the school's server, or in the desktop shell's working copy. */
export const LessonPersistence = {
  /** As it is written, or as it stands on a board of the user's. Fails with the failed request. */
  async getLessonById(id: string, board?: string): Promise<Lesson> {
    return openLesson(await decodeComponentType(await post<NewLesson>('/lesson/findById', { id, board })))
  },

  /** The same for a page that is changing it: with the ids of those of its messages that the school had `taken` by then. */
  async reloadLesson(id: string, page: EditingPage, board?: string): Promise<{ lesson: Lesson; taken: string[] }> {
    const { taken = [], ...found } = await post<NewLesson & { taken?: string[] }>('/lesson/findById', {
      id,
      board,
      page,
    })
    return { lesson: openLesson(await decodeComponentType(found)), taken }
  },

  async saveLesson(lesson: NewLesson): Promise<{ toJSON(): Lesson }> {
    // The shell's online window has its services too, but no working copies.
    const shell = lesson.lessonContainerFolder && DesktopBridge.isDesktopApp() ? DesktopBridge.lessonService : undefined
    const { cards = [], ...fields } = lesson
    const saved = shell
      ? ((await shell.saveLesson(lesson)) as NewLesson)
      : await save<NewLesson>('/lesson/saveLesson', { ...withoutPageKeys(fields), cards: cards.map(storeCard) })
    const opened = openLesson(saved)
    return { ...opened, toJSON: () => opened }
  },

  _saveLessonProperties(lesson: NewLesson | null | undefined): Promise<unknown> {
    if (!lesson) return Promise.reject({})
    const { cards: _, driveEntry: __, ...properties } = JSON.parse(JSON.stringify(lesson))
    return save('/lesson/saveLessonProperties', withoutPageKeys(properties))
  },

  /** Resolves with the card as it is stored. */
  async saveCard(lesson: { id?: string }, card: NewCard, userToken?: string): Promise<NewCard> {
    const stored = storeCard(card)
    const body = { lessonId: lesson.id, userToken }
    const compressedCardData = Reflect.get(globalThis, '_debug') ? undefined : await compress(stored)
    if (!compressedCardData) return save('/card/saveOrUpdate', { ...body, card: stored })
    const pieces = await save<string[]>('/card/saveOrUpdate', { ...body, compressedCardData })
    return JSON.parse(await Compression.uncompress(pieces))
  },

  convertCardForSave: storeCard,
  getComponentTypeForSave: async (type: string) => getStoredType(type),
  decodeComponentType,
  decodeCard,

  /** Changes the card's own fields, and none of the records in them. */
  setCardSize(card: Card, size: Size) {
    const resized = resizeCard(card, size)
    const { cardChanges, componentStyleChanges, componentBlobChanges } = listCardsChanges([card], [resized])
    Object.assign(card, resized)
    return { cardChanges: cardChanges[0], componentChanges: [...componentStyleChanges, ...componentBlobChanges] }
  },

  joinLesson: (lessonId: string) => post<unknown>('/lesson/joinLesson', { lessonId }),

  /** Needs no network, unlike the pool of ids. */
  async addMissingId<Record extends { id?: string }>(record: Record): Promise<Record & { id: string }> {
    return Object.assign(record, { id: record.id || generateHouseId() })
  },

  async getThemeById(id: string): Promise<LessonTheme> {
    const theme = await LessonThemeService.getThemeById(id)
    return { id: theme.id, name: theme.name, content: storedTemplates(theme) }
  },

  createTheme: (name: string, theme: Pick<LessonTheme, 'content'>) =>
    LessonThemeService.createTheme(name, Object(theme.content)),
}

/** Fails with the text of the back-end's reason, if it gave one. */
function save<Data>(url: string, body: object): Promise<Data> {
  return post<Data>(url, body).catch((failure) =>
    Promise.reject(failure instanceof FailedRequest ? failure.responseJSON?.errorMsgKeys?.[0] : undefined),
  )
}

function compress(card: NewCard): Promise<string[] | undefined> {
  return Compression.compress(JSON.stringify(card)).catch((error) => {
    ErrorLog.error('LessonPersistence -> compress', error)
    return undefined
  })
}
