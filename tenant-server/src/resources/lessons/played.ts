import type { Lesson } from '#lesson/model/Lesson.ts'
import { notePlayed, type PlayedComponent } from '#lesson/model/played.ts'
import type { Store } from '../../store/Store.ts'

/** Keeps in mind what a change in front of a class has only played with, and what was added there to stay. */
export function keepPlayed(db: Store, before: Lesson, after: Lesson, isPlayed: boolean): void {
  const find = (id: string) => readPlayed(db, after.id, id)[0]
  for (const one of notePlayed(before, after, isPlayed, find)) {
    db.run('INSERT OR REPLACE INTO lesson_played VALUES (?, ?, ?)', after.id, one.id, JSON.stringify(one))
  }
}

export function readPlayed(db: Store, lessonId: string, componentId?: string): PlayedComponent[] {
  const sql = 'SELECT content FROM lesson_played WHERE lesson_id = ? AND component_id = ifnull(?, component_id)'
  return db.all<{ content: string }>(sql, lessonId, componentId ?? null).map(({ content }) => JSON.parse(content))
}
