/*
 * Ties one `ResultsStore` to the header and to the results viewer, which share it, so the save
 * button follows what is typed in the viewer. The store is built anew when the delivery or the
 * student in the route changes. Three effects then put back typed scores, guard against leaving
 * with unsaved ones and hand `load` to `onPageReturn`; what each returns is its cleanup, run
 * before another store takes over.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useMemo } from 'react'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import {
  BuilderHeaderActionsContainer,
  BuilderHeaderContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderExit } from '#ui-kit/elements/builder-header/HeaderExit.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { AssessmentResultsViewer } from './AssessmentResultsViewer.tsx'
import { ResultsStore } from './ResultsStore.ts'

/**
 * The page on which a teacher reads the results of a delivery and scores answers by hand. From a student's work it opens
 * with that student, by name.
 */
export default observer(function ResultsScoringPage({ params }: RouteProps) {
  const [assessmentToken = '', , , , studentId] = params
  const store = useMemo(() => {
    const results = new ResultsStore(assessmentToken, false)
    // Set before the effects run, so a place that `keepTyped` finds beside kept scores replaces
    // this one.
    if (studentId) results.set({ selected: { studentId }, showNames: true })
    return results
  }, [assessmentToken, studentId])
  const { headerTxt, save } = lang.assessment.resultsViewer.pageHeader
  // Kept scores are put back before the answer to a `load` arrives, so `take` can drop those whose
  // answers are gone.
  useEffect(() => store.keepTyped(), [store])
  useEffect(() => guardLeaving(() => store.isDirty, store.confirmLeaving), [store])
  useEffect(() => onPageReturn(store.load), [store])
  // With nothing typed this leaves at once. Otherwise the teacher is asked, and choosing to stay
  // gives false, which stops before `leavePage`.
  const handleExit = async () => (await store.confirmLeaving()) && leavePage()
  return (
    <main className="ov-results-page">
      <ElementBuilderHeader
        title={store.entity ? labelledText(headerTxt, store.entity.name) : headerTxt}
        leftActions={<HeaderExit onExit={handleExit} />}
        rightActions={
          <BuilderHeaderContainer>
            <BuilderHeaderActionsContainer>
              <Button
                buttonType={1}
                text={save}
                disabled={!store.isDirty}
                isLoading={store.isSaving}
                action={store.saveStudentScore}
              />
            </BuilderHeaderActionsContainer>
          </BuilderHeaderContainer>
        }
      />
      <AssessmentResultsViewer store={store} />
    </main>
  )
})
