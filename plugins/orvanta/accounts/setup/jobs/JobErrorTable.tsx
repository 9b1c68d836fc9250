/*
 * Draws the failed rows that the base list has loaded as one table, replacing only the way the
 * list is rendered. The row component arrives as itemClass and gets the fields of the error, then
 * itemProps, then the isSIS mark, so the later one wins where names clash.
 */
import type { ComponentType, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { JobError, JobRecord } from '#tenant-server/contract/setup.ts'
import { RetryingList } from '../page/SetupList.tsx'

/** The jobs of a school's information system. */
const SIS_JOB_TYPES = [
  'e70b3dddeae0440fa3012f6ef4b4613e',
  '900c9d9febb9440ebc075d23d198278b',
  'efe92faf118645e39f2f304d9cefc15c',
  '17bbab7ad2f8455baee4aa290e81440c',
  'ec7686408ed44a0bbe4bacabba1f9506',
  '54108ebf4f4b4afe9d85a9bd6fb0c8b2',
  '188dc2a921064e3c9cd8b88029d1d5ad',
  'bd3c1c6027544ea09c5745b40231391e',
  '2cb63385ddd848d5b4c6610166bb4b0d',
  '18dda787f6054c34a1cf42da576db645',
  '562a12518d8849f2b6120597ae1ee91a',
  '63358f3cc2364024af27713db78c348b',
  '989bbaf37ac24f13b7a79c32987ae8eb',
]

/** The failed rows of a job, under headings that stay in sight. */
export class JobErrorTable extends RetryingList<JobError, { jobItem: JobRecord }> {
  protected override renderList(errors: JobError[]): ReactNode {
    const { jobItem, itemProps } = this.props
    // The cast only tells the compiler what a row is given; nothing checks at run time that
    // itemClass accepts these props.
    const Row = this.props.itemClass as ComponentType<JobError & { isSIS: string }>
    // This is a string in both cases, 'isSIS' or 'nonSIS', and serves as a class name on the first
    // heading. A row that tests it must compare the text, since both values are truthy.
    const isSIS = SIS_JOB_TYPES.includes(jobItem.typeId) ? 'isSIS' : 'nonSIS'
    const { rowNumber, errorReason, errorRecord } = lang.config.jobView.jobDetail
    return (
      <table className="ov-job-errors">
        <thead>
          <tr>
            <th className={isSIS}>{rowNumber}</th>
            <th>{errorReason}</th>
            <th>{errorRecord}</th>
          </tr>
        </thead>
        <tbody>
          {errors.map((error) => (
            <Row key={error.id} {...error} {...itemProps} isSIS={isSIS} />
          ))}
        </tbody>
      </table>
    )
  }
}
