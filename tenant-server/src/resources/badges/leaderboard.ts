/*
 * Answers who earned which badges in a class, for the class as a whole or for one student. Each
 * route reads through readClass, or through readStudent on top of it, and leaves sums and sorting
 * to the summaries. Rights rest on two layers: access keeps students from the class-wide routes,
 * and readStudent narrows the rest to one student.
 */
import { z } from 'zod'
import type { BadgeDetails } from '../../../contract/badges.ts'
import { id, line } from '../../http/fields.ts'
import { resource } from '../../http/resource.ts'
import { findStudents } from '../classes/records.ts'
import { type Asking, denied, requireOwn } from '../classes/rights.ts'
import { listAwards, type Period, toTracker } from './awards.ts'
import { sumByBadge, sumByStudent } from './summaries.ts'

const PERIOD = { sectionId: id, startDate: z.number().optional(), endDate: z.number().optional() }
const LIST = { ...PERIOD, sortField: line.optional(), sortDirection: line.optional() }
const STUDENT = { studentId: id.optional() }

type Asked = Period & { sectionId: string; studentId?: string }

/** Who has earned what in a class. Teachers read all of it; a student only what is her own. */
export const leaderboard = resource({
  'GET /badge/tracker/section/:sectionId/students': {
    access: 'staff',
    answer: (call) => {
      const { students, awards } = readClass(call, call.params)
      return sumByStudent(students, awards)
    },
  },
  'POST /badge/tracker/leaderboard/getStudentsForLeaderboard': {
    access: 'staff',
    body: LIST,
    answer: (call) => {
      const { students, awards } = readClass(call, call.body)
      return sumByStudent(students, awards, call.body)
    },
  },
  'POST /badge/tracker/leaderboard/getBadgesUsedInSection': {
    access: 'staff',
    body: LIST,
    answer: (call) => sumByBadge(readClass(call, call.body).awards, call.body),
  },
  'POST /badge/tracker/getStudentsByBadgeAndSection': {
    access: 'staff',
    body: { ...PERIOD, badgeId: id },
    answer: (call): BadgeDetails => {
      const { students, awards } = readClass(call, call.body)
      const given = awards.filter(({ badgeId }) => badgeId === call.body.badgeId)
      // Goes by students, so the order of the class is kept, and those without this badge drop out
      // through the empty array. Awards come newest first, which makes own[0] the latest.
      const badgeSectionPersonCountList = students.flatMap((studentDTO) => {
        const own = given.filter(({ studentId }) => studentId === studentDTO.id)
        return own[0] ? { studentDTO, lastAwarded: own[0].awardedAt, totalBadges: own.length } : []
      })
      // With no award in the period, badge is undefined and the list is empty.
      return { badge: sumByBadge(given)[0], badgeSectionPersonCountList }
    },
  },
  'POST /badge/tracker/student/getBadgesBySection': {
    access: 'signed-in',
    body: { ...LIST, ...STUDENT },
    // Sorting by points goes by the total here: two Stars of 2 points (4) outrank one Seal of 3.
    answer: (call) => sumByBadge(readStudent(call, call.body).awards, call.body, 'totalPoints'),
  },
  'POST /badge/tracker/getStudentBadgesBySection': {
    access: 'signed-in',
    body: { ...PERIOD, ...STUDENT },
    answer: (call): BadgeDetails => {
      const { student, awards } = readStudent(call, call.body)
      return { personDTO: student, badgeTrackerDTOs: awards.map(toTracker) }
    },
  },
  'POST /badge/tracker/student/getBadgeDetails': {
    access: 'signed-in',
    body: { ...PERIOD, ...STUDENT, badgeId: id },
    answer: (call): BadgeDetails => {
      const given = readStudent(call, call.body).awards.filter(({ badgeId }) => badgeId === call.body.badgeId)
      return { badge: sumByBadge(given)[0], badgeTrackerList: given.map(toTracker) }
    },
  },
})

function readClass(asking: Asking, asked: Asked) {
  // Comes before anything is read. It lets students of the class through as well, which
  // readStudent needs, so an answer with everyone's awards depends on the 'staff' access of its
  // route.
  const { id } = requireOwn(asking, asked.sectionId)
  return { students: findStudents(asking.db, id, { withPictures: true }), awards: listAwards(asking.db, id, asked) }
}

/** A student gets herself, whoever she asks for. */
function readStudent(asking: Asking, asked: Asked) {
  const { user } = asking
  const { students, awards } = readClass(asking, asked)
  // A teacher who names no student, or one outside the class, finds nobody and is denied.
  const student = students.find(({ id }) => id === (user.type === 'STUDENT' ? user.id : asked.studentId))
  if (!student) throw denied()
  // Filters by the student found and not by the id asked for, which may be someone else's when a
  // student asks.
  return { student, awards: awards.filter(({ studentId }) => studentId === student.id) }
}
