/*
 * Checks that two replacements of one window, asked for at the same time, run in turn.
 */
import { expect, test } from 'vitest'
import { MemoryShell } from '../testing/memoryShell.ts'
import { replaceWindow } from './replaceWindow.ts'

test('of two quick wishes for the same window the last one stays', async () => {
  const { opened, shell } = new MemoryShell()
  const open = (address: string) =>
    replaceWindow(shell, 'print', () => shell.windows.open('print', address, { kind: 'offline' }))
  const [first, second] = await Promise.all([open('#first'), open('#second')])
  // Both are opened, since the second turn first closes what the first has opened.
  expect(opened).toEqual(['#first', '#second'])
  expect(shell.windows.get('print')).toBe(second)
  expect(second).not.toBe(first)
})
