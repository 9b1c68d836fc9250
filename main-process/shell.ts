import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import type { MainHost } from '#host/main/types.ts'
import type { PageKind } from '#host/types.ts'

/** The desktop host with the shell's own messages and events. */
export type Shell = MainHost<Messages, WindowEvents>

/** Those whose scripts come with the shell, and not from a school. */
export const OWN_PAGES: PageKind[] = ['shell', 'offline', 'whiteboard']
