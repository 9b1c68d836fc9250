import { expect, test, vi } from 'vitest'

vi.mock('../host.ts', async () => {
  const { host } = await import('../testing/host.ts')
  return { host: { ...host, windowId: 'builder' } }
})

import { memory, told } from '../testing/host.ts'
import { answerBuilderCommands } from './builderPage.ts'

test('who asks the builder to leave while it asks the teacher gets the same answer', async () => {
  vi.stubGlobal('location', { href: 'file:///app/index.html#!/lesson-builder-offline/7' })
  const questions: Array<() => void> = []
  answerBuilderCommands('lesson-builder-offline', { exit: () => new Promise<void>((leave) => questions.push(leave)) })
  const ask = () => memory.deliver('builder', 'builder-command', [{ commandType: 'exit', commandOptions: {} }])
  ask()
  ask()
  expect(questions).toHaveLength(1)
  questions[0]!()
  await vi.waitFor(() => expect(told).toEqual([['builder-answer', { eventType: 'exit-answer', eventData: {} }]]))
  ask()
  expect(questions).toHaveLength(2)
})
