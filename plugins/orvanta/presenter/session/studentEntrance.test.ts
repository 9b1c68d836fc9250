// @vitest-environment happy-dom
import { autorun } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { TenantFeatureService } from '#foundation/users/TenantFeatureService.ts'
import { schoolForStudents, studentEntrance } from './studentEntrance.ts'
import { openSessionPage } from './testSession.ts'

// The spy is set after the page has loaded its features, so the new address can only come in
// through another call of `getFeatures`, which the dropped bus has to bring about.
test('a page that shows where students join asks anew after a break, as the server may have another address', async () => {
  const { dropBus } = await openSessionPage('teacher')
  expect(schoolForStudents().localOnly).toBe(true)
  const { data } = await TenantFeatureService.getFeatures()
  const moved = { data: { ...data, studentUrl: 'http://10.0.0.5:4100', localOnly: false } }
  vi.spyOn(TenantFeatureService, 'getFeatures').mockResolvedValue(moved as never)
  let shown = ''
  onTestFinished(autorun(() => (shown = studentEntrance())))
  await ConnectionManager.openConnection()
  await dropBus()
  await vi.waitFor(() => expect(shown).toBe('10.0.0.5:4100/student'), 5000)
})
