import { logService } from '#common/LogService.ts'
import type { Messages } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { HostWindow } from '#host/main/types.ts'
import { EntitySaver } from '../services/entities/saveEntity.ts'
import { Whiteboards } from '../services/lesson/Whiteboards.ts'
import type { Shell } from '../shell.ts'

/** A page that hangs must not keep the application from ending. */
const PATIENCE = 4000
/** A slow computer takes long to store a long day. */
const STORING_PATIENCE = 60_000

/** The pages that are just storing their work, and may be unable to answer meanwhile. */
const storing = new WeakSet<object>()

/**
 * Brings all that the page shows into its working copy. False when the page says that this has failed. Builder and
 * whiteboard pages bring `writeWork`.
 */
export async function writeWork({ page }: HostWindow<Messages>): Promise<boolean> {
  const late = (patience: number) => new Promise<true>((resolve) => setTimeout(resolve, patience, true).unref())
  const yes = () => true
  const isAlive = Promise.race([page.evaluate('0').then(yes, yes), late(PATIENCE).then(() => storing.has(page))])
  const written = page.evaluate<void>('globalThis.writeWork?.()').then(
    () => true,
    (error) => {
      logService.warn(`openWork -> ${page.windowId}`, error)
      return false
    },
  )
  return Promise.race([written, isAlive.then((goesOn) => !goesOn || late(STORING_PATIENCE))])
}

/** Before a close that the teacher wishes: she may stay with what can't be written. Pressed again, it asks no second time. */
export function mayClose(window: HostWindow<Messages>): Promise<boolean> {
  const decision = decisions.get(window) ?? decide(window).finally(() => decisions.delete(window))
  decisions.set(window, decision)
  return decision
}

const decisions = new WeakMap<object, Promise<boolean>>()

async function decide(window: HostWindow<Messages>): Promise<boolean> {
  if (await writeWork(window)) return true
  // A page that has gone meanwhile asks nothing.
  return window.page.evaluate<boolean>('globalThis.mayLoseWork()').catch(() => true)
}

/**
 * However the application is ended, by its menu or by a logout, the pages first write the last second of work, and what is
 * on the whiteboard becomes a file.
 */
export function registerOpenWork({ app, dialogs, messages, system, windows }: Shell): void {
  messages.on(
    'work-storing',
    (page, isStoring) => void (isStoring ? storing.add(page) : storing.delete(page)),
    OWN_PAGES,
  )
  const whiteboards = new Whiteboards({ app, system }, new EntitySaver({ app, dialogs }))
  let state: 'open' | 'writing' | 'written' = 'open'
  app.onBeforeQuit((quit) => {
    const editing = [WINDOW_ID.BUILDER, WINDOW_ID.WHITEBOARD].flatMap((id) => windows.get(id) ?? [])
    if (state === 'written' || (state === 'open' && editing.length === 0)) return
    quit.hold()
    if (state === 'writing') return
    state = 'writing'
    const end = async () => {
      await Promise.all(editing.map(writeWork))
      windows.get(WINDOW_ID.WHITEBOARD)?.close()
      await whiteboards.end().catch((error) => logService.error('openWork -> end', error))
      state = 'written'
      app.quit()
    }
    void end()
  })
}
