// Kept for its names: nothing in the product uses this file.

import { lang } from '#foundation/locale/lang.ts'
import type { BandSet } from '#tenant-server/contract/setup.ts'
import type { ReportDateRange } from '../../model/ReportFilters.ts'

export const CRITERIA = {
  REPORTNAME: 'reportName',
  DATERANGE: 'dateRange',
  PERFORMANCEBAND: 'performanceBand',
} as const

export interface MasteryReportData {
  currentStep: number
  reportName: string
  dateRange: ReportDateRange
  performanceBand?: BandSet
}

export interface HistoryEntry {
  step: number
  keyForHistory: (typeof CRITERIA)[keyof typeof CRITERIA]
  labelForHistory: string
  contentForHistory: string
  enabledForHistory: boolean
}

const STEPS = [
  { step: 1, key: CRITERIA.REPORTNAME, read: (data: MasteryReportData) => data.reportName },
  { step: 2, key: CRITERIA.DATERANGE, read: (data: MasteryReportData) => data.dateRange.label },
  { step: 2, key: CRITERIA.PERFORMANCEBAND, read: (data: MasteryReportData) => data.performanceBand?.title ?? '' },
]

/** An entry shows once its step is done, and goes when the wizard returns to a step before it. */
export function followWizard(earlier: readonly HistoryEntry[], data: MasteryReportData): HistoryEntry[] {
  return STEPS.map(({ step, key, read }, place) => ({
    step,
    keyForHistory: key,
    labelForHistory: lang.report.mastery[key],
    contentForHistory: read(data),
    enabledForHistory: data.currentStep > step || (data.currentStep === step && !!earlier[place]?.enabledForHistory),
  }))
}
