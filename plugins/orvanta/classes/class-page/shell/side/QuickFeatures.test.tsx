// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { QuickFeatures } from './QuickFeatures.tsx'

test.each([
  [['CLASS_MANAGE'], 'New Activity'],
  [['CLASS_MANAGE', 'ASSESSMENT_ACCESS'], 'New Activity, New Assessment'],
  [['CLASS_MANAGE', 'LESSON_ACCESS'], 'Instant Whiteboard, Quick Poll, New Lesson, New Activity'],
])('a teacher who holds %s is offered only what can be saved', async (permissions, offered) => {
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{}'))
  UserStore.user = UserSchema({ id: '1', userType: 'STAFF', permissions })
  await render(<QuickFeatures isTeacher />)
  const links = [...document.querySelectorAll('a')].map(({ textContent }) => textContent)
  expect(links.join(', ')).toBe(offered)
})
