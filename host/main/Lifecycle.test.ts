import { expect, test } from 'vitest'
import type { AppInfo } from '../types.ts'
import { Lifecycle } from './Lifecycle.ts'
import { SharedState } from './SharedState.ts'

test('a quit is announced in order, waits while it is held, and then happens once', async () => {
  const nowhere = { x: 0, y: 0, width: 0, height: 0 }
  const state = new SharedState({ isRTL: false }, { bounds: nowhere, workArea: nowhere, scaleFactor: 1 })
  const told: string[] = []
  const app = new Lifecycle(
    {} as AppInfo,
    state,
    async () => {},
    async () => void told.push('stopped'),
  )
  let isUnsaved = true
  app.onBeforeQuit((quit) => {
    told.push(isUnsaved ? 'unsaved' : 'saved')
    if (isUnsaved) quit.hold()
  })
  app.onBeforeQuit(() => told.push('second'))

  app.quit()
  isUnsaved = false
  app.quit()
  app.quit()
  await app.ended
  expect(told).toEqual(['unsaved', 'second', 'saved', 'second', 'stopped'])
})
