/*
 * Checks how `joinPosts` brings news into a shown list, with each post written as a short word, so
 * that order and text can be compared at a glance.
 */
import { expect, test } from 'vitest'
import { FeedPostSchema } from './feedRecords.ts'
import { joinPosts } from './joinPosts.ts'

/** "5a" is the post of that minute, with its text. */
const toPosts = (words: string) =>
  words.split(' ').map(([id, text]) => FeedPostSchema({ id, text, createdOn: Number(id) }))
const toWords = (posts: ReturnType<typeof toPosts>) => posts.map(({ id, text = '' }) => id + text).join(' ')

test.each([
  ['a new post comes first', '4 3', '5', '5 4 3'],
  ['a changed one keeps its place', '4 3 2', '3a', '4 3a 2'],
  ['a post older than those that are shown comes with its page', '4 3', '1', '4 3'],
])('%s', (_, shown, read, joined) => {
  // Speaking for no post, this read can add and change but not remove: 4 and 2 stay though only 3a
  // was read.
  const news = { posts: toPosts(read), speaksFor: () => false, hasMore: true }
  expect(toWords(joinPosts(toPosts(shown), news))).toBe(joined)
})

test('a post that the school no longer gives is gone', () => {
  // The read is empty but speaks for 3 alone, so 3 goes while 4 and 2 stay.
  const news = { posts: [], speaksFor: ({ id }: { id: string }) => id === '3', hasMore: false }
  expect(toWords(joinPosts(toPosts('4 3 2'), news))).toBe('4 2')
})
