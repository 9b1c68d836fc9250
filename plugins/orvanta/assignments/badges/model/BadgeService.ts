/*
 * Turns what the pages want of badges into requests, and the answers into records. Lists and
 * trackers are handed on as they arrive, while single badges pass through `BadgeSchema`. The look
 * travels as JSON text: saving writes it so, and the schema reads it back.
 */
import { askBadges, deleteBadgeTracker } from '#classes/leaderboard/badgeClient.ts'
import type { BadgeTracker, ListedBadge, StudentBadgeSummary } from '#tenant-server/contract/badges.ts'
import { type Badge, BadgeSchema } from './badgeRecords.ts'

type Named = readonly { id?: string }[]

/** Records may hold whole pictures, and the school reads nothing but their ids. */
const idsOf = (records: Named) => records.map(({ id }) => ({ id }))

/** A teacher's badges, and their awarding. */
export const BadgeService = {
  fetchAllBadges: (classId: string) => askBadges<ListedBadge[]>('GET', `section/${classId}/user`),
  // Badges, persons and groups are all cut down to their ids before they are sent.
  createBadgeTracker: (badges: Named, persons: Named, section: string, notes = '', personGroups: Named = []) =>
    askBadges<BadgeTracker[]>('POST', 'tracker/create', {
      badges: idsOf(badges),
      persons: idsOf(persons),
      section,
      notes,
      personGroups: idsOf(personGroups),
    }),
  deleteBadgeTracker,
  getStudentBadgeList: (classId: string) =>
    askBadges<StudentBadgeSummary[]>('GET', `tracker/section/${classId}/students`),

  /** A new badge always begins without a name. */
  createNewBadgeObject: async (_name: string, folderId?: string): Promise<Badge> =>
    BadgeSchema({ parentCategoryObjectId: folderId, name: '' }),

  async fetchBadge(id: string): Promise<Badge> {
    // The id becomes one part of the path, hence the encoding. An answer without data still gives
    // a badge, made of defaults.
    const { data = {} } = await askBadges('GET', encodeURIComponent(id))
    // The id that was asked for overrides whatever the answer holds.
    return { ...BadgeSchema(data), id }
  },

  // A language or subject without an id counts as not chosen and goes out as null.
  async saveBadge({ language, subject, badgeMetadata, ...badge }: Badge): Promise<Badge> {
    const { data } = await askBadges('POST', 'save', {
      ...badge,
      language: language?.id ? language : null,
      subject: subject?.id ? subject : null,
      badgeMetadata: JSON.stringify(badgeMetadata),
    })
    // The result is built from the answer, so callers should go on with it rather than with the
    // badge they passed.
    return BadgeSchema(data)
  },
}
