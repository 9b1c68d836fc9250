/*
 * Reads back the running activity and the lesson's history for a session that already exists.
 * Polls and assessment are loaded side by side, and each falls back by itself, so a failure in one
 * leaves the other's result usable. Along the way loadPolls also joins or stops the master poll to
 * match what it finds.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { activityServices, type Polls } from '../activityServices.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { type PresenterSessionState, type QuestionSession, QuestionSessionSchema } from '../sessionRecords.ts'
import { isRunning } from './sessionActivity.ts'

const { POLL, ASSESSMENT } = CONSTANTS.QUESTION_SET_MODE

type Loaded = Pick<PresenterSessionState, 'sessionActivity' | 'pollHistory' | 'assessmentHistory'>

/** What runs in a session that a page has opened or found again. What can't be read is left out, and presenting goes on. */
export async function loadSessionActivity(session: PresenterSessionState): Promise<Loaded> {
  const polls = await activityServices.polls()
  const [history, assessment] = await Promise.all([
    loadPolls(polls, session).catch((): Loaded => ({})),
    session.assessmentToken ? loadAssessment(session).catch(() => undefined) : undefined,
  ])
  // A running assessment wins over a running poll, and null states plainly that nothing runs.
  return { ...history, sessionActivity: assessment ?? history.sessionActivity ?? null }
}

export function findLessonPolls(polls: Polls, session: PresenterSessionState): Promise<QuestionSession[]> {
  return polls.findPollsByLesson(session.lessonId ?? session.bluePrintLessonId, session.sectionId)
}

async function loadAssessment({ userToken = '', assessmentToken = '' }: PresenterSessionState) {
  const { userAssessmentStateDTO: state } = await ClassroomSessionService.getUserSessionStatus(userToken)
  // isRunning looks at status, so the assessment's own status is copied there. Without a state it
  // is undefined, which counts as not running.
  const activity: QuestionSession = { ...state, status: state?.assessmentTokenStatus, questionSetMode: ASSESSMENT }
  if (!isRunning(activity)) return undefined
  const [results] = await (await activityServices.deliveries()).getAssessmentResults(assessmentToken).catch(() => [])
  const finished = results?.students?.filter(({ hasCompleted }) => hasCompleted) ?? []
  // Finished students become responses that hold just an identifier, the same shape
  // hearStudentFinish adds live. Without results the list is empty.
  return { ...activity, responses: finished.map(({ studentId }) => ({ userIdentifier: studentId })) }
}

async function loadPolls(polls: Polls, session: PresenterSessionState): Promise<Loaded> {
  const { lessonId, sectionId, sessionToken } = session
  const [pollHistory, count] = await Promise.all([
    findLessonPolls(polls, session),
    lessonId && sectionId ? polls.getAssessmentCountForLesson(lessonId, sectionId).catch(() => undefined) : undefined,
  ])
  // A count of 2 gives true and 0 gives false, while undefined means that it couldn't be read or
  // wasn't asked for.
  const history = { pollHistory, assessmentHistory: count === undefined ? undefined : count > 0 }
  // A colleague who has the same class may have asked on the same lesson since.
  const own = pollHistory.find((poll) => isRunning(poll) && (poll.sessionToken ?? sessionToken) === sessionToken)
  // A poll that carries no sessionToken passed the test above as this session's own.
  if (!own?.id) {
    polls.stopMasterPoll()
    return history
  }
  const running: QuestionSession = QuestionSessionSchema.optimize({ ...own, questionSetMode: POLL })
  polls.joinMasterPoll(running)
  // If the answers can't be read, the poll is still shown as running, with none.
  const responses = await polls.getPollResponses(own.id, true).catch(() => [])
  return { ...history, sessionActivity: { ...running, responses } }
}
