/*
 * Sends builder commands and answers through an in-memory shell and reads in `memory.sent` what
 * the relay passed on, to whom and in which order. The relay is registered anew for each test, so
 * no request is left waiting from an earlier one.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { relayBuilderCommands } from './builderCommands.ts'

let memory: MemoryShell
const ask = (commandType: string, from = 'wheel') =>
  memory.receive(from, 'builder-command', { commandType, commandOptions: {} })
/**
 * What follows "#!/" decides whether the page counts as a builder. `evaluate` resolves to true so
 * that 'exit' finds a page that responds.
 */
const show = (route: string) =>
  Object.assign(memory.addWindow('builder').page, {
    url: () => `file:///app/index.html?lang=en#!/${route}`,
    evaluate: async () => true as never,
  })

beforeEach(() => {
  memory = new MemoryShell()
  relayBuilderCommands(memory.shell)
})

test('without a builder every command fails at once', () => {
  ask('current-entity')
  const failure = { eventType: 'general-failure', eventData: { error: 'ORVANTA_NOT_LOADED' } }
  expect(memory.sent).toEqual([['wheel', 'builder-answer', failure]])
})

test('an answer of the builder reaches those who asked for it, and a builder that closes lets nobody wait', async () => {
  show('lesson-builder-offline/7')
  ask('current-entity')
  ask('exit', 'whiteboard')
  // 'current-entity' is passed on at once, but 'exit' only after the page has proved that it
  // responds, so the second message needs a wait.
  await vi.waitFor(() => expect(memory.sent.map(([windowId]) => windowId)).toEqual(['builder', 'builder']))
  memory.sent.splice(0)
  const answer = { eventType: 'current-entity-answer', eventData: { containerFolder: '7' } }
  // The same answer from another window is dropped, and the request goes on waiting.
  memory.receive('session', 'builder-answer', answer)
  expect(memory.sent).toEqual([])
  memory.receive('builder', 'builder-answer', answer)
  // Only the wheel's request is settled; the whiteboard still waits for its 'exit' until the
  // builder closes.
  expect(memory.sent.splice(0)).toEqual([['wheel', 'builder-answer', answer]])
  memory.shell.windows.get('builder')!.close()
  expect(memory.sent).toMatchObject([['whiteboard', 'builder-answer', { eventType: 'general-failure' }]])
})

test('a builder that hangs closes without its question, and lets nobody wait', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  show('lesson-builder-offline/7').evaluate = () => new Promise<never>(() => {})
  ask('exit')
  // The page is given up after 20 seconds, so 21 are enough.
  await vi.advanceTimersByTimeAsync(21_000)
  expect(memory.sent).toMatchObject([['wheel', 'builder-answer', { eventType: 'general-failure' }]])
  expect(memory.shell.windows.get('builder')).toBeUndefined()
})

test.each([
  ['exit', 'exit-answer', {}],
  ['current-entity', 'current-entity-failure', { error: 'NOT_INITIALIZED' }],
  ['active-cards', 'active-cards-failure', { error: 'NOT_INITIALIZED' }],
])('for a page without a builder main answers "%s"', (command, eventType, eventData) => {
  show('home')
  ask(command)
  // Checked without waiting: even 'exit' is answered here before the page is probed, and the
  // builder's window is sent nothing.
  expect(memory.sent).toEqual([['wheel', 'builder-answer', { eventType, eventData }]])
})
