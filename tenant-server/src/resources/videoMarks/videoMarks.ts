import { z } from 'zod'
import { answer } from '../../http/envelope.ts'
import { line } from '../../http/fields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'

const LONGEST_TEXT = 100

/** Which introduction videos a user has seen. */
export const videoMarks = resource({
  'GET /videoMark/:name': {
    access: 'signed-in',
    answer: ({ db, user, params }) => markAnswer(params.name, findStatus(db, user.id, params.name)),
  },
  'POST /videoMark/:name': {
    access: 'signed-in',
    body: { status: z.string().max(LONGEST_TEXT) },
    answer: ({ db, user, params: { name }, body: { status } }) => {
      if (!name || name.length > LONGEST_TEXT) throw refusal(400, 'error.invalid.request')
      db.run('INSERT OR REPLACE INTO video_mark (account_id, name, status) VALUES (?, ?, ?)', user.id, name, status)
      return markAnswer(name, status)
    },
  },
  'POST /videoMark/clear': {
    access: 'signed-in',
    answer: ({ db, user }) => {
      db.run('DELETE FROM video_mark WHERE account_id = ?', user.id)
    },
  },
  /** A video is offered until its mark is set; clients ask with a slash before the query. */
  'GET /onboarding/video/show/': {
    access: 'signed-in',
    query: { videoMarkName: line },
    answer: ({ db, user, query }) => findStatus(db, user.id, query.videoMarkName) === null,
  },
})

/** Clients read the whole envelope, so the mark stands beside `data` too. */
function markAnswer(name: string, status: string | null) {
  return answer(status, { status, infoMsgKeys: [name] })
}

function findStatus(db: Store, userId: string, name: string): string | null {
  return db.value<string>('SELECT status FROM video_mark WHERE account_id = ? AND name = ?', userId, name) ?? null
}
