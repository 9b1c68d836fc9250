import { useEffect, useState } from 'react'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { type PageHistory, withHistory } from '#foundation/routing/withHistory.tsx'
import { AssessmentBuilder } from './AssessmentBuilder.tsx'
import { BuilderPage } from './BuilderPage.ts'

/** A builder that the address has left before its changes could be saved. The teacher is brought back to it. */
let returning: BuilderPage | undefined

/** The builder of the assessment that the address names. */
function BoundAssessmentBuilder({ params, config, history }: RouteProps & { history: PageHistory }) {
  const isLocalApp = Object(config).isLocalApp === true
  const open = () => (returning && isAt(returning, params) ? returning : new BuilderPage(params, isLocalApp))
  const [page, setPage] = useState(open)
  if (!isAt(page, params)) setPage(open())

  useEffect(() => {
    returning = undefined
    page.store.setHistoryContext(history)
    page.open()
    return () => {
      page.store.setHistoryContext(undefined)
      if (!page.isLocalApp) saveOrReturn(page)
    }
  }, [page, history])

  return <AssessmentBuilder key={page.params.join('/')} page={page} />
}

export default withHistory<RouteProps>(BoundAssessmentBuilder)

/** After its first save a new assessment goes by its id. */
function isAt({ params, store }: BuilderPage, route: readonly string[]): boolean {
  return params.join('/') === route.join('/') || route[0] === store.assessmentSchema.id
}

/** The browser's own buttons can't be held up, so what they leave behind is saved afterwards. */
async function saveOrReturn(page: BuilderPage): Promise<void> {
  if (page.isGivenUp || !page.hasUnsavedWork || (await page.save())) return
  const { store } = page
  const goal = AppRouter.route
  const proceed = () => {
    page.isGivenUp = true
    AppRouter.replace(goal)
  }
  returning = page
  page.show({ kind: 'exit', proceed })
  const own = store.isNewAssessment || store.isLBA ? page.params.join('/') : store.assessmentSchema.id
  AppRouter.navigate(`/${ROUTES.ASSESSMENT_BUILDER}/${own}`)
}
