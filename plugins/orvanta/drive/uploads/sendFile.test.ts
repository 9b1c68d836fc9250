// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { askSchool } from '#foundation/rest/askSchool.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { sendFile } from './sendFile.ts'

vi.mock('#foundation/rest/askSchool.ts')
vi.mock('#foundation/users/keepSignedIn.ts', () => ({ keepSignedIn: () => () => {} }))

test('files that are sent alone arrive in their order, however small the later ones are', async () => {
  const first = withResolvers<{ status: number; text: string }>()
  // The first answer is held back and the later ones come at once, so only the waiting in
  // `sendFile` can keep the order.
  vi.mocked(askSchool).mockReturnValueOnce(first.promise).mockResolvedValue({ status: 200, text: '{}' })
  const sent = ['Page 1.jpg', 'Page 2.jpg', 'Page 3.jpg'].map((name) =>
    sendFile({
      ...{ path: '/resource/upload', fields: {}, isAlone: true, onProgress: () => {} },
      ...{ file: new File([], name), signal: new AbortController().signal },
    }),
  )
  // A timer fires after the promise steps that are already due, so a file that didn't wait would
  // have been sent by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(askSchool).toHaveBeenCalledTimes(1)
  first.resolve({ status: 200, text: '{}' })
  await Promise.all(sent)
  // Read from the forms that were posted, in the order of the calls.
  const names = vi.mocked(askSchool).mock.calls.map(([{ body }]) => ((body as FormData).get('file') as File).name)
  expect(names).toEqual(['Page 1.jpg', 'Page 2.jpg', 'Page 3.jpg'])
})
