import { expect, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { memory } from '../../testing/host.ts'
import { activityService } from './ActivityService.ts'

test('an activity whose last save failed is neither left unasked nor removed before it was loaded', async () => {
  const steps: string[] = []
  const noteStep = (step: string, answer?: unknown) => async () => {
    steps.push(step)
    return answer
  }
  memory.shell.services.provide('open-entity', ['shell'], () => ({
    getState: async () => ({ dirty: true, fileName: 'Match.ova' }),
    clearExtractedEntity: noteStep('clear'),
  }))
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message: noteStep('ask', -1) }))
  const activity = { activityContainerFolder: 'a1', name: 'Match' }

  await activityService.exitWithDirtyCheck(activity)
  expect(steps).toEqual([])
  activityService.setCurrentActivity(activity)
  await expect(activityService.exitWithDirtyCheck()).rejects.toBe(-1)
  expect(steps).toEqual(['ask'])
})
