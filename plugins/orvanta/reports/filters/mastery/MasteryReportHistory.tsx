// Kept for its names: nothing in the product uses this file.

import { useState } from 'react'
import { followWizard, type HistoryEntry, type MasteryReportData } from './masteryHistory.ts'
import { WizardHistory } from './WizardHistory.tsx'

interface MasteryReportHistoryProps {
  data: MasteryReportData
  promiseWizardHistoryItemDidClick: (entry: HistoryEntry) => unknown
}

export function MasteryReportHistory({ data, promiseWizardHistoryItemDidClick }: MasteryReportHistoryProps) {
  const [known, setKnown] = useState(() => ({ data, entries: followWizard([], data) }))
  // State is set during the render so that the outdated history is never painted. The entries so
  // far are passed on, which lets the history build up. Storing `data` beside them ends the
  // repetition: the next pass finds both equal.
  if (known.data !== data) setKnown({ data, entries: followWizard(known.entries, data) })
  return (
    <WizardHistory
      wrapperCls="standards-mastery-report"
      historyList={known.entries}
      onWizardHistoryItemDidClick={promiseWizardHistoryItemDidClick}
    />
  )
}
