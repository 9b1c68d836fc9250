// @vitest-environment happy-dom
import { expect, onTestFinished, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root as texts } from '#strings/root.ts'
import { dataOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { SchoolHome } from './SchoolHome.ts'

Object.assign(lang, texts)

test('an activity that its author has deleted in another window is there again with what she writes', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  onTestFinished(clearNotices)
  const other = await server.signIn('teacher')
  const { id } = await dataOf(other, 'POST /learningActivity', { name: 'Capitals', activityType: 'MATCHING' })
  const home = new SchoolHome()
  const { entity } = await home.load([id])
  await dataOf(other, 'POST /drive/delete', [{ id }])
  await home.save({ ...entity, name: 'Cities' })
  expect((await home.load([id])).entity).toMatchObject({ name: 'Cities' })
})
