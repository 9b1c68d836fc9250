import type { DeskService } from '#main-process/windows/Desk.ts'
import { host } from '../host.ts'

/** Whose desktop it is, main knows. */
export const desk = host.service<DeskService>('desk')
