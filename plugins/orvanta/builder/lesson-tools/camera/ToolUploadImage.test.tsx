// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { press, render } from '../../testing/render.ts'
import { ToolUploadImage } from './ToolUploadImage.tsx'

// The file below holds no real picture, so `readPhoto` answers without decoding it.
vi.mock('#ui-kit/legacy/camera/photos.ts', () => ({ readPhoto: async () => 'photo' }))

test('a photo is taken over when the phone was turned for it, and has other tools by then', async () => {
  const handlePicture = vi.fn()
  const draw = await render(<ToolUploadImage onImageSelected={handlePicture} />)
  await press('Upload a picture')
  const input = document.querySelector<HTMLInputElement>('input[type=file]')!
  // The button is gone from here on, yet the choice must still reach `handlePicture`.
  await draw(null)
  // `files` accepts no plain array by assignment, so it is defined on the input itself.
  Object.defineProperty(input, 'files', { value: [new File(['photo'], 'photo.jpg')] })
  input.dispatchEvent(new Event('change', { bubbles: true }))
  await vi.waitFor(() => expect(handlePicture).toHaveBeenCalledWith('photo'))
})
