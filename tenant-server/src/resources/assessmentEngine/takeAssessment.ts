/*
 * Leads a student through a delivery: finds or makes the sitting, begins it, moves from question
 * to question and ends it. The status goes from CREATED to STARTED in begin and to ENDED in
 * finishSitting, while place names the question the student stands at, or null once they are
 * through. Leaving and going to a question both let the route functions decide on stages and
 * progress, store the outcome with moveTo and answer with toStep. moveTo writes the place and its
 * seen mark together, and answering or flagging a question later depends on that mark.
 */
import { createHmac } from 'node:crypto'
import { toStudentQuestion } from '#question-types/rules/toStudentQuestion.ts'
import {
  type DeliveryDetails,
  ENGINE_REFUSALS,
  type QuestionSet,
  type QuestionStep,
  type StudentStart,
} from '../../../contract/assessmentEngine.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { refusal } from '../../http/refusal.ts'
import { followDelivery } from '../assignments/followAssignment.ts'
import { requireReleased } from '../assignments/rights.ts'
import { readDevice } from '../sessions/devices.ts'
import { learnerIdOf, type SessionCall } from '../sessions/records.ts'
import { readClock } from './clock.ts'
import { standingOf, toFeedBack, verdictOn } from './feedBack.ts'
import {
  type Attempt,
  byQuestion,
  type Delivery,
  enrol,
  findDelivery,
  findQuestion,
  findStudent,
  listAttempts,
  type Sitting,
  type StudentDelivery,
  saveStudent,
  withMark,
} from './records.ts'
import { findLearner, notFound, type StudentCall } from './rights.ts'
import {
  comesBack,
  findLeftOut,
  findNext,
  isJudged,
  isReached,
  isReturned,
  orderOf,
  type Progress,
  type Stage,
  shuffleStages,
} from './route.ts'
import { tellPresenters } from './runningDelivery.ts'

export const notAllowed = () => refusal(403, ENGINE_REFUSALS.notAllowed)

/** The caller's place in a delivery. Members of its session get one; anybody else must have been assigned. */
export function joinDelivery(call: StudentCall, assessmentToken: string): Sitting {
  const { db, user } = call
  const delivery = findDelivery(db, assessmentToken)
  if (!delivery) throw notFound(call)
  const learner = findLearner(call, delivery)
  // While the delivery has not ended, a learner goes through enrol at each join, and the device is
  // stored anew. It is read only for a learner without an account; for others it is set to null.
  if (learner && delivery.status !== 'ENDED') {
    const student = enrol(db, delivery.token, learnerIdOf(learner), learner.studentId ? undefined : learner.userName)
    const device = (!learner.accountId && readDevice(call.headers)) || null
    return { delivery, student: saveStudent(db, { ...student, device }) }
  }
  // A LIVE delivery that is still on can be joined only through its session, so a signed-in user
  // outside it gets the same answer as for an unknown token. Once it has ended, the student is
  // found by user id.
  const needsSession = delivery.kind === 'LIVE' && delivery.status !== 'ENDED'
  const student = user && !needsSession ? findStudent(db, delivery.token, user.id) : undefined
  if (!student) throw notFound(call)
  const sitting = requireReleased(call, { delivery, student })
  // Only self-paced work that hasn't begun goes on to followDelivery. The delivery is read again
  // afterwards, because the one in hand dates from before that call.
  if (delivery.kind !== 'SELF_PACED' || student.status !== 'CREATED') return sitting
  followDelivery(call, assessmentToken)
  return { ...sitting, delivery: findDelivery(db, assessmentToken)! }
}

/** Begins at the first question, or goes on at the student's place. */
export function startSitting(call: SessionCall, joined: Sitting): StudentStart {
  const { delivery } = joined
  requireUnpaused(delivery)
  const sitting = begin(call, joined)
  const { token, marks, status, place } = sitting.student
  const progress = progressOf(call, sitting)
  // A place that already has an answer or a skip counts as left. Without this check, coming back
  // to a question that was never dealt with could be reported as a return.
  const wasLeft = place !== null && !progress.isLeftOut(place)
  return {
    ...toStep(call, sitting),
    isReturned: wasLeft && isReturned(stagesOf(sitting), place, place, progress),
    studentAssessmentToken: token,
    assessmentDetails: toDetails(delivery),
    flaggedQuestionIds: marks.flagged,
    hasFinished: status === 'ENDED',
  }
}

/** A request that is repeated names a question that has been left already, and so skips none. */
export function leaveQuestion(call: SessionCall, sitting: Sitting, questionId: string): QuestionStep {
  const { delivery, student } = sitting
  requireUnpaused(delivery)
  // The work was given back to begin anew, and this page is still open from before.
  if (student.status === 'CREATED') return toStep(call, begin(call, sitting))
  // This also catches a student who has ended or whose time is over. They get the step for where
  // they stand, which then carries no question.
  if (student.place !== questionId || !isAtWork(call, sitting)) return toStep(call, sitting)
  const isDone =
    student.marks.skipped.includes(questionId) || listAttempts(call.db, student.token, { questionId }).length
  // Without free navigation a question must be answered or skipped before the student can leave
  // it.
  if (!isDone && !delivery.settings.allowNavigateQuestionSet) throw notAllowed()
  const [stages, progress] = [stagesOf(sitting), progressOf(call, sitting)]
  const following = findNext(stages, questionId, progress)
  // When nothing follows, free navigation still leads back to a question that was left out. If
  // there is none, next is null, and moveTo then leaves the student without a place.
  const next = following ?? (delivery.settings.allowNavigateQuestionSet ? findLeftOut(stages, progress) : null)
  // Stages and progress were taken before the move, so isReturned judges by how things stood when
  // the student left the question.
  return { ...toStep(call, moveTo(call, sitting, next)), isReturned: isReturned(stages, questionId, next, progress) }
}

export function gotoQuestion(call: SessionCall, sitting: Sitting, questionId: string): QuestionStep {
  const { delivery, student } = sitting
  requireUnpaused(delivery)
  // A repeated request finds the student there already, and so gets the step without another save
  // or another message to the presenters.
  if (student.place === questionId || !isAtWork(call, sitting)) return toStep(call, sitting)
  if (!delivery.settings.allowNavigateQuestionSet) throw notAllowed()
  if (!isReached(stagesOf(sitting), questionId, progressOf(call, sitting))) throw notAllowed()
  return toStep(call, moveTo(call, sitting, questionId))
}

/**
 * Looks at neither the pause nor the clock; the only condition is that the student has seen the
 * question.
 */
export function flagQuestion({ db }: SessionCall, { student }: Sitting, questionId: string, isFlagged: boolean): void {
  if (!student.marks.seen.includes(questionId)) throw notAllowed()
  saveStudent(db, withMark(student, 'flagged', questionId, isFlagged))
}

export function listQuestionSet({ db, now }: SessionCall, sitting: Sitting): QuestionSet {
  const { delivery, student } = sitting
  const { seen, skipped, flagged } = student.marks
  // Those that are still to come may be long.
  const readQuestion = (id: string) => findQuestion(db, delivery.token, id)!
  // The attempts of all questions are read in one go and then looked up by question, instead of
  // once for each entry of the list.
  const attemptsAt = byQuestion(listAttempts(db, student.token))
  // The numbers follow the student's own order. With shuffled questions, number 1 for one student
  // may be number 4 for another.
  const questionSet = orderOf(stagesOf(sitting)).map((questionId, index) => {
    const attempts = attemptsAt(questionId)
    const { status, retries } = standingOf(delivery.settings, attempts)
    const isSeen = seen.includes(questionId)
    return {
      questionId,
      questionNumber: index + 1,
      // The teacher's own text may hold the words of its blanks.
      questionText: isSeen ? toStudentQuestion(readQuestion(questionId), student.seed).instructions : undefined,
      questionStatus: attempts.length > 0 ? status : undefined,
      attemptId: attempts.at(-1)?.id,
      seen: isSeen,
      skipped: attempts.length === 0 && skipped.includes(questionId),
      flagged: flagged.includes(questionId),
      numberOfRetriesRemaining: retries,
    }
  })
  return { questionSet, round: student.marks.round ?? '', ...readClock(sitting, now) }
}

/**
 * After the student has turned in the work, it stays as it is: the teacher may give it back to be gone on with. A page from
 * before they have begun anew ends only what it shows. Whom the end has interrupted hasn't finished.
 */
export function finishSitting(call: SessionCall, { delivery, student, turnedInAt }: Sitting, round?: string): void {
  // Only a student at work is ended, so a second call changes nothing and the presenters hear of
  // it once.
  if (student.status !== 'STARTED' || turnedInAt !== undefined || delivery.status === 'ENDED') return
  // A page that still names round 'r1' while the marks hold 'r2' ends nothing. Without a round,
  // whatever is current is ended.
  if (round !== undefined && round !== (student.marks.round ?? '')) return
  saveStudent(call.db, { ...student, status: 'ENDED', place: null })
  tellPresenters(call, delivery, SESSION_MESSAGE_TYPES.END_STUDENT_ASSESSMENT, { studentId: student.studentId })
}

export function toDetails({ title, settings, outline: { stages } }: Delivery): DeliveryDetails {
  // One stage with a threshold is enough. The comparison is with undefined, so a threshold of 0
  // counts too.
  const leveled = stages.some(({ threshold }) => threshold !== undefined)
  return { ...settings, title, leveled, questionCount: orderOf(stages).length }
}

export function requireUnpaused({ status }: Delivery): void {
  if (status === 'PAUSED') throw refusal(409, ENGINE_REFUSALS.paused)
}

/**
 * Acts only on a student who hasn't begun and still has time. Any other sitting comes back as it
 * is, so calling this again keeps startedAt and place.
 */
function begin(call: SessionCall, sitting: Sitting): Sitting {
  if (sitting.student.status !== 'CREATED' || readClock(sitting, call.now).isOver) return sitting
  const student = { ...sitting.student, status: 'STARTED' as const, startedAt: call.now }
  // The new status and start time are not saved here: moveTo stores them in the same write as the
  // place.
  return moveTo(call, { ...sitting, student }, orderOf(stagesOf(sitting))[0]!)
}

/**
 * The status alone is not enough, because it can still be STARTED after the time has run out.
 */
function isAtWork({ now }: SessionCall, sitting: Sitting): boolean {
  return sitting.student.status === 'STARTED' && !readClock(sitting, now).isOver
}

/**
 * The shuffled order is not kept but made again at each call. Numbers, next question and
 * reachability agree only as long as the same seed gives the same order.
 */
function stagesOf({ delivery: { outline, settings }, student }: Sitting): Stage[] {
  return settings.randomizeQuestion ? shuffleStages(outline.stages, student.seed) : outline.stages
}

function progressOf({ db }: SessionCall, { delivery, student }: Sitting): Progress {
  // Read once, when the progress is made. An answer stored later doesn't show in it, so each
  // request makes its own.
  const attemptsAt = byQuestion(listAttempts(db, student.token))
  // A late answer opens the next level without waiting for the teacher.
  const isRight = (last?: Attempt) => last !== undefined && verdictOn({ ...last, isLate: false }) === 'CORRECT'
  return {
    isSeen: (id) => student.marks.seen.includes(id),
    isRight: (id) => isRight(attemptsAt(id).at(-1)),
    // Left out means neither answered nor skipped. A skipped question therefore doesn't count.
    isLeftOut: (id) => attemptsAt(id).length === 0 && !student.marks.skipped.includes(id),
    // Needs both a retry that is left and a question that isJudged accepts. The question is only
    // fetched when retries remain.
    isOpen: (id) =>
      standingOf(delivery.settings, attemptsAt(id)).retries > 0 && isJudged(findQuestion(db, delivery.token, id)!),
  }
}

function moveTo(call: SessionCall, { delivery, student }: Sitting, place: string | null): Sitting {
  // With null for a place, no question is marked as seen, and the presenters get null as the
  // question's id. The save comes before the message, so they aren't told of a place that wasn't
  // stored.
  const moved = saveStudent(call.db, { ...(place ? withMark(student, 'seen', place) : student), place })
  const where = { studentId: student.studentId, questionId: place }
  tellPresenters(call, delivery, SESSION_MESSAGE_TYPES.CURRENT_QUESTION, where)
  return { delivery, student: moved }
}

/** From what is seen of one question's order, nobody can work out another's, nor the right one. */
function seedOf({ seed }: StudentDelivery, questionId: string): string {
  return createHmac('sha256', seed).update(questionId).digest('hex')
}

function toStep(call: SessionCall, sitting: Sitting): QuestionStep {
  const { db, now } = call
  const { delivery, student } = sitting
  const { place: questionId, marks } = student
  const step = { ...readClock(sitting, now), round: marks.round ?? '' }
  // The clock and the round are sent in any case, but a student without a place, not at work or
  // out of time gets no question.
  if (!questionId || !isAtWork(call, sitting)) return { ...step, questionData: {} }
  const question = findQuestion(db, delivery.token, questionId)!
  const attempts = listAttempts(db, student.token, { questionId, withCards: true, isWhole: true })
  const stages = stagesOf(sitting)
  const { allowSkipQuestion, allowNavigateQuestionSet } = delivery.settings
  // seedOf yields the same seed each time for the same student and question, so the question looks
  // the same when it is shown again. The number is the position in the student's own order,
  // counted from 1. A skip is final only where skipping is allowed, navigation is not, and the
  // question doesn't come back.
  const questionData = {
    ...toStudentQuestion(question, seedOf(student, questionId)),
    assessmentSectionId: question.assessmentSectionId,
    questionNumber: orderOf(stages).indexOf(questionId) + 1,
    isSkipFinal: allowSkipQuestion && !allowNavigateQuestionSet && !comesBack(stages, questionId),
    feedBack: attempts.length > 0 ? toFeedBack(question, delivery.settings, attempts) : undefined,
  }
  return { ...step, questionData }
}
