// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import { ShownWork } from '#foundation/utils/ShownWork.ts'
import { CommentSchema } from '../model/feedRecords.ts'
import { CommentListItem } from './CommentListItem.tsx'

const LONG = 'word '.repeat(1000)

async function showComments(...texts: string[]) {
  const comments = texts.map((text, id) =>
    CommentSchema({ id: String(id), text: `<p>${text}</p>`, createdOn: 0, author: { firstName: 'Ben' } }),
  )
  await render(comments.map((comment) => <CommentListItem key={comment.id} comment={comment} />))
}

const lengths = () => [...document.querySelectorAll('.ov-comment__text p')].map((one) => one.textContent.trim().length)

test('a long comment waits until it is looked at: thirty wide tables would hold a phone for half a minute', async () => {
  await showComments('Well done', LONG)
  expect(lengths()).toEqual([9])
})

test('a long comment at which the last page stood still waits for a press, and holds none of the others back', async () => {
  vi.setSystemTime(0)
  for (const id of ['0', '1']) new ShownWork().begin(id, () => false)
  vi.useRealTimers()
  await showComments('Well done', LONG, LONG)
  await act(async () => void window.dispatchEvent(new Event('beforeprint')))
  expect(lengths()).toEqual([9, 4999])
  await press('Try again')
  expect(lengths()).toEqual([9, 4999, 4999])
})
