import { generateHouseId } from '#foundation/users/houseIds.ts'
import { takeBackPlayed } from '#lesson/model/played.ts'
import type { User } from '../../auth/users.ts'
import { isPresented, type SessionCall } from '../sessions/records.ts'
import { changeLesson } from './changeLesson.ts'
import { readPlayed } from './played.ts'
import { readLesson } from './records.ts'
import { findLessonEntry } from './rights.ts'

/** The next class begins with the lesson as it was before this one played with it. A session that presents it goes on. */
export function endPlaying({ db, now, bus, user }: SessionCall & { user: User }, lessonId: string): void {
  if (isPresented({ db, now }, lessonId)) return
  const played = readPlayed(db, lessonId)
  const [entry, lesson] = [findLessonEntry(db, lessonId), readLesson(db, lessonId)]
  if (played.length === 0 || !entry || !lesson) return
  db.together(() => {
    db.run('DELETE FROM lesson_played WHERE lesson_id = ?', lessonId)
    const editor = { db, now, bus, user, session: { id: '' }, newId: generateHouseId }
    changeLesson(editor, entry, takeBackPlayed(lesson, played))
  })
}
