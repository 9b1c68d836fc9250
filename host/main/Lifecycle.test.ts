/*
 * Follows the end of an application and the handover between several starts. The instances all
 * live in this one process and meet only through the socket that belongs to their common data
 * folder. What happens is written to `told`, so the order is checked along with the events.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { AppInfo } from '../types.ts'
import { Lifecycle } from './Lifecycle.ts'
import { SharedState } from './SharedState.ts'

function create(stop: () => Promise<void>, userData = ''): Lifecycle {
  const nowhere = { x: 0, y: 0, width: 0, height: 0 }
  const state = new SharedState({ isRTL: false }, [{ id: '', bounds: nowhere, workArea: nowhere, scaleFactor: 1 }])
  // Only `userData` is read from the info in these tests, and the start does nothing.
  return new Lifecycle({ paths: { userData } } as AppInfo, state, async () => {}, stop)
}

test('a quit is announced in order, waits while it is held, and then happens once', async () => {
  const told: string[] = []
  const app = create(async () => void told.push('stopped'))
  let isUnsaved = true
  app.onBeforeQuit((quit) => {
    told.push(isUnsaved ? 'unsaved' : 'saved')
    if (isUnsaved) quit.hold()
  })
  app.onBeforeQuit(() => told.push('second'))

  // The first quit is held, yet the second listener still hears of it. The next one passes and
  // sets `isQuitting` at once, so the third returns without telling anybody.
  app.quit()
  isUnsaved = false
  app.quit()
  app.quit()
  await app.ended
  expect(told).toEqual(['unsaved', 'second', 'saved', 'second', 'stopped'])
})

test('a second start hands over to the first, and takes its place where that one is about to end', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'lifecycle-'))
  const told: string[] = []
  const open = (name: string) => {
    const app = create(async () => void told.push(`${name} stopped`), folder)
    const isFirst = app.requestSingleInstance(() => told.push(`${name} asked`))
    return { app, isFirst: isFirst.then((answer) => [name, answer]) }
  }
  const first = open('first')
  expect(await first.isFirst).toEqual(['first', true])
  // While trying to listen, the second start first sends an empty question, which never reaches
  // the listener. Only its arguments do, so "first asked" is told once.
  expect(await open('second').isFirst).toEqual(['second', false])

  // A recording is still being saved.
  let isSaved = false
  first.app.onBeforeQuit((quit) => !isSaved && quit.hold())
  first.app.quit()
  const third = open('third')
  // The first one is leaving and answers only after its `ended`, so the timeout of 100 ms wins the
  // race.
  expect(await Promise.race([third.isFirst, new Promise((resolve) => setTimeout(resolve, 100, 'waits'))])).toBe('waits')
  isSaved = true
  first.app.quit()
  // The first has closed its server and answered with an empty text instead of "taken", so the
  // third tries again and gets the address.
  expect(await third.isFirst).toEqual(['third', true])
  expect(told).toEqual(['first asked', 'first stopped'])
  third.app.quit()
  await third.app.ended
  rmSync(folder, { recursive: true })
})
