import type { CommentPage, FeedPost } from './feedRecords.ts'

/** Comments that are shown of a post at first. */
const FEWEST = 3

/** What the school has answered, and for which of the shown posts it speaks: those that it leaves out are gone. */
export interface NewsRead {
  posts: readonly FeedPost[]
  speaksFor: (shown: FeedPost) => boolean
  /** Older posts than those that are shown follow with the next page. */
  hasMore: boolean
}

/** The shown posts with what is new among them, the newest first. The older comments that were fetched stay. */
export function joinPosts(shown: readonly FeedPost[], { posts, speaksFor, hasMore }: NewsRead): FeedPost[] {
  const known = new Map(shown.map((post) => [post.id, post]))
  const end = hasMore ? (shown.at(-1)?.createdOn ?? Number.POSITIVE_INFINITY) : 0
  const fresh = posts
    .filter(({ id, createdOn }) => known.has(id) || createdOn >= end)
    .map((post) => ({ ...post, comments: joinComments(known.get(post.id)?.comments, post) }))
  const kept = shown.filter((post) => !speaksFor(post) && !fresh.some(({ id }) => id === post.id))
  return [...fresh, ...kept].sort((a, b) => b.createdOn - a.createdOn)
}

/** The newest comments join on to the older ones, unless there is a gap between them, or one of those is gone. */
function joinComments(shown: CommentPage | undefined, { comments, commentCount }: FeedPost): CommentPage {
  if (!shown) return comments
  const start = comments.comments.findIndex(({ id }) => id === shown.comments[0]?.id)
  // With fewer, the first may be the user's own, and others have written before it.
  if (start >= 0 && start <= comments.comments.length - FEWEST)
    return { comments: comments.comments.slice(start), cursor: shown.cursor }
  const [first] = comments.comments
  const place = shown.comments.findIndex(({ id }) => id === first?.id)
  if (place < 0 || place + comments.comments.length > commentCount) return comments
  return { comments: [...shown.comments.slice(0, place), ...comments.comments], cursor: shown.cursor }
}
