// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { root } from '#strings/root.ts'
import { dataOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { rubricOf } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { lang } from '../locale/lang.ts'
import { clearNotices } from '../notices/showNotice.ts'
import { outliveDeletion } from './outliveDeletion.ts'
import { post } from './post.ts'
import { openTestPage } from './testPage.ts'

// Runs outliveDeletion against a test server, on a rubric that a second session of the same
// teacher has deleted. openDeleted prepares that state and hands out a save through the page and
// two looks into the server's table, so each test compares the outcome with what is stored. The
// texts are filled in first, as a successful restore reads its notice from them.
Object.assign(lang, root)

interface Rubric {
  id: string
  categoryObjectId: string
  name: string
}

/** A rubric that is open on the page while another window has deleted it. */
async function openDeleted() {
  const { server, signIn } = await openTestPage('#!/edit-rubric/x')
  await signIn()
  onTestFinished(clearNotices)
  const other = await server.signIn('teacher')
  const { id, categoryObjectId } = await dataOf<Rubric>(other, 'POST /rubric/save', rubricOf(2))
  // Deleting goes by categoryObjectId, while saving and restoring go by id.
  await dataOf(other, 'POST /drive/delete', [{ id: categoryObjectId }])
  return {
    save: (name: string) => outliveDeletion(id, () => post<Rubric>('/rubric/save', { ...rubricOf(2), id, name })),
    /** The names of all that there is, and of all that there was. */
    stored: () =>
      server.db.all("SELECT name, deleted FROM drive_entry WHERE object_type = 'RUBRIC' AND object_id = ?", id),
    count: () => server.db.all("SELECT 1 FROM drive_entry WHERE object_type = 'RUBRIC' AND deleted = 0").length,
  }
}

test('two windows that both write in what a third has deleted write in one and the same', async () => {
  const { save, stored, count } = await openDeleted()
  const before = count()
  await Promise.all([save('Stories'), save('Reports')])
  expect(stored()).toMatchObject([{ deleted: 0 }])
  // The count leaves out deleted rows, so the rubric was missing from the earlier one; a second
  // copy would make it two more.
  expect(count()).toBe(before + 1)
})

test('a save that arrives after its page was left brings nothing back', async () => {
  const { save, stored } = await openDeleted()
  const { fetch: real } = globalThis
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    // The page is left while the first request is on its way, so pagesLeft no longer matches when
    // the refusal comes, and nothing is restored.
    location.hash = '#!/drive'
    dispatchEvent(new PopStateEvent('popstate'))
    return real(...request)
  })
  await expect(save('Stories')).rejects.toMatchObject({ status: 403 })
  expect(stored()).toEqual([{ name: 'Essay rubric', deleted: 1 }])
})
