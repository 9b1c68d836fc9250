import type { PreferencesStore } from '#main-process/services/preferences.ts'
import { host } from '../host.ts'

/** What the teacher has set for this computer. */
export const preferencesService = host.service<PreferencesStore>('preferences')
