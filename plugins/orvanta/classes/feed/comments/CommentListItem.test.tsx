// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { CommentSchema } from '../model/feedRecords.ts'
import { CommentListItem } from './CommentListItem.tsx'

test('a long comment waits until it is looked at: thirty wide tables would hold a phone for half a minute', async () => {
  const comments = ['<p>Well done</p>', `<p>${'word '.repeat(1000)}</p>`].map((text, id) =>
    CommentSchema({ id: String(id), text, createdOn: 0, author: { firstName: 'Ben' } }),
  )
  await render(comments.map((comment) => <CommentListItem key={comment.id} comment={comment} />))
  const texts = [...document.querySelectorAll('.ov-comment__text')].map(({ textContent }) => textContent)
  expect(texts).toEqual(['Well done', ''])
})
