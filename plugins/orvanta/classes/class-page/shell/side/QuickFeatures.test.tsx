// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { QuickFeatures } from './QuickFeatures.tsx'

// Each row gives a user type, the permissions and the link texts expected, in the order drawn. New
// Activity needs no permission and so stands in every row. LESSON_ACCESS brings staff the
// whiteboard and the poll as well, but a student only the lesson.
test.each([
  ['STAFF', ['CLASS_MANAGE'], 'New Activity'],
  ['STAFF', ['CLASS_MANAGE', 'ASSESSMENT_ACCESS'], 'New Activity, New Assessment'],
  ['STAFF', ['CLASS_MANAGE', 'LESSON_ACCESS'], 'Instant Whiteboard, Quick Poll, New Lesson, New Activity'],
  ['STUDENT', ['LESSON_ACCESS'], 'New Lesson, New Activity'],
  ['STUDENT', ['NOTES_ACCESS'], 'New Activity, New Notebook'],
] as const)('%s with %s are offered only what can be saved', async (userType, permissions, offered) => {
  // The empty answer names no drive folder, so the links are drawn without one.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  UserStore.user = UserSchema({ id: '1', userType, permissions: [...permissions] })
  await render(<QuickFeatures isTeacher={userType === 'STAFF'} isStudent={userType === 'STUDENT'} />)
  const links = [...document.querySelectorAll('a')].map(({ textContent }) => textContent)
  expect(links.join(', ')).toBe(offered)
})
