/*
 * Asks the badge server for the rows of a leaderboard and for the details behind one row. Callers
 * use getBadgeListData and getBadgeListDetails, which pick the request by the reader and the view;
 * the other reading methods each stand for one path. They all go through read, which sends the
 * class and the period along with what the path needs besides.
 */
import type { BadgeDetails, BadgeSummary, StudentBadgeSummary } from '#tenant-server/contract/badges.ts'
import { askBadges, deleteBadgeTracker } from './badgeClient.ts'
import type { Period } from './periods.ts'

export const VIEWS = { STUDENT_VIEW: 'Student View', BADGE_VIEW: 'Badge View', PERSON_VIEW: 'Person View' } as const
export type View = (typeof VIEWS)[keyof typeof VIEWS]

export type LeaderboardRow = StudentBadgeSummary | BadgeSummary

interface Request extends Period {
  sectionId: string
  isStudent?: boolean
  /** The signed-in user. */
  personId?: string
}

export interface ListRequest extends Request {
  view: View
  field: string
  direction: string
}

export interface DetailsRequest extends Request {
  viewFilter: View
  studentId?: string
  badgeId?: string
}

/**
 * Takes only the class and the dates from the request, so view, isStudent and personId aren't sent
 * unless a method puts them into "more" under the server's names.
 */
async function read<Data>(path: string, { sectionId, startDate, endDate }: Request, more: object): Promise<Data> {
  return (await askBadges<Data>('POST', `tracker/${path}`, { sectionId, startDate, endDate, ...more })).data as Data
}

const orderOf = ({ field, direction }: ListRequest) => ({ sortField: field, sortDirection: direction })

/** Who has earned which badges in a class. */
export const BadgeTrackerService = {
  getBadgesBySection: (asked: ListRequest) =>
    read<BadgeSummary[]>('student/getBadgesBySection', asked, { ...orderOf(asked), studentId: asked.personId }),
  findAllStudentsBySection: (asked: ListRequest) =>
    read<StudentBadgeSummary[]>('leaderboard/getStudentsForLeaderboard', asked, orderOf(asked)),
  findAllBadgesBySection: (asked: ListRequest) =>
    read<BadgeSummary[]>('leaderboard/getBadgesUsedInSection', asked, orderOf(asked)),
  getListOfBadgesPerStudent: (asked: DetailsRequest) =>
    read<BadgeDetails>('getStudentBadgesBySection', asked, { studentId: asked.studentId }),
  getListOfStudentsPerBadge: (asked: DetailsRequest) =>
    read<BadgeDetails>('getStudentsByBadgeAndSection', asked, { badgeId: asked.badgeId }),
  // Without a badgeId there is nothing to ask for, and the result is undefined instead of a
  // promise.
  getBadgeDetailsByIndividual: ({ badgeId, ...asked }: DetailsRequest) =>
    badgeId ? read<BadgeDetails>('student/getBadgeDetails', asked, { studentId: asked.personId, badgeId }) : undefined,
  deleteBadgeTracker,

  async getBadgeListData(asked: ListRequest): Promise<LeaderboardRow[]> {
    // Being a student outranks the view: her board stands in BADGE_VIEW, yet she gets her own
    // badges and not those of the class. For a teacher, a view that is neither students nor badges
    // gives an empty list without a request.
    if (asked.isStudent) return BadgeTrackerService.getBadgesBySection(asked)
    if (asked.view === VIEWS.STUDENT_VIEW) return BadgeTrackerService.findAllStudentsBySection(asked)
    return asked.view === VIEWS.BADGE_VIEW ? BadgeTrackerService.findAllBadgesBySection(asked) : []
  },

  getBadgeListDetails(asked: DetailsRequest): Promise<BadgeDetails> | undefined {
    // A student is always led to getBadgeDetailsByIndividual, whatever viewFilter says, with her
    // own personId.
    const view = asked.isStudent ? VIEWS.PERSON_VIEW : asked.viewFilter
    if (view === VIEWS.STUDENT_VIEW) return BadgeTrackerService.getListOfBadgesPerStudent(asked)
    if (view === VIEWS.BADGE_VIEW) return BadgeTrackerService.getListOfStudentsPerBadge(asked)
    return BadgeTrackerService.getBadgeDetailsByIndividual(asked)
  },
}
