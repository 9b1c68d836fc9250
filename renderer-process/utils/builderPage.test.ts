/*
 * The builder's side of the talk between windows is tried here: how it answers a request to leave,
 * and how it asks about unsaved changes.
 */
import { expect, test, vi } from 'vitest'

vi.mock('../host.ts', async () => {
  const { host } = await import('../testing/host.ts')
  return { host: { ...host, windowId: 'builder' } }
})

import { isWindowOnTop, showWindow } from '#common/shell/windowUtils.ts'
import { memory, told } from '../testing/host.ts'
import { answerBuilderCommands, settleChanges } from './builderPage.ts'

test('who asks the builder to leave while it asks the teacher gets the same answer', async () => {
  vi.stubGlobal('location', { href: 'file:///app/index.html#!/lesson-builder-offline/7' })
  const questions: Array<() => void> = []
  answerBuilderCommands('lesson-builder-offline', { exit: () => new Promise<void>((leave) => questions.push(leave)) })
  const ask = () => memory.deliver('builder', 'builder-command', [{ commandType: 'exit', commandOptions: {} }])
  ask()
  ask()
  // The second request is dropped while the first question is open; the one answer serves both.
  expect(questions).toHaveLength(1)
  questions[0]!()
  await vi.waitFor(() => expect(told).toEqual([['builder-answer', { eventType: 'exit-answer', eventData: {} }]]))
  ask()
  expect(questions).toHaveLength(2)
})

test('who is asked about unsaved changes sees them, also when the whiteboard covers the builder', async () => {
  for (const id of ['builder', 'whiteboard']) memory.addWindow(id)
  showWindow('whiteboard')
  // Button 0 leaves without saving, so the save function is never called.
  const message = vi.fn(async () => 0)
  memory.shell.services.provide('dialogs', ['shell'], () => ({ message }))
  await settleChanges(false, async () => {})
  expect(message).toHaveBeenCalledOnce()
  expect(isWindowOnTop('builder')).toBe(true)
})
