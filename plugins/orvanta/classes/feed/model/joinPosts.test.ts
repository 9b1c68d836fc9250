import { expect, test } from 'vitest'
import { FeedPostSchema } from './feedRecords.ts'
import { joinPosts } from './joinPosts.ts'

/** "5abc" is the post of that minute, with its shown comments; "5abc+2" has as many older ones. */
function toPost(words: string) {
  const [, minute, letters = '', older] = /^(\d)([a-z]*)\+?(\d?)$/.exec(words)!
  const comments = { comments: [...letters].map((id) => ({ id })), cursor: letters.slice(0, 1) }
  return FeedPostSchema({
    id: minute,
    createdOn: Number(minute),
    commentCount: letters.length + Number(older),
    comments,
  })
}

const toPosts = (words: string) => words.split(' ').filter(Boolean).map(toPost)
const toWords = (posts: ReturnType<typeof toPosts>) =>
  posts.map(({ id, comments }) => id + comments.comments.map((one) => one.id).join('')).join(' ')

test.each([
  ['a new post comes first', '4 3', '5', '5 4 3'],
  ['a changed one keeps its place', '4 3 2', '3a', '4 3a 2'],
  ['a post older than those that are shown comes with its page', '4 3', '1', '4 3'],
  ['older comments that were fetched stay before a new one', '4abcd', '4cde+2', '4abcde'],
  ['however many are new, those that are shown stay', '4de', '4bcdefgh+1', '4defgh'],
  ['all come that others have written just before one’s own', '4e', '4abcde', '4abcde'],
  ['after a gap between the comments only the newest are shown', '4ab', '4def+3', '4def'],
  ['a deleted comment goes', '4abcd', '4acd', '4acd'],
])('%s', (_, shown, read, joined) => {
  const news = { posts: toPosts(read), speaksFor: () => false, hasMore: true }
  expect(toWords(joinPosts(toPosts(shown), news))).toBe(joined)
})

test('a post that the school no longer gives is gone', () => {
  const news = { posts: [], speaksFor: ({ id }: { id: string }) => id === '3', hasMore: false }
  expect(toWords(joinPosts(toPosts('4 3 2'), news))).toBe('4 2')
})
