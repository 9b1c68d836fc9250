// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root as texts } from '#strings/root.ts'
import { dataOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { SchoolHome } from './SchoolHome.ts'

// SchoolHome reads its texts from lang while loading and saving, so they must be filled in before
// the tests run.
Object.assign(lang, texts)

test('an activity that its author has deleted in another window is there again with what she writes', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  onTestFinished(clearNotices)
  const other = await server.signIn('teacher')
  const { id } = await dataOf(other, 'POST /learningActivity', { name: 'Capitals', activityType: 'MATCHING' })
  const home = new SchoolHome()
  const { entity } = await home.load([id])
  // The deletion comes from a second session, after home has loaded the activity and before it
  // saves.
  await dataOf(other, 'POST /drive/delete', [{ id }])
  await home.save({ ...entity, name: 'Cities' })
  expect((await home.load([id])).entity).toMatchObject({ name: 'Cities' })
})

test('what is typed outlasts a page that the tablet has thrown away, until it is saved or given up', async () => {
  const { signIn } = await openTestPage()
  await signIn()
  const open = () => new SchoolHome()
  const { entity } = await open().load(['directory'])
  // Without a folder the key ends in "directory/undefined" for this home and for the next, which
  // is how the next finds the draft.
  open().follow({ ...entity, name: 'Capitals' })
  const home = open()
  expect(await home.load(['directory'])).toMatchObject({ entity: { name: 'Capitals' }, isModified: true })

  const saved = await home.save({ ...entity, name: 'Capitals' })
  expect((await home.load(['directory'])).isModified).toBeUndefined()
  // The saved id is merged in, so this draft is kept under the id and no longer under the
  // directory.
  home.follow({ ...entity, ...saved, name: 'Cities' })
  const again = open()
  expect(await again.load([saved.id!])).toMatchObject({ entity: { name: 'Cities' }, isModified: true })
  again.forget()
  // With the draft gone, the name from the last save shows again, not 'Cities'.
  expect((await again.load([saved.id!])).entity.name).toBe('Capitals')
})
