import { beforeEach, expect, test } from 'vitest'
import { MemoryShell } from '#main-process/testing/memoryShell.ts'
import { relayBuilderCommands } from './builderCommands.ts'

let memory: MemoryShell
const ask = (commandType: string, from = 'wheel') =>
  memory.receive(from, 'builder-command', { commandType, commandOptions: {} })
const show = (route: string) =>
  Object.assign(memory.addWindow('builder').page, { url: () => `file:///app/index.html?lang=en#!/${route}` })

beforeEach(() => {
  memory = new MemoryShell()
  relayBuilderCommands(memory.shell)
})

test('without a builder every command fails at once', () => {
  ask('current-entity')
  const failure = { eventType: 'general-failure', eventData: { error: 'ORVANTA_NOT_LOADED' } }
  expect(memory.sent).toEqual([['wheel', 'builder-answer', failure]])
})

test('an answer of the builder reaches those who asked for it, and a builder that closes lets nobody wait', () => {
  show('lesson-builder-offline/7')
  ask('current-entity')
  ask('exit', 'whiteboard')
  expect(memory.sent.splice(0).map(([windowId]) => windowId)).toEqual(['builder', 'builder'])
  const answer = { eventType: 'current-entity-answer', eventData: { containerFolder: '7' } }
  memory.receive('session', 'builder-answer', answer)
  expect(memory.sent).toEqual([])
  memory.receive('builder', 'builder-answer', answer)
  expect(memory.sent.splice(0)).toEqual([['wheel', 'builder-answer', answer]])
  memory.shell.windows.get('builder')!.close()
  expect(memory.sent).toMatchObject([['whiteboard', 'builder-answer', { eventType: 'general-failure' }]])
})

test.each([
  ['exit', 'exit-answer', {}],
  ['current-entity', 'current-entity-failure', { error: 'NOT_INITIALIZED' }],
  ['active-cards', 'active-cards-failure', { error: 'NOT_INITIALIZED' }],
])('for a page without a builder main answers "%s"', (command, eventType, eventData) => {
  show('home')
  ask(command)
  expect(memory.sent).toEqual([['wheel', 'builder-answer', { eventType, eventData }]])
})
