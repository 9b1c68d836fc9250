import { STORAGE } from '../../constants/STORAGE.ts'
import { LocalStore } from '../../utils/LocalStore.ts'

/** When the application ran for the first time, in milliseconds; the first to ask makes it now. */
export function firstRunDate(): number {
  const known = LocalStore.getValue<number>(STORAGE.FIRST_RUN_DATE)
  if (known) return known
  const now = Date.now()
  LocalStore.setValue(STORAGE.FIRST_RUN_DATE, now)
  return now
}
