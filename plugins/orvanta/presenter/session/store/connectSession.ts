import { lang } from '#foundation/locale/lang.ts'
import { ClassSessionStore } from './ClassSessionStore.ts'
import { mayEnd } from './mayEnd.tsx'

/**
 * Sees to it that the teacher's running session is one with this class. False when she lets the session go on in which
 * students are, or something runs.
 */
export async function connectSession(classId: string): Promise<boolean> {
  await ClassSessionStore.refreshSession()
  if (ClassSessionStore.sessionState.sectionId === classId) return true
  const { title, message, cancel: stay, continue: act } = lang.elementOpenClass.changeClass.confirmation
  if (!(await mayEnd({ title, message, stay, act }))) return false
  await ClassSessionStore.connectToClass(classId)
  return true
}
