// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { readPictureFile } from './readPictureFile.ts'

// The mocked `shrinkPicture` answers with the side it was asked for, which shows the way that was
// taken.
vi.mock('#ui-kit/legacy/camera/photos.ts', () => ({
  readPicture: async () => ({}),
  shrinkPicture: (_: unknown, { longerSide }: { longerSide: number }) => `${longerSide} pixels high`,
}))

// 12,000,000 bytes lie below the limit of 17,000,000. The GIF lies above it and is spared for its
// type.
test.each([
  ["a phone's photo stays as it is", 12_000_000, 'image/jpeg', 'data:image/jpeg;base64,AAAA'],
  ['a scan is made smaller', 40_000_000, 'image/png', '4096 pixels high'],
  ['an animation goes on moving', 40_000_000, 'image/gif', 'data:image/gif;base64,AAAA'],
])('%s', async (_, size, type, start) => {
  const address = await readPictureFile(new File([new Uint8Array(size)], 'picture', { type }))
  expect(address.slice(0, start.length)).toBe(start)
})
