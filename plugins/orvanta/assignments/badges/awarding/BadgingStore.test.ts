// @vitest-environment happy-dom
import '#builder/testing/render.ts'
import { expect, test, vi } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { BadgingStore } from './BadgingStore.ts'

test('a student who has left the class is no longer chosen once a badge was refused for it', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  const { id } = server.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  const store = new BadgingStore()
  await store.load(id)
  const [leaver, ...others] = store.studentsBadgeData
  // The store has already read its list, so it still shows this student, and selecting all sends
  // an id that the server refuses.
  server.db.run('DELETE FROM class_student WHERE account_id = ?', leaver!.personDTO.id)
  store.handleWindowAction('select-all')
  await store.handleBadgeDidAssign(store.badgeList[0]!)
  // The reload after a refusal isn't awaited by the award, hence the waiting here. The others stay
  // chosen because the selection is derived from the newly read list.
  await vi.waitFor(() => expect(store.selectedStudents).toEqual(others))
})
