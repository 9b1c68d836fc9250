import { leaveBuilder } from '#builder/page/leaveBuilder.ts'
import { BUILDER_ROUTES } from '#drive/builderRoutes.ts'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { returnTo } from '#foundation/routing/leavePage.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { isSavedId } from '../../model/tempIds.ts'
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
  /** The teacher has answered the question about unsaved changes by staying. */
  stay?(): unknown
  upload?(): unknown
}

export function onlineActions(page: BuilderPage): BuilderActions {
  const { store } = page

  const afterSaving = async (proceed: () => unknown) => {
    if (await page.save()) proceed()
    else page.show({ kind: 'exit', proceed })
  }
  const withQuestions = (proceed: () => unknown) => () =>
    afterSaving(() => {
      if (store.questionList.some(({ id }) => isSavedId(id))) proceed()
      else showNotice({ text: lang.assessmentBuilder.noQuestions })
    })
  /** What is still unsaved by now has been given up. */
  const leave = (go: () => unknown) => {
    page.isGivenUp = true
    go()
  }

  return {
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
      const { id, categoryObjectId } = store.assessmentSchema
      const item = { id: categoryObjectId ?? id, objectId: id, objectType: OBJECT_TYPES.ASSESSMENT }
      await ClassSessionStore.presentWithActiveClass(item, false, () => leave(() => {})).catch(
        (reason) => reason && showSessionFailure(reason),
      )
    }),
    print: withQuestions(() => page.show({ kind: 'printProperties' })),
    exit: () =>
      afterSaving(() =>
        leave(() => (store.lesson ? returnTo(BUILDER_ROUTES.LESSON + store.lesson.id) : leaveBuilder())),
      ),
  }
}
