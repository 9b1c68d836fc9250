/*
 * Adds awards up into rows, by student or by badge, and sorts them as asked. Both ways start from
 * rows in the order of names and hand them to arrange, with functions that tell it which figures
 * to compare. The arrays passed in stay as they are.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import type { BadgeSummary, StudentBadgeSummary } from '../../../contract/badges.ts'
import type { StudentRecord } from '../../../contract/classes.ts'
import { compareNames } from '../../http/compareNames.ts'
import type { Award } from './awards.ts'

export interface Order {
  sortField?: string
  sortDirection?: string
}

/** Every student, also one without an award. They come by name, which then decides ties. */
export function sumByStudent(students: StudentRecord[], awards: Award[], order: Order = {}): StudentBadgeSummary[] {
  const rows = students.map((personDTO) => {
    const own = awards.filter(({ studentId }) => studentId === personDTO.id)
    return { personDTO, totalBadges: own.length, totalPoints: sumOf(own) }
  })
  return arrange(rows, order, { totalBadges: (row) => row.totalBadges, totalPoints: (row) => row.totalPoints })
}

/** Each badge among the awards, which come newest first. `shownPoints` is the figure that its reader sees. */
export function sumByBadge(awards: Award[], order: Order = {}, shownPoints: 'points' | 'totalPoints' = 'points') {
  const rows = [...new Set(awards.map(({ badgeId }) => badgeId))]
    .map((id): BadgeSummary => {
      const own = awards.filter(({ badgeId }) => badgeId === id)
      // The newest award gives name, points and picture, while the total adds up what each was
      // worth when given: a Seal of 3, later renamed Gold with 5, reads as Gold, 5 points, total
      // 8.
      const { name, points, fileId } = own[0]!
      return {
        id,
        name,
        points,
        badgeImageData: downloadPath(fileId),
        timesAwarded: own.length,
        totalPoints: sumOf(own),
      }
    })
    .sort((one, other) => compareNames(one.name, other.name))
  return arrange(rows, order, { totalBadges: (row) => row.timesAwarded, totalPoints: (row) => row[shownPoints] })
}

const sumOf = (awards: Award[]) => awards.reduce((sum, { points }) => sum + points, 0)

function arrange<Row>(
  byName: Row[],
  order: Order,
  figures: Record<'totalBadges' | 'totalPoints', (row: Row) => number>,
) {
  const sign = order.sortDirection?.toUpperCase() === 'DESC' ? -1 : 1
  const { sortField } = order
  // Another field, or none, means by name, and DESC then turns the whole list round.
  if (sortField !== 'totalBadges' && sortField !== 'totalPoints') return sign < 0 ? byName.toReversed() : byName
  // The sign turns the comparison and not the list, and the sort is stable, so equal figures stay
  // in the order of names in both directions.
  return byName.toSorted((one, other) => sign * (figures[sortField](one) - figures[sortField](other)))
}
