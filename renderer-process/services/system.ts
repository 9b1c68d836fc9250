import type { SystemService } from '#main-process/services/systemServices.ts'
import { host } from '../host.ts'

/** Opens addresses and folders in the user's own programs, and shows desktop notices. */
export const system = host.service<SystemService>('system')
