import { expect, test, vi } from 'vitest'

vi.mock('../../host.ts', async () => {
  const { host } = await import('../../testing/host.ts')
  return { host: { ...host, windowId: 'builder' } }
})

import { memory, told } from '../../testing/host.ts'
import './AssessmentService.ts'

test('an assessment that was played leaves no working copy when another file takes its place', async () => {
  vi.stubGlobal('location', { href: 'file:///app/index.html#!/assessment-whiteboard/7' })
  const clearExtractedEntity = vi.fn(async () => {})
  const getState = async () => ({ dirty: false, fileName: 'Angles.ove' })
  memory.shell.services.provide('open-entity', ['shell'], () => ({ getState, clearExtractedEntity }))
  memory.deliver('builder', 'builder-command', [{ commandType: 'exit', commandOptions: {} }])
  await vi.waitFor(() => expect(told).toEqual([['builder-answer', { eventType: 'exit-answer', eventData: {} }]]))
  expect(clearExtractedEntity).toHaveBeenCalledWith('assessment', '7')
})
