/*
 * Builds the header's actions for an assessment that is edited as a file through the desktop
 * shell. They build on each other: delivering includes uploading, and uploading includes saving
 * the file. Work in the shell runs through one helper that uses the page's activity both as the
 * text on the screen and as the lock against a second run.
 */
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { shellService } from '../../services/sendRequest.ts'
import { showFailure } from '../../views/showFailure.ts'
import type { BuilderPage } from './BuilderPage.ts'
import type { BuilderActions } from './onlineActions.ts'

/** The header's buttons while a file of the desktop shell is edited. */
export function fileActions(page: BuilderPage): BuilderActions {
  const texts = lang.assessmentBuilder
  const shell = shellService()

  /** One at a time. Only a dismissed dialog ends it without a word. */
  const attempt = async (activity: string, failure: string, work: () => Promise<void>) => {
    // A call that comes while another is running gets false and its work never starts.
    if (page.activity) return false
    page.set({ activity })
    try {
      await work()
      return true
    } catch (error) {
      if (Object(error).status !== 'CANCELLED') showFailure('fileActions', error, failure)
      return false
    } finally {
      page.set({ activity: undefined })
    }
  }

  const save = async (saveAs = false) =>
    (await page.save()) &&
    attempt(lang.elementBuilderHeader.saveStatus.saving, texts.file.saveFailed, async () => {
      const answer = await shell.saveAssessment(undefined, saveAs)
      // The shell can report a failure as an answer. Throwing it lets attempt sort it out: a
      // CANCELLED status ends quietly, anything else shows the message. Object() keeps the check
      // from failing on an undefined answer.
      if (Object(answer).status !== 'SUCCESS') throw answer
    })

  const upload = async (forDelivery = false) => {
    if (!(await save())) return false
    if (!DesktopBridge.isWheelAuthenticated()) {
      showNotice({ type: 'error', text: texts.file.cannotUpload, timeout: 0 })
      return false
    }
    // The attempt within save has cleared the activity by now; otherwise this one would be turned
    // away.
    return attempt(texts.file.uploading, texts.builderHeader.upload.fail, async () => {
      await shell.uploadAssessment(page.store.assessmentSchema.id, true, forDelivery)
    })
  }

  return {
    save,
    async upload() {
      if (await upload()) showNotice({ type: 'success', text: texts.builderHeader.upload.success })
    },
    async deliver() {
      // Saving comes before the check because only questions with a saved id count there.
      if ((await page.save()) && page.requireQuestions() && (await upload(true))) shell.deliverAssessment()
    },
    async preview() {
      if (!(await page.save()) || !page.requireQuestions()) return
      shell.previewWillStart(true)
      page.show({ kind: 'preview' })
    },
    async print() {
      if ((await page.save()) && page.requireQuestions()) page.show({ kind: 'printProperties' })
    },
    exit() {
      const proceed = () => shell.exitBuilder(true)
      const stay = () => shell.cancelAssessmentExit()
      // Leaving doesn't save by itself. It asks when either the page or the file is behind, and
      // goes at once otherwise.
      if (page.hasUnsavedWork || shell.isDirty()) page.show({ kind: 'exit', proceed, stay })
      else proceed()
    },
  }
}
