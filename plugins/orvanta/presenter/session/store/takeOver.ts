import { lang } from '#foundation/locale/lang.ts'
import { ClassSessionController } from '../ClassSessionController.ts'
import { findStake } from './atStake.ts'
import { askToEnd } from './mayEnd.tsx'

/** Brings a colleague's learners to the teacher's own session with the class. What has begun there isn't ended unasked. */
export async function takeOver(): Promise<void> {
  const session = await ClassSessionController.findColleague()
  if (!session.sessionToken) return
  const stake = await findStake(Promise.resolve(session))
  const { takeOver: act } = lang.classSession.colleague
  const isBusy = stake?.assessmentName || stake?.isPolling
  if (isBusy && !(await askToEnd({ title: act, act }, stake))) return
  await ClassSessionController.takeOver(session.sessionToken)
}
