/*
 * Shows the mastery wizard's parts working together as a gallery example. One `data` object is the
 * state of the whole wizard: the history, the fields and the next button all change it through
 * `merge`, and each change renders the history with new data. The first step asks for a name, the
 * second for dates and bands, and the last has no fields.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import type { Gallery } from '#ui-kit/gallery/gallery.ts'
import { describeRange, getDateRange, moveEnd, moveStart } from '../../model/dateRanges.ts'
import type { Span } from '../../model/ReportFilters.ts'
import { PerformanceBandDropdown, useBandSets } from '../PerformanceBandDropdown.tsx'
import { ReportDateRangePicker } from '../ReportDatePicker.tsx'
import { MasteryReportHistory } from './MasteryReportHistory.tsx'
import { CRITERIA, type MasteryReportData } from './masteryHistory.ts'
import { type DataHandlerProps, WizardContent } from './WizardContent.tsx'

/**
 * The next button is shown below this step only: 1 leads to 2 and 2 to 3, where 3 < 3 hides it.
 */
const LAST_STEP = 3

interface StepProps {
  data: MasteryReportData
  merge: (change: Partial<MasteryReportData>) => void
}

const gallery: Gallery = {
  MasteryReportHistory: function Wizard() {
    // Given as a function, so that the date range is worked out only at the first render.
    const [data, setData] = useState<MasteryReportData>(() => ({
      currentStep: 1,
      reportName: 'hello',
      dateRange: getDateRange('TODAY'),
    }))
    // Builds on the data of the current render, so whatever one event changes has to go into a
    // single call.
    const merge: StepProps['merge'] = (change) => setData({ ...data, ...change })
    const { currentStep } = data
    return (
      <div>
        <MasteryReportHistory
          data={data}
          promiseWizardHistoryItemDidClick={({ step }) => merge({ currentStep: step })}
        />
        <WizardContent promiseContentDidChange={(_, change) => merge(change)}>
          {currentStep === 1 && (
            <NameField isDataHandler type="text" dataLabel={CRITERIA.REPORTNAME} value={data.reportName} />
          )}
          {currentStep === 2 && <RangeAndBands data={data} merge={merge} />}
          {currentStep < LAST_STEP && (
            <Button text={lang.core.list.next} action={() => merge({ currentStep: currentStep + 1 })} />
          )}
        </WizardContent>
      </div>
    )
  },
}

export default gallery

/**
 * Gets its `onChange` from `WizardContent`, which adds it because of `isDataHandler`. The input is
 * controlled, so a typed letter appears only after it has passed through `merge`.
 */
function NameField({ value, onChange }: DataHandlerProps & { value: string }) {
  return (
    <Field label={lang.report.mastery.reportName}>
      {({ id }) => <input id={id} className="form-control" value={value} onChange={onChange} />}
    </Field>
  )
}

/**
 * Isn't marked as a data handler, so `WizardContent` leaves it as it is and it calls `merge`
 * itself.
 */
function RangeAndBands({ data: { dateRange, performanceBand }, merge }: StepProps) {
  const sets = useBandSets()
  // The moved days are laid over the old range before it is described, so the description fits the
  // new days.
  const move = (span: Span) => merge({ dateRange: describeRange({ ...dateRange, ...span }) })
  return (
    <>
      <ReportDateRangePicker
        start={dateRange.start}
        end={dateRange.end}
        onStartDidChange={(day) => move(moveStart(dateRange, day))}
        onEndDidChange={(day) => move(moveEnd(dateRange, day))}
      />
      <PerformanceBandDropdown
        sets={sets}
        value={performanceBand}
        onSelect={(set) => merge({ performanceBand: set })}
      />
    </>
  )
}
