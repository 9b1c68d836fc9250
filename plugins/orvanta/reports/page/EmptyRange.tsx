import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { countDays } from '../model/dateRanges.ts'
import { ReportMessage } from './ReportContentView.tsx'
import type { ReportViewProps } from './ReportsContentPane.tsx'

interface EmptyRangeProps extends Pick<ReportViewProps, 'filters' | 'onWiden'> {
  icon: string
  title: string
}

/** In place of a report in whose range nothing lies. Its first range is today, so it offers more days. */
export function EmptyRange({ icon, title, filters, onWiden }: EmptyRangeProps) {
  const { widenRange, showLast30Days } = lang.report.messages
  return (
    <ReportMessage icon={icon} title={title} text={widenRange}>
      {countDays(filters.dateRange) < 30 && <Button buttonType={1} text={showLast30Days} action={onWiden} />}
    </ReportMessage>
  )
}
