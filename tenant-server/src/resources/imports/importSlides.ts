/*
 * Turns a presentation into a lesson by way of a PDF: each page is drawn as a picture, added to
 * the file store and set on a card of its own. The cards gather in memory in page order, and the
 * lesson is stored only once the last page is drawn. A refusal on the way leaves no lesson, and
 * lessonImport then settles what becomes of the upload.
 */
import { getLessonDimensions } from '#common/entities/getLessonDimensions.ts'
import { downloadPath, thumbnailPath } from '#drive/services/fileAddresses.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { spendOnFiles } from '../../http/DailyAllowance.ts'
import { refusal } from '../../http/refusal.ts'
import { drawPage } from '../conversions/drawPage.ts'
import { openPages } from '../conversions/openPages.ts'
import { firstTitles } from '../lessons/firstTitles.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { lessonImport, made } from './lessonImport.ts'

const MOST_SLIDES = 500

/** A lesson with the picture of a slide on each card. */
export const importSlides = lessonImport('importSlides', async (job, file, name) => {
  const { files, user, signal } = job
  const { pdf, count, ...slide } = await openPages(job, file)
  if (count > MOST_SLIDES) throw refusal(400, 'error.import.too.many.slides')
  const { ovRatio, width, height } = getLessonDimensions(slide)
  const cards: NewCard[] = []
  for (let number = 1; number <= count; number++) {
    const picture = await drawPage(files.pathOf(pdf), number, 'full')
    // Stands before the check of the picture, so that an aborted job isn't taken for an unreadable
    // file, and before anything is spent or added.
    signal.throwIfAborted()
    if (!picture) throw refusal(400, CONVERSION_KEYS.unreadable)
    spendOnFiles(job, picture.bytes.length)
    // Should no lesson come of it, the picture goes with the other unused files.
    const { id } = files.add(picture.bytes, { type: picture.type, name: `slide-${number}.webp`, ownerId: user.id })
    cards.push(pictureCard(id, slide, { width, height }))
  }
  const lesson = { name, styles: { cardAspectRatio: ovRatio }, cards }
  const titles = await firstTitles(job.input.language)
  // The titles are fetched beforehand because this callback awaits nothing.
  job.finish(() => made(storeLesson(job, lesson, { folderId: job.input.folderId, bringsName: true }, titles)))
})

/**
 * The smaller scale fits the whole picture in and centres it: 1000 × 500 on a card of 1280 × 720
 * scales by 1.28 to 1280 × 640, with left 0 and top 40.
 */
function pictureCard(resourceId: string, picture: Size, card: Size): NewCard {
  const scale = Math.min(card.width / picture.width, card.height / picture.height)
  const [width, height] = [Math.round(picture.width * scale), Math.round(picture.height * scale)]
  const styles = { left: (card.width - width) / 2, top: (card.height - height) / 2, width, height }
  const blob = { resourceId, url: downloadPath(resourceId), thumbnail: thumbnailPath(resourceId) }
  return {
    type: CARD_TYPE.TEACHER,
    visible: true,
    autoSend: true,
    styles: { ...card },
    components: [{ type: 'image', styles, blob, resource: { id: resourceId } }],
  }
}
