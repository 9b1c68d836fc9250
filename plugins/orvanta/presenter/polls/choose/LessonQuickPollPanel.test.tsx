// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { LessonQuickPollPanel } from './LessonQuickPollPanel.tsx'

// The panel reads its texts from the shared lang object while it renders, so they must be there
// before. The button names below are found by these texts.
Object.assign(lang, root)

test('Escape reaches what holds the panel also after a click that leads to another step', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<div id="root"></div>'
  const holder = document.getElementById('root')!
  await act(async () => createRoot(holder).render(<LessonQuickPollPanel />))
  const handleKeyDown = vi.fn()
  // Sits on the container around the panel. Were the focus lost to the body, Escape would be
  // dispatched there and never pass through it.
  holder.addEventListener('keydown', handleKeyDown)
  // Each click replaces the step that its button belongs to. After 'Back' the index is 1, so two
  // presses must have arrived.
  for (const [times, name] of ['Multiple...', 'Back', 'Scale...'].entries()) {
    const button = [...holder.querySelectorAll('button')].find(
      ({ ariaLabel, textContent }) => (ariaLabel ?? textContent.trim()) === name,
    )!
    // A click from a script doesn't move the focus as a real press can, so the button is given it
    // first and takes it along when it goes.
    button.focus()
    await act(async () => button.click())
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
    expect(handleKeyDown).toHaveBeenCalledTimes(times + 1)
  }
})
