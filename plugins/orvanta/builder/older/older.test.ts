// @vitest-environment jsdom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { VideoMarkService } from '#foundation/services/VideoMarkService.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { findButton, press } from '../testing/render.ts'
import { LegacyBuilderHeader } from './LegacyBuilderHeader.tsx'
import { LessonNotesView } from './lessonTextViews.tsx'

vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))

/**
 * The clean-up is registered before the render, so a view whose drawing fails is destroyed as
 * well. Both run inside act, so React has finished its updates before the test goes on.
 */
async function show(view: LegacyView): Promise<void> {
  onTestFinished(() => act(async () => view.destroy()))
  await act(async () => void view.render())
}

test('the header keeps what it was told before it was drawn, and asks for no video for a student', async () => {
  vi.spyOn(UserContext, 'isStudent').mockReturnValue(true)
  const askMark = vi.spyOn(VideoMarkService, 'getVideoMarkStatus')
  const header = new LegacyBuilderHeader({ headerClass: 'notebook-builder' })
  const handleSave = vi.fn()
  header.bind(header.EVENTS.SAVE_CLICK, handleSave)
  // These three calls come before the render on purpose: they check that state set early reaches
  // the first drawing, and that the empty name leaves "Plants" in place.
  header.enableSave(false)
  header.updateEntityName('Plants')
  header.updateEntityName('')
  await show(header)
  expect([header.element?.querySelector('.file-title')?.textContent, findButton('Save')?.disabled]).toEqual([
    'Plants',
    true,
  ])

  // Save was disabled until now, so the single call counted below comes from this press. The zero
  // beside it shows that no video status was asked for a student.
  await act(async () => header.enableSave(true))
  await press('Save')
  expect([handleSave.mock.calls.length, askMark.mock.calls.length]).toEqual([1, 0])
})

test.each(['', 'assignment-builder'])('the header offers help on its topic: "%s"', async (helpKeyword) => {
  await show(new LegacyBuilderHeader({ helpKeyword }))
  expect(!!document.querySelector('button[aria-label="Help"]')).toBe(!!helpKeyword)
})

// The first case keeps the text of the markup but loses the onerror handler; the second is trimmed
// to nothing by load and so shows the empty state.
test.each([
  ['<b>Rulers</b><img src="x" onerror="alert(1)">', 'Rulers'],
  ['   ', 'This lesson has no notes.'],
])('the notes %j show as "%s"', async (notes, shown) => {
  const view = new LessonNotesView()
  view.load({ notes })
  await show(view)
  expect(view.element?.textContent).toBe(shown)
  expect(view.element?.innerHTML).not.toContain('onerror')
})
