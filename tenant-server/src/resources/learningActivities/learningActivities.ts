/*
 * Declares the routes that create, change, read, export and import learning activities. The
 * handlers only pick the path: rights, storing and archives are left to the imported functions,
 * and activityToWire shapes the activities sent back.
 */
import { LARGEST_ARCHIVE } from '../../../contract/paths.ts'
import { answer } from '../../http/envelope.ts'
import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { toRow } from '../drive/listEntries.ts'
import { exportActivity } from './exportActivity.ts'
import { readActivityArchive } from './importActivity.ts'
import { findActivityEntry, requireActivity } from './rights.ts'
import { createActivity, saveActivity } from './saveActivity.ts'
import { ACTIVITY_FIELDS } from './shapes.ts'
import { activityToWire } from './toWire.ts'

export const learningActivities = resource({
  'POST /learningActivity': {
    access: 'signed-in',
    body: { ...ACTIVITY_FIELDS, id: id.nullish(), parentCategoryObjectId: id.nullish() },
    answer(call) {
      // An id means a change to that activity; without one, or with null, a new one is created.
      // The folder counts only for a new activity, so sending it with a change does not move
      // anything.
      const { id, parentCategoryObjectId: folderId, ...sent } = call.body
      return activityToWire(call.db, id ? saveActivity(call, id, sent) : createActivity(call, sent, { folderId }))
    },
  },
  'GET /learningActivity/export': {
    access: 'signed-in',
    query: { learningActivityId: id },
    answer: (call) => exportActivity(call, call.query.learningActivityId),
  },
  /** Guests of a class session read what they are shown. */
  'GET /learningActivity/:id': {
    access: 'public',
    mayNeedSignIn: true,
    answer(call) {
      const { db, params } = call
      // Looked up before requireActivity, so a deleted activity gets a short notice instead of a
      // refusal.
      const isDeleted = findActivityEntry(db, params.id, { evenDeleted: true })?.deleted
      return isDeleted ? { id: params.id, deleted: true } : activityToWire(db, requireActivity(call, params.id, 'read'))
    },
  },
  'POST /import/learningActivity': {
    access: 'signed-in',
    upload: { limit: LARGEST_ARCHIVE },
    body: { categoryObjectId: id.optional() },
    // The archive reader calls back with store, and the folder is chosen only then.
    answer: (call) =>
      readActivityArchive(call, call.file.path, (store) => {
        const entry = store({ folderId: call.body.categoryObjectId })
        return answer({ objectId: entry.objectId, categoryObjectId: entry.id }, { item: toRow(call, entry) })
      }),
  },
})
