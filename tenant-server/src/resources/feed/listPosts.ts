import { findPeople } from './members.ts'
import { type Post, selectPosts } from './records.ts'
import { admits, mayRead, recipientsFor, type Viewer } from './rights.ts'

/** Where a post stands in every feed. */
export type Place = Pick<Post, 'postedAt' | 'seq'>

export interface FeedWish {
  /** None for all of the user's classes. */
  classId?: string
  /** Only the posts from or to this member. */
  memberId?: string
  /** The last post of the page before. */
  after?: Place
  pageSize: number
}

/** Posts. Each may have long comments and ten links with their descriptions. */
export const LONGEST_PAGE = 50

type Members = Pick<FeedWish, 'classId' | 'memberId'>

const TOP: Place = { postedAt: Number.MAX_SAFE_INTEGER, seq: 0 }

const recipientsBy = (column: string) => `
  SELECT DISTINCT posted_at AS postedAt, post_seq AS seq FROM post_recipient
  WHERE ${column} = ? AND (posted_at, post_seq) < (?, ?) ORDER BY posted_at DESC, post_seq DESC LIMIT ?`

const TO_MEMBER = recipientsBy('member_id')
const IN_CLASS = recipientsBy('class_id')
const BY_AUTHOR = `
  SELECT posted_at AS postedAt, seq FROM post
  WHERE author_id = ? AND (posted_at, seq) < (?, ?) ORDER BY posted_at DESC, seq DESC LIMIT ?`

/** Those of now, and those in which something was written to the reader. */
const GROUPS_EVER = `SELECT group_id FROM student_group_member WHERE account_id = ?
  UNION SELECT group_id FROM post_group_member WHERE account_id = ?`

/** One page of a feed, the newest first, and whether more follows. Its time doesn't grow with the school's posts. */
export function listPosts(viewer: Viewer, wish: FeedWish): { posts: Post[]; hasMore: boolean } {
  const { pageSize } = wish
  const posts: Post[] = []
  for (const post of readFeed(viewer, wish)) {
    if (posts.length === pageSize) return { posts, hasMore: true }
    posts.push(post)
  }
  return { posts, hasMore: false }
}

/** The posts of a feed, read as they are asked for. */
export function* readFeed(viewer: Viewer, { after = TOP, pageSize, ...wish }: FeedWish): Generator<Post> {
  const isInFeed = feedFilter(viewer, wish)
  for (let [last, count] = [after, pageSize + 1]; ; count *= 2) {
    const places = findCandidates(viewer, wish, last, count)
    for (const { seq } of places) {
      const [post] = selectPosts(viewer.db, 'seq = ?', seq)
      if (post && isInFeed(post)) yield post
    }
    if (places.length < count) return
    last = places.at(-1)!
  }
}

/**
 * Tells the posts that the viewer reads in the feed of one class, or of all, or finds there by a member. A teacher's
 * class page stands on the board, so that it shows only what went to the class; a student's own has the letters too.
 */
export function feedFilter(viewer: Viewer, { classId, memberId }: Members): (post: Post) => boolean {
  if (memberId) {
    const isInFeed = feedFilter(viewer, { classId })
    const concerns = (post: Post) =>
      post.authorId === memberId || recipientsFor(viewer, post).some(({ id }) => id === memberId)
    return (post) => isInFeed(post) && concerns(post)
  }
  if (!classId) return (post) => mayRead(viewer, post)
  if (viewer.isTeacher) return (post) => mayRead(viewer, post) && post.recipients.some((to) => to.classId === classId)
  const people = findPeople(viewer.db, classId)
  const wasMember = (id: string, { postedAt }: Post) => (people.get(id) ?? Number.POSITIVE_INFINITY) <= postedAt
  return (post) =>
    mayRead(viewer, post) &&
    post.recipients.some(
      (to) =>
        admits(viewer, post, to) &&
        (to.classId ? to.classId === classId : wasMember(to.id, post) && wasMember(post.authorId, post)),
    )
}

/** The next posts to and from a member, or else to anything that the viewer is part of, and from them. */
function findCandidates(viewer: Viewer, { classId, memberId }: Members, after: Place, count: number): Place[] {
  const { db, user, isTeacher, classIds } = viewer
  const next = (sql: string) => (id: string) => db.all<Place>(sql, id, after.postedAt, after.seq, count)
  const places = memberId
    ? [TO_MEMBER, BY_AUTHOR].flatMap((sql) => next(sql)(memberId))
    : [
        ...(classId ? [classId] : [...classIds]).flatMap(next(isTeacher ? IN_CLASS : TO_MEMBER)),
        ...[user.id, ...db.values<string>(GROUPS_EVER, user.id, user.id)].flatMap(next(TO_MEMBER)),
        ...next(BY_AUTHOR)(user.id),
      ]
  return [...new Map(places.map((place) => [place.seq, place])).values()]
    .sort((a, b) => b.postedAt - a.postedAt || b.seq - a.seq)
    .slice(0, count)
}
