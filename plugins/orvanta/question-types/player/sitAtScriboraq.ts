/*
 * Lets the player run an assessment over an event bus, where a question is requested by number and
 * comes back as a message. The question that came last is kept as `current`: submitting an answer
 * reads it, and the next number is counted from it, so a question must have arrived before an
 * answer is submitted. What was answered or skipped is remembered only here, in memory, and the
 * question list is built from that.
 */
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import type { OptionAnswer } from '#question-types/rules/Answer.ts'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { labelledOptions } from '#question-types/rules/trueFalseSets.ts'
import type { DeliveredQuestion, QuestionStep } from '#tenant-server/contract/assessmentEngine.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'
import type { Sitting, SittingSetting } from './Sitting.ts'

/** What is asked over the event bus never fails by itself. */
const PATIENCE = 30_000
const NO_CLOCK = { remainingTime: null, isOver: false }

/** An assessment that the authoring application presents: questions are asked for by number, and nothing is graded. */
export function sitAtScriboraq(setting: SittingSetting): Sitting {
  const { assessmentToken, communicator, studentId, studentName } = setting
  // Without details from the setting questionCount is 0, and nextQuestion then goes straight to
  // number 0.
  const details = { ...fromDeliveryForm({}), title: '', leveled: false, questionCount: 0, ...setting.assessmentDetails }
  const done = new Map<number, 'answered' | 'skipped'>()
  let current: DeliveredQuestion | undefined

  const fetchQuestion = (questionNumber: number) =>
    new Promise<QuestionStep>((resolve, reject) => {
      // Asking for number 0 tells the presenter that the student is through.
      if (questionNumber === 0) resolve({ ...NO_CLOCK, questionData: {} })
      else {
        // Without a reply the promise would stay open for good. After 30,000 ms the listener is
        // removed and the caller gets a rejection.
        const silence = setTimeout(() => {
          stop?.()
          reject('Connection Lost')
        }, PATIENCE)
        const stop = communicator?.listen((_, { type, data }) => {
          // Other messages pass by, also a late reply to an earlier request: while question 3 is
          // awaited, one for question 2 changes nothing.
          if (type !== SESSION_MESSAGE_TYPES.QUESTION_GET || data?.questionNumber !== questionNumber) return
          stop?.()
          clearTimeout(silence)
          current = { id: String(questionNumber), ...data }
          resolve({ ...NO_CLOCK, questionData: { ...current } })
        })
      }
      // Sent after the listener is in place, so that a quick reply isn't missed. Number 0 is sent
      // too, though its promise is already settled.
      communicator?.getScriboraqQuestion(questionNumber)
    })

  return {
    init: async () => ({
      ...(await fetchQuestion(1)),
      studentAssessmentToken: `${assessmentToken}/${studentId || studentName}`,
      assessmentDetails: details,
      flaggedQuestionIds: [],
      hasFinished: false,
    }),
    async submitResponse({ skipped, optionAnswers, basedOn: _, ...answer }) {
      const question = current!
      if (!skipped) {
        const who = { userIdentifier: studentId, userName: studentName }
        const chosen = optionAnswers?.map((option) => toScriboraqOption(question, option))
        const data = {
          ...answer,
          ...who,
          optionAnswers: chosen,
          questionSetMode: CONSTANTS.QUESTION_SET_MODE.ASSESSMENT,
        }
        // A failed sending throws here, so the question isn't marked as done and
        // onActivityAnswered isn't called.
        await communicator?.sendScriboraqAssessmentResponse({ data })
      }
      done.set(question.questionNumber, skipped ? 'skipped' : 'answered')
      setting[skipped ? 'onActivitySkipped' : 'onActivityAnswered']?.(question.questionNumber)
      return NO_CLOCK
    },
    nextQuestion() {
      // Of 5 questions, 4 leads to 5, and 5 leads to 6, which is past the count and becomes 0.
      // Before any question has come it is 1.
      const next = (current?.questionNumber ?? 0) + 1
      return fetchQuestion(next > details.questionCount ? 0 : next)
    },
    gotoQuestion: (question) => fetchQuestion(Number(question)),
    // Lists what was answered or skipped, in the order in which that first happened. Questions not
    // dealt with yet are absent.
    getQuestionSet: async () => ({
      ...NO_CLOCK,
      questionSet: [...done].map(([questionNumber, how]) => ({
        ...{ questionId: String(questionNumber), questionNumber, seen: true, flagged: false },
        skipped: how === 'skipped',
        questionStatus: how === 'answered' ? 'ANSWERED' : undefined,
        numberOfRetriesRemaining: 0,
      })),
    }),
    flagQuestion: async () => {},
    finishAssessment: async () => {},
  }
}

/** It counts a scale from 1, and wants the word of a true-or-false answer. */
function toScriboraqOption(question: DeliveredQuestion, option: OptionAnswer) {
  // The option is copied, never changed. On a scale "0" is sent as 1 and "4" as 5; a true-or-false
  // option gets as its letter the text of the labelled option with the same id.
  const type = typeNameOf(question)
  if (type === 'LIKERT_SCALE') return { ...option, matchingContainerName: Number(option.matchingContainerName) + 1 }
  if (type !== 'TRUE_FALSE') return option
  return { ...option, letter: labelledOptions(question).find(({ id }) => id === option.activityOptionId)?.optionText }
}
