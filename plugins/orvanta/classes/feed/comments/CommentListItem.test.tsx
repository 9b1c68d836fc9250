// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { CommentSchema } from '../model/feedRecords.ts'
import { CommentListItem } from './CommentListItem.tsx'

/**
 * 5,000 characters, or 4,999 once trimmed, so it would stand out in `lengths` if it were drawn.
 */
const LONG = 'word '.repeat(1000)

async function showComments(...texts: string[]) {
  const comments = texts.map((text, id) =>
    CommentSchema({ id: String(id), text: `<p>${text}</p>`, createdOn: 0, author: { firstName: 'Ben' } }),
  )
  await render(comments.map((comment) => <CommentListItem key={comment.id} comment={comment} />))
}

/**
 * Looks at the paragraphs that are really in the page, so a comment held back adds no entry.
 */
const lengths = () => [...document.querySelectorAll('.ov-comment__text p')].map((one) => one.textContent.trim().length)

test('a long comment waits until it is looked at: thirty wide tables would hold a phone for half a minute', async () => {
  await showComments('Well done', LONG)
  // Nine is the length of "Well done"; the long text has no paragraph yet.
  expect(lengths()).toEqual([9])
})
