/*
 * Lists the jobs that match a query and a filter, with a drop-down of statuses beside the heading.
 * It keeps neither value itself: both come from the parent, and a chosen status goes back through
 * onFilterDidChange. The parent's new props then change the key of the list, which makes it start
 * afresh. The ref and the selection callbacks pass straight through to SetupList.
 */
import type { ReactNode, Ref } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { JobFilter, JobRecord, Named } from '#tenant-server/contract/setup.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { SelectableListItem } from '#ui-kit/elements/lists/SelectableListItem.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { tellIfFailed } from '../notices.ts'
import { RowText } from '../page/parts.tsx'
import { type RetryingList, SetupList } from '../page/SetupList.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { TenantSetupService } from '../TenantSetupService.ts'
import { JobStatusService } from './JobStatusService.ts'
import { afterAll, translate } from './jobTexts.ts'

interface JobListProps {
  ref?: Ref<RetryingList<JobRecord>>
  jobDetail: SetupNode
  query: string
  filter: JobFilter
  /**
   * Receives the whole filter, in which only the status has been replaced.
   */
  onFilterDidChange: (filter: JobFilter) => unknown
  onSelect: (job?: JobRecord) => void
  onOpen: () => void
}

export function JobList({ jobDetail, query, filter, onFilterDidChange, ...list }: JobListProps) {
  const { emptyTitle, emptyDescription } = lang.config.jobView
  const { statusId = '', filterTime = '' } = filter
  // As part of listKey, this makes a fresh list when, say, the query goes from 'ada' to 'ben'. It
  // also picks the message for a list without rows: the EmptyState when nothing is searched,
  // otherwise undefined, for which SetupList puts NoResults.
  const search = `${query}${filterTime}${statusId}`
  return (
    <SetupList<JobRecord>
      {...list}
      listKey={`${jobDetail.key} ${search}`}
      heading={(total) => stringFormat(lang.config.list.heading, jobDetail.name, total)}
      controls={
        <JobStatusDropdown value={statusId} onSelect={({ id }) => onFilterDidChange({ ...filter, statusId: id })} />
      }
      itemClass={JobListItem}
      pageSize={15}
      empty={
        search ? undefined : (
          <EmptyState wrapperCls="p-icon-file-upload" title={emptyTitle} description={emptyDescription} />
        )
      }
      dataService={(pageNumber) => TenantSetupService.findJob({ query, filter, pageNumber })}
    />
  )
}

function JobStatusDropdown({ value, onSelect }: { value: string; onSelect: (status: Named) => unknown }) {
  // Until the statuses have arrived, data is undefined and afterAll returns just the entry that
  // restricts nothing, so the drop-down has an item from the start. A failed read is reported by
  // tellIfFailed.
  const statuses = afterAll(useLoaded('statuses', () => tellIfFailed(JobStatusService.getJobStatus())).value?.data)
  return (
    <DropdownList
      aria-label={lang.config.jobView.status}
      data={statuses}
      textField="name"
      valueField="id"
      value={statuses.find(({ id }) => id === value)}
      onSelect={(status) => onSelect(status as Named)}
    />
  )
}

class JobListItem extends SelectableListItem<JobRecord> {
  override renderContent(): ReactNode {
    const { filename, statusId, status, typeId, type, startTime, username } = this.props
    // A status or type without a translated text shows the name stored in the record.
    const meta = [translate(statusId, status), translate(typeId, type), DateFormatter.format(startTime), username]
    return <RowText title={filename} meta={meta} />
  }
}
