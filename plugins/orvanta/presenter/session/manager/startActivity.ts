import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { namePollCard, PollTypeNaming } from '../../polls/results/PollTypeNaming.ts'
import { activityServices, POLL_START_OPERATIONS } from '../activityServices.ts'
import { ClassSessionMessageFactory } from '../messages/ClassSessionMessageFactory.ts'
import { onceConnected } from '../onceConnected.ts'
import { requireConnection } from '../requireConnection.ts'
import type { PresenterSessionManager } from './PresenterSessionManager.ts'

export interface PollRequest {
  /** A key of `POLL_START_OPERATIONS`. */
  pollType: string
  /** The number of options of a multiple choice, the kind of a scale. */
  pollOptions?: unknown
  /** Of the new poll's bubble, when it is asked from a polling card. */
  position?: Point
}

/** Asks a poll about a card, and has the lesson get the poll's own card at `index`. */
export async function startPoll(
  manager: PresenterSessionManager,
  request: PollRequest,
  card?: NewCard,
  index?: number,
) {
  const { pollType, pollOptions, position } = request
  await requireConnection()
  // On a polling card it can be pressed before the page is in its session.
  await manager.ready
  await manager.stopActivityForPoll()
  refuseWhileBusy(manager, lang.presenter.error.pollInProgress)
  if (!Object.hasOwn(POLL_START_OPERATIONS, pollType)) throw lang.presenter.error.invalidPoll
  const polls = await activityServices.polls()
  const pollCard = await manager.getPollCardContext(card, pollType === 'creative')
  await manager.resumeSession()
  polls.setCurrentLessonId(manager.state.lessonId)
  polls.setCurrentCard(pollCard)
  const operation = POLL_START_OPERATIONS[pollType as keyof typeof POLL_START_OPERATIONS]
  const options =
    pollType === 'scale' ? (pollOptions ?? 'agreement') : pollType === 'multiple' ? pollOptions : undefined
  // Each operation knows the options of its own kind.
  const poll = await polls[operation](options as never)
  manager.setActivityInProgress(true)
  const pollName = namePollCard(PollTypeNaming.getPollTypeName(poll))
  const data = { parentId: card?.segment?.id, pollId: poll.id, pollName, index, position }
  return manager.params.onCardEvent?.({ src: manager, type: CARD_EVENT.ADD_POLL, data })
}

/** Starts an assessment, or the section of it that a card stands for. Only the server ends it when its time is up. */
export async function startAssessment(
  manager: PresenterSessionManager,
  card: NewCard,
  assessmentId: string | null,
  options: unknown,
): Promise<void> {
  const { assessmentInProgress, assessmentStartError } = lang.presenter.error
  refuseWhileBusy(manager, assessmentInProgress)
  const { assessment, lesson, lessonId, sectionId, sessionToken = '', userToken } = manager.state
  const id = assessmentId ?? assessment?.id ?? ''
  const assessmentSectionId = card.assessmentSection?.id
  const deliveries = await activityServices.deliveries()
  await manager.resumeSession(CONSTANTS.QUESTION_SET_MODE.ASSESSMENT)
  manager.setActivityInProgress(true)
  let assessmentToken: string | undefined
  try {
    assessmentToken = (await deliveries.startAssessment(id, sectionId, assessmentSectionId, options)).assessmentToken
    await deliveries.bindAssessmentTokenToSession(assessmentToken, sessionToken, lesson?.id ?? lessonId, userToken)
  } catch (error) {
    ErrorLog.warn('PresenterSessionManager -> startAssessment', error)
    manager.setActivityInProgress(false)
    // Nobody could see or stop a delivery that belongs to no session.
    if (assessmentToken) await deliveries.stopAssessment(assessmentToken).catch(() => undefined)
    throw assessmentStartError
  }
  await manager.beginActivity({
    assessmentId: id,
    assessmentToken,
    ...(assessmentSectionId && { card, assessmentSectionId }),
  })
  const message = await ClassSessionMessageFactory.assessmentStart({ assessmentToken })
  // The clock runs already, and the learners hear of it from nobody else.
  await onceConnected(async () => manager.transmitters.session?.transmit(message))
}

/** A refusal clears the mark, so that a teacher who asks again gets past an activity that is stuck. */
function refuseWhileBusy(manager: PresenterSessionManager, reason: string): void {
  if (!manager.refusesStart) return
  manager.setActivityInProgress(false)
  throw reason
}
