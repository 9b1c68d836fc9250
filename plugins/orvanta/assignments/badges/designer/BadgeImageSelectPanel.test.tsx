// @vitest-environment jsdom

import { useState } from 'react'
import { expect, test } from 'vitest'
import { findButton, press, render } from '#builder/testing/render.ts'
import { BadgeImageSelectPanel } from './BadgeImageSelectPanel.tsx'

/**
 * Its button is off while the panel is open, as in the designer's toolbar. A disabled button
 * cannot take the focus, so the panel can give it back only once the button is on again. Choosing,
 * applying and cancelling all close the panel here.
 */
function Designer() {
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)
  return (
    <>
      <button type="button" disabled={isOpen} onClick={() => setIsOpen(true)}>
        Image
      </button>
      {isOpen && <BadgeImageSelectPanel onImageSelect={close} onApply={close} onClose={close} />}
    </>
  )
}

test('the pictures take the focus from the button that opens them, and give it back', async () => {
  await render(<Designer />)
  findButton('Image')?.focus()
  await press('Image')
  expect(document.activeElement?.closest('li')?.className).toBe('badge-image')
  await press('Cancel')
  expect(document.activeElement).toBe(findButton('Image'))
})
