/*
 * Takes one answer or skip from a student, holds it against the sitting's clock, place and
 * retries, and stores an answer as a graded attempt. An attempt with the same id is looked for
 * first and its reply given again; only a new request goes on through the refusals to reading,
 * grading and storing. The attempts are read again after the insert, so the feedback covers the
 * answer just stored. A stored answer and a marked skip both end in tellResponse, which sends the
 * presenters the new result for that question.
 */
import type { IncomingHttpHeaders } from 'node:http'
import type { Question } from '#assessment/model/Question.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { type Answer, chosenIds, InvalidAnswer } from '#question-types/rules/Answer.ts'
import { type Grade, grade } from '#question-types/rules/grade.ts'
import { isSendable } from '#question-types/rules/isSendable.ts'
import { rulesOf } from '#question-types/rules/kinds/rulesOf.ts'
import { toStudentQuestion } from '#question-types/rules/toStudentQuestion.ts'
import { type Signs, signsOf } from '#question-types/rules/typedAnswers.ts'
import { type AnswerReply, ENGINE_REFUSALS } from '../../../contract/assessmentEngine.ts'
import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { LongJson } from '../../http/LongJson.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Store } from '../../store/Store.ts'
import type { SessionCall } from '../sessions/records.ts'
import { spendAsLearner } from '../sessions/spendAsLearner.ts'
import { readClock, takesAnswers } from './clock.ts'
import { standingOf, toFeedBack } from './feedBack.ts'
import { readAnswer, type Submission } from './readAnswer.ts'
import {
  type Attempt,
  findCard,
  findQuestion,
  insertAttempt,
  listAttempts,
  type Sitting,
  saveStudent,
  withMark,
} from './records.ts'
import { toQuestionResult } from './results.ts'
import { tellPresenters } from './runningDelivery.ts'
import { notAllowed, requireUnpaused } from './takeAssessment.ts'

/** Milliseconds. */
const DAY = 24 * 60 * 60_000

/**
 * The drawing leaves as LongJson instead of the contract's own type for it; everything else in the
 * reply is as the contract has it.
 */
type Reply = Omit<AnswerReply, 'jsonAnswer'> & { jsonAnswer?: LongJson }

const invalid = () => refusal(400, ENGINE_REFUSALS.invalidAnswer)

/** Grades and stores an answer once, however often it is sent. A skip stores none, and gets only the clock. */
export function submitAnswer(
  call: SessionCall & { headers: IncomingHttpHeaders },
  sitting: Sitting,
  sent: Submission,
): Reply {
  const { db, now } = call
  const { delivery, student } = sitting
  const { activityId: questionId, attemptId: id = generateHouseId() } = sent
  const { settings } = delivery
  const { seen, round = '' } = student.marks
  const question = findQuestion(db, delivery.token, questionId)
  // The question must have been shown to this student before. A request that names no round counts
  // as one of the current round; one that says 'r1' while the marks hold 'r2' is refused.
  if (!question || !seen.includes(questionId) || (sent.round ?? round) !== round) throw notAllowed()
  const clock = readClock(sitting, now)
  // Needs at least one attempt, because the drawing is that of the last. isLate is put in only
  // when it is true.
  const reply = (attempts: Attempt[], isLate?: boolean) => ({
    ...toFeedBack(question, settings, attempts),
    ...readDrawing(db, attempts.at(-1)!),
    ...clock,
    ...(isLate && { isLate }),
  })
  const readAttempts = () => listAttempts(db, student.token, { questionId, isWhole: true })
  const earlier = readAttempts()
  // A repeat is answered as it was the first time: with attempts a, b and c stored, sending b
  // again gives feedback on a and b only. This stands before the pause check and the retry check,
  // so a repeat gets through both.
  const repeated = earlier.findIndex((attempt) => attempt.id === id)
  if (repeated >= 0) return reply(earlier.slice(0, repeated + 1), earlier[repeated]!.isLate)

  requireUnpaused(delivery)
  // When time runs out, the first of a student's devices to hand in ends the work for the others, too.
  const isLate = (student.status === 'ENDED' && !clock.isOver) || !takesAnswers(sitting, now)
  // Who is through hands in all that was begun, and it counts as it stands.
  const isThrough = clock.isOver || student.place === null
  // Work handed in at the end may be unfinished. If the question has no attempt yet, the
  // isSendable check further down is passed over for it.
  const isLeftOver = isThrough && earlier.length === 0
  // The student stands at another question, can't navigate freely, and is still at work.
  const isPassed = student.place !== questionId && !settings.allowNavigateQuestionSet && !isThrough
  const last = earlier.at(-1)
  // basedOn names the last attempt the sender knew of. If a newer one is stored, the sender gets
  // that instead and nothing is added; a request without basedOn is not compared.
  if (last && sent.basedOn !== undefined && sent.basedOn !== last.id)
    return { ...reply(earlier), isOvertaken: true, ...(isPassed && { numberOfRetriesRemaining: 0 }) }
  // On another device the student has gone on already.
  if (isPassed && sent.skipped) return clock
  if (isPassed) throw notAllowed()
  if (sent.skipped) {
    if (sitting.turnedInAt !== undefined) throw refusal(409, ENGINE_REFUSALS.ended)
    // A late skip is neither marked nor told to the presenters. The reply is the clock in both
    // cases.
    if (!isLate) skip(call, sitting, question)
    return clock
  }
  if (standingOf(settings, earlier).retries === 0) throw refusal(409, ENGINE_REFUSALS.resubmitExceeded)
  const { answer, card } = readAnswer(question, sent)
  const copy = toStudentQuestion(question, student.seed)
  // Two chosen options where exactly one is correct make the answer invalid, not wrong, so no
  // attempt is used up.
  const choosesTooMany = copy.numberOfCorrectOptions === 1 && chosenIds(answer).length > 1
  // The search above saw only this question's attempts. This one finds an id that the same student
  // has already used at another question.
  const isIdUsed = db.one('SELECT 1 FROM attempt WHERE student_token = ? AND id = ?', student.token, id)
  if (isIdUsed || choosesTooMany || !(isLeftOver || isSendable(copy, answer))) throw invalid()
  // Counts the bytes of the answer's JSON and of the card together. It comes before the insert, so
  // if it throws, nothing has been stored.
  spendAsLearner(call, student.token, Buffer.byteLength(JSON.stringify(answer) + (card ?? '')))

  const signs = signsOf(languageOf(call.headers), delivery.language ?? undefined)
  // The response time is held between zero and one day: -5 becomes 0, and 90000000 becomes
  // 86400000. A missing one counts as 0.
  const attempt = {
    id,
    studentToken: student.token,
    questionId,
    responseTime: Math.round(Math.min(Math.max(sent.responseTime ?? 0, 0), DAY)),
    answer,
    card,
    grade: judge(question, answer, signs),
    isLate,
  }
  insertAttempt(db, now, attempt)
  tellResponse(call, sitting, questionId)
  return reply(readAttempts(), isLate)
}

/** It may be long, and is only passed on. */
function readDrawing(db: Store, attempt: Attempt): { jsonAnswer: LongJson | undefined } {
  const card = findCard(db, attempt)
  return { jsonAnswer: card === null ? undefined : new LongJson(() => [card]) }
}

/**
 * Sets the mark but leaves the student's place alone; moving on is a request of its own, handled
 * by leaveQuestion.
 */
function skip(call: SessionCall, { delivery, student }: Sitting, question: Question): void {
  // Even where skipping is not allowed, a question whose type has no rules can be skipped.
  if (!delivery.settings.allowSkipQuestion && rulesOf(question.activityType?.id)) throw notAllowed()
  const marked = withMark(student, 'skipped', question.id)
  tellResponse(call, { delivery, student: saveStudent(call.db, marked) }, question.id)
}

/**
 * An InvalidAnswer thrown while grading becomes the same refusal as the checks above give. Any
 * other error goes on unchanged.
 */
function judge(question: Question, answer: Answer, signs: Signs): Grade {
  try {
    return grade(question, answer, signs)
  } catch (error) {
    throw error instanceof InvalidAnswer ? invalid() : error
  }
}

function tellResponse(call: SessionCall, sitting: Sitting, questionId: string): void {
  const attempts = listAttempts(call.db, sitting.student.token, { questionId })
  const result = toQuestionResult(sitting, questionId, attempts)
  tellPresenters(call, sitting.delivery, SESSION_MESSAGE_TYPES.STUDENT_RESPONSE, result)
}
