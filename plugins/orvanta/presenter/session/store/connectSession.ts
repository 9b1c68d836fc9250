import { lang } from '#foundation/locale/lang.ts'
import { ask } from '#ui-kit/modals/ask.tsx'
import { ClassSessionStore } from './ClassSessionStore.ts'

/**
 * Sees to it that the teacher's running session is one with this class. False when she lets the session go on in which
 * students are.
 */
export async function connectSession(classId: string): Promise<boolean> {
  await ClassSessionStore.refreshSession()
  if (ClassSessionStore.sessionState.sectionId === classId) return true
  await ClassSessionStore.refreshConnectedUsers()
  if (ClassSessionStore.connectedUsers.length > 0 && !(await askToReplace())) return false
  await ClassSessionStore.connectToClass(classId)
  return true
}

async function askToReplace(): Promise<boolean> {
  const { title, message, cancel, continue: goOn } = lang.elementOpenClass.changeClass.confirmation
  const answers = [
    { id: 'no', text: cancel },
    { id: 'yes', text: goOn, buttonType: 1 as const },
  ]
  return (await ask({ title, body: message, answers }).answer) === 'yes'
}
