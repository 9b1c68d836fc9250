/*
 * Turns a member record into the id, the kind in the user's language and the name that a row
 * shows.
 */
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { FeedMember } from './feedRecords.ts'

/** What a row shows of a person, a class or a group. */
export function formatData(member: Partial<FeedMember>) {
  const { section, groups, student, family, staff, user } = lang.feedSchema.activityFeedSchema.collaborationTypes
  const kinds: Record<string, string> = {
    SECTION: section,
    GROUP: groups,
    STUDENT: student,
    PARENT: family,
    STAFF: staff,
  }
  // A missing or unlisted type counts as a user, and an empty `displayName` gives way to the full
  // name.
  return {
    id: member.id ?? '',
    displayType: kinds[member.type ?? ''] ?? user,
    displayName: member.displayName || formatUserFullname(member),
  }
}
