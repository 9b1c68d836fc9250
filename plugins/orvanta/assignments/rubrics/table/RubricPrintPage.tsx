/*
 * Loads the rubric whose id is in the route and splits its rows into blocks, each drawn as a page
 * with the title and a RubricTable. While mounted, it also marks the elements around it with a
 * print class.
 */
import { useEffect } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { hasContent } from '#question-types/rules/plainText.ts'
import { OpenFailure } from '../../frame/OpenFailure.tsx'
import type { RubricRow, RubricView } from '../model/Rubric.ts'
import { RubricService } from '../RubricService.ts'
import { RubricTable } from './RubricTable.tsx'

const ROWS_ON_A_PAGE = 4

/** A rubric on landscape pages, each under the levels, in the view that the address names. */
export default function RubricPrintPage({ params: [id] }: RouteProps) {
  // For a missing id or the word "directory" no request is made.
  const { value: rubric, ...load } = useLoaded(id, () =>
    id && id !== 'directory' ? RubricService.fetchRubric(id) : undefined,
  )
  // The name must end the address or be followed by "&"; everything else gives the teacher's view.
  const view = /view=student(&|$)/.test(location.href) ? 'student' : 'teacher'
  useEffect(() => {
    // The elements are collected once, so the cleanup takes the class off the same ones that got
    // it.
    const holders = [document.body, ...document.querySelectorAll('.spa')]
    const mark = (isOn: boolean) => holders.forEach(({ classList }) => void classList.toggle('print', isOn))
    mark(true)
    return () => mark(false)
  }, [])
  if (load.hasFailed) return <OpenFailure isRefused={isRefusal(load.failure)} onRetry={load.reload} />
  if (!rubric?.name) return <div />
  const table = view === 'student' ? rubric.table.map(asStudentsRead) : rubric.table
  // Nine rows give ceil(9 / 4) = 3 pages, starting at rows 0, 4 and 8. An empty table still gets
  // one page, with the title and the table's head.
  const firstRows = Array.from(
    { length: Math.ceil(table.length / ROWS_ON_A_PAGE) || 1 },
    (_, page) => page * ROWS_ON_A_PAGE,
  )
  return (
    <main className="printer-stage rubric-printer-stage">
      {firstRows.map((first) => (
        <div key={first} className="print-page mod-landscape">
          <h1 dir="auto">{rubric.name}</h1>
          <RubricTable
            rubric={{ ...rubric, table: table.slice(first, first + ROWS_ON_A_PAGE) }}
            visibleViews={[view]}
          />
        </div>
      ))}
    </main>
  )
}

/** Where the teacher has written nothing for students, they read what she has written for herself. */
function asStudentsRead({ criteria, performance, ...row }: RubricRow): RubricRow {
  // A filled cell is a copy, so the loaded rubric keeps its empty student texts.
  const fill = <Cell extends Record<RubricView, string>>(cell: Cell): Cell =>
    hasContent(cell.student) ? cell : { ...cell, student: cell.teacher }
  return { ...row, criteria: fill(criteria), performance: performance.map(fill) }
}
