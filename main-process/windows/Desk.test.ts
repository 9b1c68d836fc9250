import { expect, test } from 'vitest'
import { MemoryShell } from '../testing/memoryShell.ts'
import { Desk } from './Desk.ts'

function open() {
  const memory = new MemoryShell()
  for (const id of ['wheel', 'whiteboard', 'builder']) memory.addWindow(id)
  const desk = new Desk(memory.shell, async () => true)
  return { memory, desk, cleared: () => memory.sent.splice(0).map(([, , ids]) => ids) }
}

test('a sign-out leaves nothing of the teacher’s on the desk', async () => {
  const { desk, cleared } = open()
  await desk.handOver('maya')
  cleared()
  expect(await desk.leave()).toBe(true)
  expect(cleared()).toEqual([['whiteboard', 'builder', 'presenter-session']])
})

test('what lies there when a sign-in ends waits for its teacher, and what was begun since is the next one’s', async () => {
  const { memory, desk, cleared } = open()
  await desk.handOver('maya')
  desk.pause()
  cleared()
  await desk.handOver('maya')
  expect(cleared()).toEqual([])

  desk.pause()
  desk.release('whiteboard')
  await desk.handOver('ravi')
  expect(cleared()).toEqual([['builder', 'presenter-session']])

  desk.pause()
  memory.shell.windows.get('builder')!.close()
  memory.addWindow('builder')
  await desk.handOver('maya')
  expect(cleared()).toEqual([['whiteboard', 'presenter-session']])
})
