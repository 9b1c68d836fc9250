// @vitest-environment happy-dom
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PRINT_FRAME } from '#foundation/constants/PRINT_FRAME.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { Drawing } from './Drawing.tsx'

test('a long drawing is read for paper too, which waits for it', async () => {
  const post = vi.spyOn(FetchClient, 'post').mockResolvedValue({ data: { id: 'pond' } } as never)
  // The name is set before the first render and cleared afterwards, as a window's name would
  // otherwise stay for later tests.
  window.name = PRINT_FRAME
  const root = createRoot(document.body)
  onTestFinished(() => {
    root.unmount()
    window.name = ''
  })
  root.render(<Drawing responseId="pond" width={280} height={210} />)
  await vi.waitFor(() => expect(post).toHaveBeenCalledWith('poll/findPollResponse', { id: 'pond' }))
  expect(document.querySelector('[data-unfinished]')).not.toBeNull()
})
