/*
 * Draws a table of changed accounts with their values before and after the job, and makes the
 * differences bold. RetryingList supplies the changes to renderList, and JobChangeRow compares the
 * two sides of each one.
 */
import { Fragment, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { JobChange } from '#tenant-server/contract/setup.ts'
import { RetryingList } from '../page/SetupList.tsx'

/** The accounts that a job has changed, as they were and as they are. */
export class JobChangeTable extends RetryingList<JobChange> {
  protected override renderList(changes: JobChange[]): ReactNode {
    const { rowNumber, before, after } = lang.config.jobView.jobDetail
    return (
      <table className="ov-job-errors">
        <thead>
          <tr>
            <th>{rowNumber}</th>
            <th>{before}</th>
            <th>{after}</th>
          </tr>
        </thead>
        <tbody>
          {changes.map((change) => (
            <JobChangeRow key={change.id} {...change} />
          ))}
        </tbody>
      </table>
    )
  }
}

/**
 * A new password is known here only as a flag, so a fixed text stands for it after the new values.
 */
function JobChangeRow({ rowNumber, before, after, hasNewPassword }: JobChange) {
  // Compares each cell with the same column on the other side. If only the email differs, it is
  // bold in both cells and the rest stays plain; a column that the other side lacks is bold too,
  // unless its own value is undefined.
  const showCells = (cells: typeof before, others: typeof before) =>
    Object.entries(cells).map(([column, cell]) => (
      <Fragment key={column}>{cell === others[column] ? <bdi>{cell}</bdi> : <b dir="auto">{cell}</b>} </Fragment>
    ))
  return (
    <tr>
      <td className="ov-num">{rowNumber}</td>
      <td dir="auto">{showCells(before, after)}</td>
      <td dir="auto">
        {showCells(after, before)}
        {hasNewPassword && <b>{lang.config.jobView.jobDetail.newPassword}</b>}
      </td>
    </tr>
  )
}
