/*
 * Answers the requests to read, save, copy and delete the groupings of a class. Each handler
 * checks the right first, through requireTaught when a class is named and through requireGrouping
 * when a grouping is. The changes are written before tellGroups is called for the class. Three
 * save paths share one handler, which both creates and updates.
 */
import { z } from 'zod'
import { id, line, loadedOn, name } from '../../http/fields.ts'
import { pageQuery, slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { recordIdFor } from '../../http/recordIdFor.ts'
import { type Call, resource } from '../../http/resource.ts'
import { isGone } from '../../store/isGone.ts'
import { noteSave, withDate } from '../saves/lastSaves.ts'
import { tellGroups } from '../sessions/tellGroups.ts'
import { copyGrouping, findGroupings, requireGrouping, storeGrouping } from './groupingRecords.ts'
import { findStudents } from './records.ts'
import { type Asking, requireTaught } from './rights.ts'

/**
 * The page size when none is asked for, meant to hold a class's whole list.
 */
const ALL = 10_000
const groupName = name(255)

/**
 * Whether studentGroups is sent at all matters: left out, the stored groups stay. A group sent
 * without students, in contrast, is emptied, since its list defaults to [].
 */
const GROUPING = {
  id: line.optional(),
  lastUpdatedOn: loadedOn,
  sectionId: line.optional(),
  name: groupName,
  description: line.optional(),
  studentGroups: z
    .array(
      z.object({
        id: line.optional(),
        name: groupName,
        description: line.optional(),
        students: z.array(z.object({ id })).max(1000).default([]),
      }),
    )
    .max(1000)
    .optional(),
}

const saving = {
  access: 'CLASS_MANAGE',
  body: GROUPING,
  answer: (call: Call & Asking & { body: Read<typeof GROUPING> }) => {
    const { studentGroups, ...sent } = call.body
    const isThere = (groupingId: string) => !isGone(call.db, 'grouping', groupingId)
    // What a colleague has deleted while it was being changed is made anew, once for all saves of that page.
    const groupingId = sent.id && isThere(sent.id) ? sent.id : recordIdFor(call, sent.id, 'grouping')
    // An existing grouping is checked by its own class and a new one by the class that was sent.
    // The known section wins below, so a save cannot move a grouping to another class.
    const known = isThere(groupingId) ? requireGrouping(call, groupingId) : undefined
    const row = {
      id: groupingId,
      sectionId: known?.sectionId ?? requireTaught(call, sent.sectionId).id,
      name: sent.name,
      description: sent.description ?? known?.description ?? '',
    }
    call.db.together(() => {
      noteSave(call, row.id, sent.lastUpdatedOn)
      storeGrouping(call, row, studentGroups)
    })
    tellGroups(call, row.sectionId)
    // Read anew, because storing may have given groups new ids and dropped students who left the
    // class.
    return withDate(call.db, requireGrouping(call, row.id))
  },
} as const

/** The ways in which a class is divided into groups. */
export const groupings = resource({
  'POST /studentGrouping/get': {
    access: 'staff',
    body: { sectionId: id, pageNumber: pageQuery.pageNumber, pageSize: z.number().int().min(1).default(ALL) },
    answer: (call) => slicePage(findGroupings(call.db, requireTaught(call, call.body.sectionId).id), call.body),
  },
  'POST /studentGrouping/findGroupingCount': {
    access: 'staff',
    body: { sectionId: id },
    answer: (call) => findGroupings(call.db, requireTaught(call, call.body.sectionId).id).length,
  },
  'POST /studentGrouping/getStudentAndGrouping': {
    access: 'staff',
    body: { sectionId: id },
    answer: (call) => {
      const section = requireTaught(call, call.body.sectionId)
      return { students: findStudents(call.db, section.id), groupings: findGroupings(call.db, section.id) }
    },
  },
  'POST /studentGrouping/getGroupingById': {
    access: 'staff',
    body: { studentGroupingId: id },
    answer: (call) => withDate(call.db, requireGrouping(call, call.body.studentGroupingId)),
  },
  'POST /studentGrouping/saveOrUpdate': saving,
  'POST /studentGrouping/save': saving,
  'POST /studentGroup/saveOrUpdate': saving,
  'POST /studentGrouping/duplicate': {
    access: 'CLASS_MANAGE',
    body: { id, name: groupName },
    answer: (call) => {
      const original = requireGrouping(call, call.body.id)
      // The copy takes over the class, description and groups; only the name comes from the
      // request.
      const copyId = copyGrouping(call, { ...original, name: call.body.name })
      tellGroups(call, original.sectionId)
      return requireGrouping(call, copyId)
    },
  },
  'POST /studentGrouping/delete': {
    access: 'CLASS_MANAGE',
    body: { studentGroupingId: id },
    answer: (call) => {
      // Deleting twice is no error. This has to come before requireGrouping, which refuses an id
      // that it cannot find.
      if (isGone(call.db, 'grouping', call.body.studentGroupingId)) return
      // The section is taken from the grouping before its row goes, since tellGroups needs it
      // afterwards.
      const { id: groupingId, sectionId } = requireGrouping(call, call.body.studentGroupingId)
      call.db.run('DELETE FROM grouping WHERE id = ?', groupingId)
      tellGroups(call, sectionId)
    },
  },
})
