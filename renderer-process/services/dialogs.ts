import type { Dialogs } from '#host/main/types.ts'
import { host } from '../host.ts'

/** Dialogs in windows of their own, for questions, files and folders. */
export const dialogs = host.service<Dialogs>('dialogs')
