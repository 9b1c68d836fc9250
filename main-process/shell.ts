import type { MainHost } from '#host/main/types.ts'
import type { Messages, WindowEvents } from '#renderer-process/constants/messages.ts'

/** The desktop host with the shell's own messages and events. */
export type Shell = MainHost<Messages, WindowEvents>
