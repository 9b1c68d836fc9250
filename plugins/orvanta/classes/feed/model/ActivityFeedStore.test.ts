// @vitest-environment happy-dom
import { autorun } from 'mobx'
import { afterEach, expect, test, vi } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ActivityFeedController } from './ActivityFeedController.ts'
import { FeedStore } from './ActivityFeedStore.ts'
import {
  ActivityFeedSchema,
  CommentSchema,
  FeedMemberSchema,
  type FeedPage,
  type FeedPost,
  FeedPostCommentSchema,
  FeedPostSchema,
} from './feedRecords.ts'

// The spies sit on the one `ActivityFeedController` that all tests share, so an answer left over
// from one test would reach the next.
afterEach(() => vi.restoreAllMocks())

const withIds = (ids: string) => [...ids].map((id) => ({ id }))
/**
 * Without a cursor the page is the last one, as `addPage` takes an empty cursor for the end of the
 * feed.
 */
const pageOf = (ids: string, cursor = '') => ActivityFeedSchema({ activities: withIds(ids), cursor })
const idsOf = (records: { id: string }[] = []) => records.map(({ id }) => id).join('')

test('a failed page is no empty feed, and is asked for again from the same place', async () => {
  const getFeed = vi.spyOn(ActivityFeedController, 'getFeed')
  // The third answer repeats b, as pages may overlap; `addPage` leaves out a post that is already
  // shown, so "ab" and "bc" make "abc".
  getFeed
    .mockResolvedValueOnce(pageOf('ab', 'after b'))
    .mockRejectedValueOnce('down')
    .mockResolvedValueOnce(pageOf('bc'))
  const store = new FeedStore()
  await store.getFeed()
  await store.getFeed()
  // `loading` must be false again after a failure, or `getFeed` would return at once and the page
  // could never be asked for again.
  expect(store).toMatchObject({ failure: 'down', hasMore: true, loading: false })
  await store.getFeed()
  // Only a page that has arrived moves the cursor on, so the third call asks from where the second
  // one did.
  expect(getFeed.mock.lastCall?.[0].cursor).toBe('after b')
  expect([idsOf(store.feedList), store.hasMore, store.failure]).toEqual(['abc', false, undefined])
})

test.each([
  ['another class', (store: FeedStore) => store.open('maya', 'science')],
  ['another user', (store: FeedStore) => store.open('ben', 'maths')],
  ['a search', (store: FeedStore) => store.searchPost([FeedMemberSchema({ id: 'ben' })])],
])('%s empties the store, and what was on its way is dropped', async (_, change) => {
  const late = withResolvers<FeedPage>()
  // The cursor "more" keeps `hasMore` true; with an empty one the second `getFeed` would return
  // without asking, and nothing would be on its way.
  vi.spyOn(ActivityFeedController, 'getClassFeed')
    .mockResolvedValueOnce(pageOf('a', 'more'))
    .mockReturnValueOnce(late.promise)
  // `searchPost` fetches by itself after emptying the store, while `open` leaves that to its
  // caller. The empty answer keeps the expected list the same for all three cases.
  vi.spyOn(ActivityFeedController, 'searchPosts').mockResolvedValue(pageOf(''))
  const store = new FeedStore()
  store.open('maya', 'maths')
  await store.getFeed()
  // Not awaited here, because the change has to come while this page is still under way. Its
  // answer b arrives only afterwards.
  const loading = store.getFeed()
  change(store)
  late.resolve(pageOf('b'))
  await loading
  expect(store.feedList).toEqual([])
})

// The second column is the next entry of the browser's history. It exists only when the user has
// gone back, and must have the route that `leave` noted; what follows the route, such as the
// folder, doesn't count.
test.each([
  ['back from a page where something was selected', 'drive/tree=folder', 'b'],
  ['back, but not from there', 'calendar', undefined],
  ['by a link', undefined, undefined],
])('who comes to a feed %s finds its place accordingly', async (_, next, place) => {
  vi.spyOn(ActivityFeedController, 'getFeed').mockResolvedValue(pageOf('ab'))
  vi.spyOn(AppRouter, 'route', 'get').mockReturnValue('drive')
  vi.spyOn(AppRouter, 'getHistoryEntry').mockReturnValue(next)
  const store = new FeedStore()
  // `resume` gives nothing for an empty feed, so a page has to be there first. The store was never
  // opened, which is why its user matches the `undefined` passed below.
  await store.getFeed()
  store.leave('b')
  expect(store.resume(undefined)?.postId).toBe(place)
})

test('older comments go ahead of those that are shown, reversed and each once', async () => {
  const post = { id: 'post', commentCount: 5, comments: { comments: withIds('DE') } }
  vi.spyOn(ActivityFeedController, 'getFeed').mockResolvedValue(ActivityFeedSchema({ activities: [post] }))
  // Newest first, and D is shown already. D is skipped, then A, B and C each go to the front: ADE,
  // BADE, CBADE.
  const older = FeedPostCommentSchema({ comments: withIds('DABC'), cursor: 'end' })
  vi.spyOn(ActivityFeedController, 'getPostComments').mockResolvedValue(older)
  const store = new FeedStore()
  await store.getFeed()
  await store.getPostComments('post')
  const merged = store.getPostFromFeed('post')
  expect([idsOf(merged?.comments.comments), merged?.comments.cursor, merged?.commentCount]).toEqual(['CBADE', 'end', 5])
  // For a post that isn't in the feed the caller still gets the page, and the list stays as it
  // was.
  expect(await store.getPostComments('gone')).toBe(older)
  expect(store.feedList).toEqual([merged])
})

test('after a break of the connection no comment folds away that was shown', async () => {
  const stateOf = (ids: string, cursor: string) =>
    FeedPostSchema({ id: 'post', comments: { comments: withIds(ids), cursor } })
  const page = (...state: Parameters<typeof stateOf>) => ActivityFeedSchema({ activities: [stateOf(...state)] })
  // The newest page starts at cursor 3 while the shown post reaches back to 0. As 0 < 3,
  // `readNewest` holds the shorter state CDE back and has the post read singly.
  vi.spyOn(ActivityFeedController, 'getFeed').mockResolvedValueOnce(page('AB', '0')).mockResolvedValue(page('CDE', '3'))
  const findPost = vi.spyOn(ActivityFeedController, 'findPost').mockResolvedValue(stateOf('ABCDE', '0'))
  const store = new FeedStore()
  await store.getFeed()
  const shown: string[] = []
  const stop = autorun(() => shown.push(idsOf(store.getPostFromFeed('post')?.comments.comments)))
  await store.refresh()
  // The single read is queued behind the refresh that asked for it, so it is still to come when
  // `refresh` resolves.
  await vi.waitFor(() => expect(shown.at(-1)).toBe('ABCDE'))
  stop()
  // A set, as only the states that were ever seen matter: CDE alone must not be among them.
  expect(new Set(shown)).toEqual(new Set(['AB', 'ABCDE']))
  expect(findPost.mock.lastCall?.[0].shown?.from).toBe('0')
})

test('a post that is gone at the school goes, unless its author is writing on it', async () => {
  vi.spyOn(ActivityFeedController, 'getFeed').mockResolvedValue(pageOf('ab'))
  vi.spyOn(ActivityFeedController, 'findPost').mockResolvedValue(undefined)
  const store = new FeedStore()
  await store.getFeed()
  // Its end is never called, so a counts as being written on until the test is over. The second
  // `keep` ends at once and must take away only its own entry, not this one.
  store.keep('a')
  // In another field, as the one beside an attachment.
  store.keep('a')()
  for (const id of 'ab') await store.refresh(id)
  expect(idsOf(store.feedList)).toBe('a')
})

test('what one has written oneself isn’t taken back by an answer that was on its way', async () => {
  const stateOf = (ids: string) => FeedPostSchema({ id: 'post', comments: { comments: withIds(ids) } })
  const late = withResolvers<FeedPost>()
  vi.spyOn(ActivityFeedController, 'getFeed').mockResolvedValue(ActivityFeedSchema({ activities: [stateOf('')] }))
  vi.spyOn(ActivityFeedController, 'addComment').mockResolvedValue(CommentSchema({ id: 'B' }))
  const findPost = vi.spyOn(ActivityFeedController, 'findPost')
  // The first answer was given before comment B was known and lacks it; the read that follows has
  // both.
  findPost.mockReturnValueOnce(late.promise).mockResolvedValue(stateOf('AB'))
  const store = new FeedStore()
  await store.getFeed()
  const shown: string[] = []
  const refreshing = store.refresh('post')
  // `refresh` begins its read a moment later. The comment must come after the read has noted the
  // list, or the store couldn't tell that the answer is out of date.
  await vi.waitFor(() => expect(findPost).toHaveBeenCalledOnce())
  await store.addComment('post', 'B')
  const stop = autorun(() => shown.push(idsOf(store.getPostFromFeed('post')?.comments.comments)))
  late.resolve(stateOf('A'))
  await refreshing
  stop()
  // `autorun` notes B at once. The late A finds a changed list, so it is thrown away and the post
  // is read again, which gives AB; A alone never shows.
  expect(shown).toEqual(['B', 'AB'])
})
