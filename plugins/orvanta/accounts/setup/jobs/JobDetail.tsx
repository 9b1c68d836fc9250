/*
 * Shows how one job stands: its facts, then a table of changes and a table of failed rows where
 * the counts call for them. While the status is 'running', a timer fetches a newer record and
 * hands it to onJobDidChange. The component keeps no copy of the job, so the display moves on only
 * when the parent passes that record back as jobItem.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { FormError } from '#accounts/passwords/FormError.tsx'
import { DetailSection, Facts } from '#classes/class-page/shell/blocks.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { reasonOf } from '#foundation/notices/showRefusal.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { JOB_TYPE_IDS, type JobError, type JobRecord, SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { tellIfFailed } from '../notices.ts'
import { DetailFrame } from '../page/parts.tsx'
import { TenantSetupService } from '../TenantSetupService.ts'
import { JobChangeTable } from './JobChangeTable.tsx'
import { JobErrorTable } from './JobErrorTable.tsx'
import { describeCounts, translate } from './jobTexts.ts'

/**
 * In milliseconds: a running job is asked about every two seconds.
 */
const POLL_INTERVAL = 2000

/** How a job stands; one that still runs is followed. */
export function JobDetail({
  jobItem: job,
  onJobDidChange,
}: {
  jobItem: JobRecord
  onJobDidChange: (job: JobRecord) => void
}) {
  const { jobDetail: texts, ...labels } = lang.config.jobView
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  const isRunning = job.statusId === 'running'
  // An effect event sees the latest props, so the timer uses the current job.id and onJobDidChange
  // without restarting when they change. A failed request is only logged, and the next tick asks
  // again.
  const ask = useEffectEvent(() =>
    TenantSetupService.getJob(job.id).then(onJobDidChange, (error) => ErrorLog.error('JobDetail -> getJob', error)),
  )
  // A new record that is still running leaves the timer alone; one with another status clears it.
  // Clearing undefined does nothing, so the cleanup also suits a job that never ran here.
  useEffect(() => {
    const timer = isRunning ? setInterval(ask, POLL_INTERVAL) : undefined
    return () => clearInterval(timer)
  }, [isRunning])
  // Both tables have the status as their key: polls during the run keep them mounted, while a
  // change of status replaces them, so their rows are read again.
  return (
    <DetailFrame title={job.filename} bodyRef={setScroller}>
      <FormError text={explain(job.reasons)} />
      <Facts
        facts={[
          [labels.status, translate(job.statusId, job.status)],
          [texts.rows, describeCounts(job)],
          [labels.type, translate(job.typeId, job.type)],
          [labels.staff, job.username],
          [texts.started, DateFormatter.format(job.startTime)],
          [texts.ended, job.endTime !== null && DateFormatter.format(job.endTime)],
        ]}
      />
      {job.changed > 0 && job.typeId !== JOB_TYPE_IDS.MARKETING && (
        <DetailSection title={texts.changes}>
          <JobChangeTable
            key={job.statusId}
            pageSize={15}
            scrollContainer={scroller}
            dataService={(pageNumber, pageSize) =>
              tellIfFailed(TenantSetupService.getJobChanges(job.id, pageNumber, pageSize))
            }
          />
        </DetailSection>
      )}
      {job.failed > 0 && (
        <DetailSection title={texts.errors}>
          <JobErrorTable
            key={job.statusId}
            jobItem={job}
            itemClass={JobErrorRow}
            pageSize={15}
            scrollContainer={scroller}
            dataService={(pageNumber, pageSize) =>
              tellIfFailed(TenantSetupService.getJobErrors(job.id, pageNumber, pageSize))
            }
          />
        </DetailSection>
      )}
    </DetailFrame>
  )
}

/**
 * A key that reasonOf has no text for becomes the default error text. Several texts are joined by
 * a space, and no keys give an empty string.
 */
function explain(keys: string[]): string {
  const ownTexts = { [SETUP_REFUSALS.badPassword]: lang.config.permissions.validation.passwordFormat }
  return keys.map((key) => reasonOf(key, ownTexts) ?? lang.security.errorCodes.default).join(' ')
}

/**
 * Only commas and spaces at the end of the record are cut: 'Ada,,Lee,, ,' becomes 'Ada,,Lee', so
 * an empty column in the middle stays visible.
 */
function JobErrorRow({ rowNumber, reasons, record }: JobError) {
  return (
    <tr>
      <td className="ov-num">{rowNumber}</td>
      <td>{explain(reasons)}</td>
      <td dir="auto">{record.replace(/[, ]+$/, '')}</td>
    </tr>
  )
}
