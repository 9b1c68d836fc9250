/*
 * Lists, reads, saves and deletes lesson themes for signed-in users. Content sent by a client goes
 * through readThemeContent and is stored as JSON text made from the checked result, not as it
 * came. Rows leave through toWire, which drops type, owner and deletion mark. Deleting sets a
 * mark, so a theme disappears from lists but can still be found by id.
 */
import { z } from 'zod'
import { THEME_TYPES } from '#lesson/themes/theme.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { id, line } from '../../http/fields.ts'
import { pageQuery, selectPage } from '../../http/paging.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import { mayUseFile } from '../drive/core/files.ts'
import { withLearnersPictures } from '../lessons/learnersPictures.ts'
import { readLesson } from '../lessons/records.ts'
import { requireLesson } from '../lessons/rights.ts'
import { findThemeRow, type ThemeRow, toWire } from './readTheme.ts'
import { mayReadTheme, ownsTheme } from './rights.ts'
import { LONGEST_THEME, readThemeContent } from './themeContent.ts'

/** A theme may be long, and thousands of them would fill the memory. */
const pageSize = pageQuery.pageSize.transform((size) => Math.min(size, 100))

/** The school's themes for lessons, and those that teachers made of their own backgrounds. */
export const themes = resource({
  'GET /theme': {
    access: 'signed-in',
    query: { ...pageQuery, pageSize, type: z.enum(THEME_TYPES).default(THEME_TYPES.SYSTEM) },
    // System themes are listed for whoever asks, custom ones just for their owner, whatever other
    // user the request may name.
    answer: ({ db, user, query }) =>
      selectPage<ThemeRow>(db, query, {
        sql: "SELECT * FROM theme WHERE type = ? AND NOT deleted AND (type = 'SYSTEM' OR owner_id = ?)",
        values: [query.type, user.id],
        sorts: { createdOn: 'created_at' },
        direction: 'DESC',
        toWire,
      }),
  },
  'POST /theme/findOne': {
    access: 'signed-in',
    body: { id },
    // A theme that doesn't exist gets the same 403 as one that may not be read, so the answer
    // doesn't tell which ids exist.
    answer: (call) => {
      const theme = findThemeRow(call.db, call.body.id)
      if (!theme || !mayReadTheme(call, theme)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return toWire(theme)
    },
  },
  'POST /lesson/findTheme': {
    access: 'signed-in',
    body: { lessonId: id },
    answer: (call) => {
      // Takes the theme from the lesson's own record, so the right to read the lesson is enough. A
      // lesson without a theme gives null.
      const theme = readLesson(call.db, requireLesson(call, call.body.lessonId, 'read').objectId)?.theme
      return theme ? { ...theme, content: JSON.stringify(theme.content) } : null
    },
  },
  'PUT /theme': {
    access: 'signed-in',
    body: { name: line.trim().min(1), content: z.string().max(LONGEST_THEME) },
    answer: (call) => {
      const { db, now, user, body } = call
      const templates = readThemeContent(body.content)
      // A lesson brings it to all who open it.
      const content = JSON.stringify(user.type === 'STUDENT' ? withLearnersPictures(call, templates) : templates)
      // Finds the files by their addresses in the finished text: "resourceId=ab-1" gives ab-1. The
      // Set drops repeats, since several templates often share one picture and a file should be
      // linked once.
      const fileIds = new Set(Array.from(content.matchAll(/resourceId=([\w-]+)/g), ([, fileId]) => fileId!))
      const themeId = call.newId()
      db.together(() => {
        db.run(
          "INSERT INTO theme (id, name, type, owner_id, content, created_at) VALUES (?, ?, 'CUSTOM', ?, ?, ?)",
          ...[themeId, body.name, user.id, content, now],
        )
        for (const fileId of fileIds) {
          // A file that the maker may not use gets no link to the theme, but the theme is still
          // saved.
          if (mayUseFile(call, fileId)) db.run('INSERT INTO theme_file VALUES (?, ?)', themeId, fileId)
        }
      })
      return themeId
    },
  },
  'DELETE /theme/:id': {
    access: 'signed-in',
    // ownsTheme is false for system themes, so they can't be deleted here. The row is found even
    // when it is already marked, so deleting twice also answers true.
    answer: ({ db, user, params }) => {
      const theme = findThemeRow(db, params.id)
      if (!theme || !ownsTheme(user, theme)) throw refusal(403, MESSAGE_KEYS.accessDenied)
      db.run('UPDATE theme SET deleted = 1 WHERE id = ?', theme.id)
      return true
    },
  },
})
