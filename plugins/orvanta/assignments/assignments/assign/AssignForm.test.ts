// @vitest-environment jsdom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { StudentGroupingService } from '#classes/class-page/services/StudentGroupingService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { Assignment, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import { AssignmentTrackerService } from '../services/AssignmentTrackerService.ts'
import { AssignForm } from './AssignForm.tsx'

/**
 * Has no `hasQuestions`, so it stands for a resource without any.
 */
const lesson = { id: 'l', categoryObjectId: 'l', objectId: 'l', objectType: 'LESSON', name: 'Rivers' }

// An empty paragraph is markup without content and counts as no instructions. Either a text or a
// resource is enough to keep the warning away.
test.each<[string, Partial<Assignment>, boolean]>([
  ['neither instructions nor resources', { instructions: '<p></p>', resources: [] }, true],
  ['instructions', { instructions: '<p>Draw a river.</p>', resources: [] }, false],
  ['a resource', { instructions: '', resources: [lesson] }, false],
])('a teacher who delivers an assignment with %s reads whether it lacks its task', (_, assignment, isWarned) => {
  Object.assign(lang, root)
  // The state is given because `init` starts with 'loading', in which only the skeleton is drawn.
  const form = new AssignForm({ assignment, state: 'loaded' })
  expect(renderToStaticMarkup(form._tplContent()).includes('Students will read only the name')).toBe(isWarned)
})

test('a teacher who delivers what the class has already reads where it can be changed, unless she does so', async () => {
  Object.assign(lang, root)
  vi.spyOn(StudentGroupingService, 'getStudentAndGrouping').mockResolvedValue({ students: [], groupings: [] })
  const count = vi.spyOn(AssignmentTrackerService, 'getActiveAssignmentCount')
  // One active delivery for 'maths', none for any other class.
  count.mockImplementation(async (_, classId) => Number(classId === 'maths'))
  const isWarned = async (classId: string, assignmentTracker?: Partial<TrackerDetails>) => {
    // The assignment brings its `resources`, so `reload` doesn't ask for it.
    const form = new AssignForm({ eventId: 'essay', assignment: { resources: [lesson] }, assignmentTracker })
    await form.reload(null, { id: classId })
    return renderToStaticMarkup(form._tplContent()).includes('This class already has this assignment.')
  }
  // With `responses` its details aren't fetched, and with an `id` it is an edited delivery, for
  // which the class isn't counted.
  const edited = { id: 'given', responses: [], studentList: [] }
  expect(await isWarned('maths')).toBe(true)
  expect(await isWarned('science')).toBe(false)
  expect(await isWarned('maths', edited)).toBe(false)
  // A count that fails is taken for "not given": the form loads without the warning.
  count.mockRejectedValue(new Error('The school is away'))
  expect(await isWarned('maths')).toBe(false)
})
