import type { CookieService } from '#main-process/services/systemServices.ts'
import { host } from '../host.ts'

/** The cookies that all of the shell's windows share. */
export const cookies = host.service<CookieService>('cookies')
