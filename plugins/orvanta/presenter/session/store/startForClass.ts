import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { ClassSessionController } from '../ClassSessionController.ts'
import { findStake } from './atStake.ts'
import { askToEnd } from './mayEnd.tsx'

/**
 * Starts a class's session. A colleague who teaches it too may have left theirs open, and can't be asked to end it: then
 * the teacher decides. False when she leaves it to them.
 */
export async function startForClass(classId: string): Promise<boolean> {
  const code = await ClassSessionController.getSessionCode(classId)
  try {
    await ClassroomSessionService.startSession(code)
  } catch (reason) {
    if (reason !== SESSION_REFUSALS.tooMany) throw reason
    if (!(await mayTakeOver(classId))) return false
    await ClassroomSessionService.startSession(code, { takesOver: true })
  }
  return true
}

async function mayTakeOver(classId: string): Promise<boolean> {
  const holder = await ClassSessionController.findHolder(classId)
  const { title, message, act } = lang.classSession.takeOver
  const question = {
    title,
    message: stringFormat(message, holder.teacherName),
    act,
    cancel: lang.elementModal.cancelLabel,
  }
  return !holder.sessionToken || askToEnd(question, await findStake(holder))
}
