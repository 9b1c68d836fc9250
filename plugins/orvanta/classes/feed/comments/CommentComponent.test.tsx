// @vitest-environment jsdom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { pretendLayout } from '#ui-kit/rich-text/core/testing.ts'
import { CommentComponent } from './CommentComponent.tsx'

// Has to run before the first render, as jsdom computes no layout.
pretendLayout()

test('the field under a poll opens by its button, ready to write, and what was begun there is in sight later', async () => {
  // A new key makes React mount the component afresh, as another visit would, so only the draft
  // kept under draftKey links the two.
  const poll = (visit: string) => <CommentComponent key={visit} isFolded draftKey="maya poll" />
  const field = () => document.querySelector<HTMLElement>('[role="textbox"]')
  const show = await render(poll('first'))
  expect(field()).toBeNull()
  await act(async () => document.querySelector('button')!.click())
  expect(document.activeElement).toBe(field())
  await act(async () => {
    field()!.innerHTML = '<p>Why not a third?</p>'
  })
  // The editor notices the changed DOM a little later. Once the button is enabled, the draft has
  // been stored.
  await vi.waitFor(() => expect(document.querySelector('button')?.disabled).toBe(false))

  await show(poll('second'))
  // The field is open although isFolded is still set, because a begun comment unfolds it.
  await vi.waitFor(() => expect(field()?.textContent).toBe('Why not a third?'))
})
