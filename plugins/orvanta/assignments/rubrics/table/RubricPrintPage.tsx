import { useEffect } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { isRefusal, OpenFailure } from '../../frame/OpenFailure.tsx'
import { RubricService } from '../RubricService.ts'
import { RubricTable } from './RubricTable.tsx'

const ROWS_ON_A_PAGE = 4

/** A rubric on landscape pages, each under the levels, in the view that the address names. */
export default function RubricPrintPage({ params: [id] }: RouteProps) {
  const { value: rubric, ...load } = useLoaded(id, () =>
    id && id !== 'directory' ? RubricService.fetchRubric(id) : undefined,
  )
  const view = /view=student(&|$)/.test(location.href) ? 'student' : 'teacher'
  useEffect(() => {
    const holders = [document.body, ...document.querySelectorAll('.spa')]
    const mark = (isOn: boolean) => holders.forEach(({ classList }) => void classList.toggle('print', isOn))
    mark(true)
    return () => mark(false)
  }, [])
  if (load.hasFailed) return <OpenFailure isRefused={isRefusal(load.failure)} onRetry={load.reload} />
  if (!rubric?.name) return <div />
  const firstRows = Array.from(
    { length: Math.ceil(rubric.table.length / ROWS_ON_A_PAGE) || 1 },
    (_, page) => page * ROWS_ON_A_PAGE,
  )
  return (
    <main className="printer-stage rubric-printer-stage">
      {firstRows.map((first) => (
        <div key={first} className="print-page mod-landscape">
          <h1 dir="auto">{rubric.name}</h1>
          <RubricTable
            rubric={{ ...rubric, table: rubric.table.slice(first, first + ROWS_ON_A_PAGE) }}
            visibleViews={[view]}
          />
        </div>
      ))}
    </main>
  )
}
