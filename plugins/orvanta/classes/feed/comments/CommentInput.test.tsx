// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { pretendLayout } from '#ui-kit/rich-text/core/testing.ts'
import { CommentInput } from './CommentInput.tsx'

// Has to run before the editors are rendered, as jsdom computes no layout.
pretendLayout()

test('a comment that was begun beside an attachment goes on under its post, and is sent once', async () => {
  const send = vi.fn()
  await render(
    <>
      <CommentInput draftKey="maya post" onAddComment={send} />
      <CommentInput draftKey="maya post" onAddComment={send} />
    </>,
  )
  // Queried anew at each call, because sending mounts the sender's editor again under another key.
  const fields = () => [...document.querySelectorAll<HTMLElement>('[role="textbox"]')]
  const texts = () => fields().map(({ textContent }) => textContent)
  await act(async () => {
    fields()[1]!.innerHTML = '<p>Well done</p>'
  })
  // Only the second field was written in; the first follows through the draft they share.
  await vi.waitFor(() => expect(texts()).toEqual(['Well done', 'Well done']))
  await act(async () => document.querySelectorAll('button')[1]!.click())
  expect(send).toHaveBeenCalledOnce()
  // The other field empties as well, since a successful send deletes the shared draft.
  expect(texts()).toEqual(['', ''])
})
