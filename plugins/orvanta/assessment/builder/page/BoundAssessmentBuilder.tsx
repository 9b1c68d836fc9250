import { useEffect, useState } from 'react'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { type PageHistory, withHistory } from '#foundation/routing/withHistory.tsx'
import { AssessmentBuilder } from './AssessmentBuilder.tsx'
import { BuilderPage } from './BuilderPage.ts'

/** The builder of the assessment that the address names. */
function BoundAssessmentBuilder({ params, config, history }: RouteProps & { history: PageHistory }) {
  const isLocalApp = Object(config).isLocalApp === true
  const open = () => new BuilderPage(params, isLocalApp)
  const [page, setPage] = useState(open)
  if (!isAt(page, params)) setPage(open())

  useEffect(() => {
    page.store.setHistoryContext(history)
    page.open()
    const stopKeeping = page.isLocalApp ? undefined : page.keepUnsaved()
    const stopGuarding = guardLeaving(
      () => !page.isLocalApp && !page.isGivenUp && page.hasUnsavedWork,
      async () => {
        const mayGo = await page.mayGoOn()
        // Should the page stay all the same, what is written from now on is to be held again.
        page.isGivenUp = mayGo && page.hasUnsavedWork
        return mayGo
      },
    )
    return () => {
      stopGuarding()
      stopKeeping?.()
      page.store.setHistoryContext(undefined)
    }
  }, [page, history])

  useEffect(() => onPageReturn(page.catchUp), [page])

  return <AssessmentBuilder key={page.params.join('/')} page={page} />
}

export default withHistory<RouteProps>(BoundAssessmentBuilder)

/** After its first save a new assessment goes by its id. */
function isAt({ params, store }: BuilderPage, route: readonly string[]): boolean {
  return params.join('/') === route.join('/') || route[0] === store.assessmentSchema.id
}
