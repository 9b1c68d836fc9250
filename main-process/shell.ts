import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import type { MainHost } from '#host/main/types.ts'

/** The desktop host with the shell's own messages and events. */
export type Shell = MainHost<Messages, WindowEvents>
