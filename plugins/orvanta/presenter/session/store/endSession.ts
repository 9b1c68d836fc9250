import { lang } from '#foundation/locale/lang.ts'
import { findStake } from './atStake.ts'
import { ClassSessionStore } from './ClassSessionStore.ts'
import { askToEnd } from './mayEnd.tsx'

/**
 * Ends the teacher's session. Its code is void afterwards, also for those whose phones sleep, so she is asked once anybody
 * has joined. False when she lets it go on.
 */
export async function endSession(): Promise<boolean> {
  const { title, end: act } = lang.classSession.atStake
  const stake = await findStake(undefined, true)
  if (stake && !(await askToEnd({ title, act }, stake))) return false
  await ClassSessionStore.connectToClass('')
  return true
}
