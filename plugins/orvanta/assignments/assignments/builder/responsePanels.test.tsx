// @vitest-environment jsdom

import { expect, test } from 'vitest'
import { findButton, render } from '#builder/testing/render.ts'
import type { AssessmentTrackerInfo, StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { AssessmentPreviewItem } from './responsePanels.tsx'

// In the first row Start is still found, because an ended assessment only disables the button. In
// the other two no tracker matches 'quiz', so there is neither tag nor button, and whether the
// note appears depends on `onStart` alone.
test.each([
  ['that is over', true, [{ assessmentId: 'quiz', status: 'ENDED' }], 'Finished', true],
  ['that was deleted, or had no questions', true, [], 'This assessment isn’t open to you. Ask your teacher.', false],
  ['that was deleted, once the work is closed', false, [], '', false],
])('of an assessment %s, a student reads just that', async (_, isOpen, infos, said, hasButton) => {
  const assessmentTrackersInfo = infos as AssessmentTrackerInfo[]
  const item = { assignmentTracker: { assessmentTrackersInfo } } as StudentAssignment
  const resource = { id: 'entry', categoryObjectId: '', objectId: 'quiz', objectType: 'ASSESSMENT', name: 'Quiz' }
  await render(<AssessmentPreviewItem item={item} resource={resource} onStart={isOpen ? () => {} : undefined} />)
  // Collects tags and notes together. A second one would add a comma and its text, and so fail the
  // exact comparison.
  const texts = Array.from(document.querySelectorAll('.ov-tag, .ov-sheet__note'), ({ textContent }) => textContent)
  expect(texts.join()).toBe(said)
  expect(findButton('Start') !== undefined).toBe(hasButton)
})
