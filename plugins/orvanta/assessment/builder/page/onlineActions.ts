/*
 * Builds the header's actions for an assessment that is kept at the school. Preview, delivery and
 * print share one gate: everything is saved or given up first, then there must be a stored
 * question. Exit passes only the first half. Whatever leaves the builder marks the page as given
 * up beforehand.
 */
import { leaveBuilder } from '#builder/page/leaveBuilder.ts'
import { BUILDER_ROUTES } from '#drive/builderRoutes.ts'
import { askForClass } from '#drive/details/questions.tsx'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { returnTo } from '#foundation/routing/leavePage.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import { showFailure } from '../../views/showFailure.ts'
import { succeeds } from '../../views/succeeds.ts'
import type { BuilderPage } from './BuilderPage.ts'

/** What the header's buttons do, for an assessment at the school or in a file. */
export interface BuilderActions {
  /** Whether everything is saved now. */
  save(saveAs?: boolean): Promise<boolean>
  preview(): unknown
  deliver(): unknown
  print(): unknown
  exit(): unknown
  upload?(): unknown
}

export function onlineActions(page: BuilderPage): BuilderActions {
  const { store } = page

  const afterSaving = async (proceed: () => unknown) => {
    // The action isn't awaited, so the promise of a button ends when its action starts. Actions
    // therefore have to handle their own errors.
    if (await page.mayGoOn()) proceed()
  }
  const withQuestions = (proceed: () => unknown) => () => afterSaving(() => page.requireQuestions() && proceed())
  /** What is still unsaved by now has been given up. */
  const leave = (go: () => unknown) => {
    // Set before go runs, so that whatever the navigation sets off already finds it.
    page.isGivenUp = true
    go()
  }

  let isDelivering = false

  return {
    // The assessment itself is saved first, and a failure there ends it with false before passage
    // and questions are tried.
    save: async () => (await succeeds(store.saveAssessment())) && page.save(),
    preview: withQuestions(async () => {
      try {
        const { data } = await AssessmentController.startPreview(store.assessmentSchema.id)
        leave(() => AppRouter.navigate(`/assessment-preview/${data.assessmentToken}`))
      } catch (error) {
        showFailure('onlineActions -> preview', error, lang.assessmentBuilder.previewFailed)
      }
    }),
    deliver: withQuestions(async () => {
      // A second press while the class is being chosen or the session starts is dropped; the
      // finally block opens the way again, also after a failure.
      if (isDelivering) return
      isDelivering = true
      const { id, title = '', categoryObjectId } = store.assessmentSchema
      const item = { id: categoryObjectId ?? id, objectId: id, objectType: OBJECT_TYPES.ASSESSMENT }
      try {
        // Only a class keeps the results, and the one of the lesson before may still be connected.
        const isChosen = DesktopBridge.isEmbeddedInsideDesktop() || (await askForClass(title)) !== null
        // Here leave gets an empty function: the callback only marks the page as given up and
        // doesn't navigate.
        if (isChosen) await ClassSessionStore.presentWithActiveClass(item, false, () => leave(() => {}))
      } catch (reason) {
        // A rejection without a reason ends without a message.
        if (reason) showSessionFailure(reason)
      } finally {
        isDelivering = false
      }
    }),
    print: withQuestions(() => page.show({ kind: 'printProperties' })),
    // No question is required here, so an empty assessment can be left, too. One that belongs to a
    // lesson leads back to that lesson.
    exit: () =>
      afterSaving(() =>
        leave(() => (store.lesson ? returnTo(BUILDER_ROUTES.LESSON + store.lesson.id) : leaveBuilder())),
      ),
  }
}
