import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ask, type Question } from '#ui-kit/modals/ask.tsx'

const TYPES = namesOf('NO_DELIVERY', 'POLL', 'ASSESSMENT')

type ConfirmationType = keyof typeof TYPES

/** Asks before a delivery stops what runs in the session, or says that there is no delivery from here. */
export const SessionInProgressConfirmation = {
  TYPES,

  /** Rejects without a value unless the teacher confirms. */
  async showConfirmation(type: ConfirmationType): Promise<{ type: ConfirmationType }> {
    const answer = await ask({ ...toQuestion(type), defaultAnswer: 'no' }).answer
    return answer === 'yes' ? { type } : Promise.reject()
  },
}

function toQuestion(type: ConfirmationType): Question {
  const { inProgress, noDeliveryFromOVD, noDeliveryFromOVDTitle, noDeliveryFromOVDCancelBtn } = lang.classSession
  if (type === TYPES.NO_DELIVERY) {
    const answers = [{ id: 'no', text: noDeliveryFromOVDCancelBtn }]
    return { title: noDeliveryFromOVDTitle, body: noDeliveryFromOVD, answers }
  }
  return {
    title: inProgress.title,
    body: type === TYPES.POLL ? inProgress.pollInProgressMessage : inProgress.assessmentInProgressMessage,
    answers: [
      { id: 'no', text: inProgress.noLabel },
      { id: 'yes', text: inProgress.yesLabel, buttonType: 1, icon: 'caution' },
    ],
  }
}
