/*
 * Turns a partial delivery form into a complete record, so that its users need no defaults of
 * their own.
 */
import type { DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { DELIVERY_MINUTES } from '#tenant-server/contract/assessmentEngine.ts'

export type DeliverySettingsRecord = Required<DeliveryForm>

/** All fields, with their defaults. Who may navigate can't be kept from skipping or answering again. */
export function toDeliverySettingsRecord({
  scored = true,
  provideSummary = true,
  timed = true,
  timedMin = 30,
  navigateQuestions = false,
  showAnswerFeedback = false,
  skipQuestions = false,
  randomizeQuestions = false,
  resubmitQuestions = true,
  showAnswerOnIncorrectResponse = false,
}: DeliveryForm): DeliverySettingsRecord {
  // `navigateDisable` is derived and not read from the input. With `navigateQuestions: true,
  // skipQuestions: false`, the record has skipping, resubmitting and `navigateDisable` all true.
  // Minutes beyond either limit become that limit.
  return {
    scored,
    provideSummary,
    timed,
    timedMin: Math.min(Math.max(timedMin, DELIVERY_MINUTES.min), DELIVERY_MINUTES.max),
    navigateQuestions,
    navigateDisable: navigateQuestions,
    showAnswerFeedback,
    skipQuestions: skipQuestions || navigateQuestions,
    randomizeQuestions,
    resubmitQuestions: resubmitQuestions || navigateQuestions,
    showAnswerOnIncorrectResponse,
  }
}
