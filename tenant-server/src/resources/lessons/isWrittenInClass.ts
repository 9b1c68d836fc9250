import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { CLASS_BOARD } from '../../../contract/lessons.ts'
import type { Editor } from './changeLesson.ts'
import { findRoom } from './presence.ts'

/**
 * Whether a colleague who presents the lesson now has drawn or put something on the card, or on its student card, that
 * only the board of their class holds. Nobody else sees it there.
 */
export function isWrittenInClass({ db, bus, user }: Editor, lesson: Lesson, card: Card): boolean {
  const present = [...(findRoom(bus, lesson.id)?.connections.keys() ?? [])].flatMap((one) => one.user?.id ?? [])
  const colleagues = present.filter((id) => id !== user.id)
  if (colleagues.length === 0) return false
  const cards = [card, ...(card.tracks ?? [])].map(({ id }) => id)
  const sql = `SELECT 1 FROM lesson_board JOIN lesson_board_change ON board_id = id
    WHERE lesson_id = ? AND name = ? AND account_id IN (SELECT value FROM json_each(?))
      AND content ->> '$.cardId' IN (SELECT value FROM json_each(?))
      AND content ->> '$.was' IS NULL AND content ->> '$.became' IS NOT NULL`
  return Boolean(db.one(sql, lesson.id, CLASS_BOARD, JSON.stringify(colleagues), JSON.stringify(cards)))
}
