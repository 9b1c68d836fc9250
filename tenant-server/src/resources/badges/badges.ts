/*
 * Declares the routes for making badges and for giving and taking back awards. The answers pass
 * the work on to saveBadge, records and awards, where the finer rights are checked; access only
 * decides which kind of user gets that far. A single badge leaves as a drive entry through
 * describeEntry, awards leave as trackers.
 */
import { z } from 'zod'
import { LONGEST_REASON } from '../../../contract/badges.ts'
import { id } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { requireTaught } from '../classes/rights.ts'
import { describeEntry } from '../drive/core/toWire.ts'
import { awardBadges, removeAward, toTracker } from './awards.ts'
import { listBadges, requireBadge } from './records.ts'
import { BADGE_FIELDS, saveBadge } from './saveBadge.ts'

/** Pages send whole records, of which only the ids count. */
const named = z.array(z.object({ id }))

/** Making badges, and giving them to students. */
export const badges = resource({
  'GET /badge/:id': {
    access: 'staff',
    answer: (call) => describeEntry(call, requireBadge(call, call.params.id, 'read')),
  },
  'POST /badge/save': {
    access: 'BADGE_ACCESS',
    body: BADGE_FIELDS,
    answer: (call) => describeEntry(call, saveBadge(call, call.files, call.body)),
  },
  'GET /badge/section/:classId/user': {
    access: 'staff',
    answer: (call) => {
      // Only a gate: the class doesn't narrow the list, which depends on the user alone.
      requireTaught(call, call.params.classId)
      return listBadges(call.db, call.user.id)
    },
  },
  'POST /badge/tracker/create': {
    access: 'BADGE_ACCESS',
    body: {
      section: id,
      badges: named.min(1).max(20),
      persons: named.max(1000).default([]),
      personGroups: named.max(1000).default([]),
      notes: z.string().trim().max(LONGEST_REASON).default(''),
    },
    answer: (call) => awardBadges(call, call.body).map(toTracker),
  },
  'DELETE /badge/tracker/:id': {
    access: 'staff',
    // Staff of other classes get this far too; removeAward itself refuses those who don't teach
    // the award's class.
    answer: (call) => removeAward(call, call.params.id),
  },
})
