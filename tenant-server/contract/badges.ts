import type { StudentRecord } from './classes.ts'

/** In either direction. */
export const MOST_POINTS = 5
export const LARGEST_PICTURE = 200 * 1024
export const LONGEST_BADGE_TEXT = 40
export const LONGEST_REASON = 10_000

/** A badge as lists show it. */
export interface ListedBadge {
  id: string
  name: string
  points: number
  /** The address of its picture. */
  badgeImageData: string
}

/** One badge given to one student, as the badge was then. */
export interface BadgeTracker {
  id: string
  badgeName: string
  points: number
  badgeImageData: string
  awardTime: number
  notes: string
}

export interface StudentBadgeSummary {
  personDTO: StudentRecord
  totalBadges: number
  totalPoints: number
}

/** A badge as it was awarded last, with the sums of all its awards. */
export interface BadgeSummary extends ListedBadge {
  timesAwarded: number
  totalPoints: number
}

export interface BadgeRecipient {
  studentDTO: StudentRecord
  lastAwarded: number
  totalBadges: number
}

/** A student with her awards, or a badge with its students or with one student's awards of it. */
export interface BadgeDetails {
  personDTO?: StudentRecord
  badgeTrackerDTOs?: BadgeTracker[]
  badge?: ListedBadge
  badgeSectionPersonCountList?: BadgeRecipient[]
  badgeTrackerList?: BadgeTracker[]
}
