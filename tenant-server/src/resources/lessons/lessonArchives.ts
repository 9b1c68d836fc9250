/*
 * Brings lessons in from uploaded archives and sends them out again as archives. The import leaves
 * reading to readLessonArchive, which gets a callback that stores the lesson and then describes
 * its new drive entry for the answer.
 */
import { LARGEST_ARCHIVE } from '../../../contract/paths.ts'
import { answer } from '../../http/envelope.ts'
import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { toArrival } from '../drive/toArrival.ts'
import { exportLesson } from './exportLesson.ts'
import { readLessonArchive } from './readLessonArchive.ts'

/** Lessons as the files of the desktop application. */
export const lessonArchives = resource({
  'POST /import/lesson': {
    access: 'LESSON_ACCESS',
    upload: { limit: LARGEST_ARCHIVE },
    body: { categoryObjectId: id.optional() },
    answer: (call) =>
      readLessonArchive(call, call.file.path, (store) => {
        const entry = store({ folderId: call.body.categoryObjectId })
        // With its questions, which it got after it was made.
        const item = toArrival(call, findEntry(call.db, entry.id)!)
        // In the request categoryObjectId names the folder to store in, but here it is the id of
        // the new entry itself.
        return answer({ objectId: entry.objectId, categoryObjectId: entry.id }, { item })
      }),
  },
  'GET /lesson/export': {
    access: 'staff',
    query: { lessonId: id },
    answer: (call) => exportLesson(call, call.query.lessonId),
  },
})
