// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root } from '#strings/root.ts'
import { rubricOf } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { DriveItemForm } from './DriveItemForm.tsx'

Object.assign(lang, root)

test('properties are stored though another window has deleted the item while they were written', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  onTestFinished(clearNotices)
  const other = await server.signIn('teacher')
  const { categoryObjectId: id } = await dataOf<{ categoryObjectId: string }>(other, 'POST /rubric/save', rubricOf(2))
  const form = new DriveItemForm({ item: { id, objectType: 'RUBRIC', name: 'Essay rubric' } })
  form._onFormChanged({ name: 'Essays of the whole term' })
  await dataOf(other, 'POST /drive/delete', [{ id }])
  await form._onPrimaryActionClick()
  expect(server.db.all('SELECT deleted, name FROM drive_entry WHERE id = ?', id)).toEqual([
    { deleted: 0, name: 'Essays of the whole term' },
  ])
})
