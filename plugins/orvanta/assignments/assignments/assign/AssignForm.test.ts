// @vitest-environment jsdom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { Assignment } from '#tenant-server/contract/assignments.ts'
import { AssignForm } from './AssignForm.tsx'

const lesson = { id: 'l', categoryObjectId: 'l', objectId: 'l', objectType: 'LESSON', name: 'Rivers' }

test.each<[string, Partial<Assignment>, boolean]>([
  ['neither instructions nor resources', { instructions: '<p></p>', resources: [] }, true],
  ['instructions', { instructions: '<p>Draw a river.</p>', resources: [] }, false],
  ['a resource', { instructions: '', resources: [lesson] }, false],
])('a teacher who delivers an assignment with %s reads whether it lacks its task', (_, assignment, isWarned) => {
  Object.assign(lang, root)
  const form = new AssignForm({ assignment, state: 'loaded' })
  expect(renderToStaticMarkup(form._tplContent()).includes('Students will read only the name')).toBe(isWarned)
})
