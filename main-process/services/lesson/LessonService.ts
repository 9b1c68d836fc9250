import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { Shell } from '../../shell.ts'

/** Tells the wheel that the whiteboard was left. */
export function registerLessonService({ messages, windows }: Shell): void {
  messages.on('whiteboard-exit', () => windows.get('wheel')?.page.send('whiteboard-exited'), OWN_PAGES)
}
