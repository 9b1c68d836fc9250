// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { HouseIdPool } from '#foundation/users/HouseIdPool.ts'
import { root } from '#strings/root.ts'
import { createLesson } from './LessonFactory.ts'

test('who can’t make a lesson reads why', async () => {
  Object.assign(lang, root)
  // One id each for the lesson, its segment and its teacher card, so the refused save is what
  // fails.
  vi.spyOn(HouseIdPool, 'get').mockResolvedValue(['a', 'b', 'c'])
  vi.stubGlobal('fetch', async () => Response.json({ errorMsgKeys: ['error.too.much.sent'] }, { status: 403 }))
  // The caller gets a fixed text; the server's reason is shown as an alert instead.
  await expect(createLesson()).rejects.toBe('save failed')
  expect(document.querySelector('[role=alert]')?.textContent).toBe(lang.security.errorCodes['error.too.much.sent'])
})
