// @vitest-environment happy-dom
import { autorun } from 'mobx'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { TenantFeatureService } from '#foundation/users/TenantFeatureService.ts'
import { schoolForStudents, studentEntrance } from './studentEntrance.ts'
import { openSessionPage } from './testSession.ts'

test('a page that shows where students join asks anew after a break, as the server may have another address', async () => {
  const { dropBus } = await openSessionPage('teacher')
  expect(schoolForStudents().localOnly).toBe(true)
  const { data } = await TenantFeatureService.getFeatures()
  const ask = vi.spyOn(TenantFeatureService, 'getFeatures')
  ask.mockResolvedValue({ data: { ...data, studentUrl: 'http://10.0.0.5:4100', localOnly: false } } as never)
  const back = vi.fn()
  ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, back)
  await ConnectionManager.openConnection()
  await dropBus()
  await vi.waitFor(() => expect(back).toHaveBeenCalled(), 5000)
  expect(ask).not.toHaveBeenCalled()

  let shown = ''
  onTestFinished(autorun(() => (shown = studentEntrance())))
  await vi.waitFor(() => expect(shown).toBe('10.0.0.5:4100/student'))
  expect(ask).toHaveBeenCalledTimes(1)
})
