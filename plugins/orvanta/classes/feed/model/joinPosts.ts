import type { FeedPost } from './feedRecords.ts'

/** What the school has answered, and for which of the shown posts it speaks: those that it leaves out are gone. */
export interface NewsRead {
  posts: readonly FeedPost[]
  speaksFor: (shown: FeedPost) => boolean
  /** Older posts than those that are shown follow with the next page. */
  hasMore: boolean
}

/** The shown posts with what is new among them, the newest first. */
export function joinPosts(shown: readonly FeedPost[], { posts, speaksFor, hasMore }: NewsRead): FeedPost[] {
  const known = new Set(shown.map(({ id }) => id))
  const end = hasMore ? (shown.at(-1)?.createdOn ?? Number.POSITIVE_INFINITY) : 0
  const fresh = posts.filter(({ id, createdOn }) => known.has(id) || createdOn >= end)
  const kept = shown.filter((post) => !speaksFor(post) && !fresh.some(({ id }) => id === post.id))
  return [...fresh, ...kept].sort((a, b) => b.createdOn - a.createdOn)
}
