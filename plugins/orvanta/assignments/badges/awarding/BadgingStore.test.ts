// @vitest-environment happy-dom
import '#builder/testing/render.ts'
import { expect, test, vi } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { BadgingStore } from './BadgingStore.ts'

test('a student who leaves the class while the window is open holds a badge back from the others only once', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  const { id } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  const store = new BadgingStore()
  await store.load(id)
  const [leaver, ...others] = store.studentsBadgeData
  server.db.run('DELETE FROM class_student WHERE account_id = ?', leaver!.personDTO.id)
  store.handleWindowAction('select-all')
  const award = () => store.handleBadgeDidAssign(store.badgeList[0]!)
  await award()
  expect(store.assignHistory).toEqual([])
  await vi.waitFor(() => expect(store.selectedStudents).toHaveLength(others.length))
  await award()
  expect(store.assignHistory.flat()).toHaveLength(others.length)
})
