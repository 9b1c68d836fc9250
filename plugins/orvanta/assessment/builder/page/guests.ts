import { lazyPart } from '#foundation/routing/lazyPart.ts'

export type PrintOption = 'QUESTIONS_ONLY' | 'QUESTIONS_ANSWERS' | 'ANSWERS_ONLY'

/** What the builder shows of delivering and printing, each loaded on demand. */
export const guests = {
  DeliverySettingsBody: lazyPart(() => import('#question-types/delivery/DeliverySettingsBody.tsx')),
  AssessmentPrintFrame: lazyPart(() => import('#question-types/print/AssessmentPrintFrame.tsx')),
}
