import type { ComponentType } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { Assessment } from '../../model/Assessment.ts'
import type { DeliveryForm } from '../../model/deliveryForm.ts'

export interface PrintFrameProps {
  isLocalApp: boolean
  printOption: 'QUESTIONS_ONLY' | 'QUESTIONS_ANSWERS' | 'ANSWERS_ONLY'
  assessmentId: string
  assessment: Assessment
  /** The print has been started, or has failed and said so. */
  onPrintReady: () => unknown
}

/** What the builder shows of delivering and printing, each loaded on demand. */
export const guests: {
  DeliverySettingsBody: ComponentType<DeliveryForm & { hasLevels?: boolean; onChange: (form: DeliveryForm) => unknown }>
  AssessmentPrintFrame: ComponentType<PrintFrameProps>
} = {
  DeliverySettingsBody: lazyPart(() => import('#question-types/delivery/DeliverySettingsBody.tsx')),
  AssessmentPrintFrame: lazyPart(() => import('#question-types/print/AssessmentPrintFrame.tsx')),
}
