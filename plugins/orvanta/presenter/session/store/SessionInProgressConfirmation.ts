import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ask } from '#ui-kit/modals/ask.tsx'
import { findStake } from './atStake.ts'
import { askToEnd } from './mayEnd.tsx'

const TYPES = namesOf('NO_DELIVERY', 'POLL', 'ASSESSMENT')

type ConfirmationType = keyof typeof TYPES

/** Asks before a delivery stops what runs in the session, or says that there is no delivery from here. */
export const SessionInProgressConfirmation = {
  TYPES,

  /** Rejects without a value unless the teacher confirms. */
  async showConfirmation(type: ConfirmationType): Promise<{ type: ConfirmationType }> {
    return (await isConfirmed(type)) ? { type } : Promise.reject()
  },
}

async function isConfirmed(type: ConfirmationType): Promise<boolean> {
  const { inProgress, noDeliveryFromOVD: body, noDeliveryFromOVDTitle, noDeliveryFromOVDCancelBtn } = lang.classSession
  if (type === TYPES.NO_DELIVERY) {
    const answers = [{ id: 'no', text: noDeliveryFromOVDCancelBtn }]
    await ask({ title: noDeliveryFromOVDTitle, body, answers, defaultAnswer: 'no' }).answer
    return false
  }
  const { title, noLabel: stay, yesLabel: act } = inProgress
  const message = type === TYPES.POLL ? inProgress.pollInProgressMessage : inProgress.assessmentInProgressMessage
  return askToEnd({ title, message, stay, act }, await findStake().catch(() => undefined))
}
