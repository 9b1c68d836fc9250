/*
 * Puts two functions on the global object: one has three services write at once, the other asks
 * what to do with the error that the first kept in `failure`.
 */
import { i18n } from '#common/shell/i18n.ts'
import { activityService } from '../services/activity/ActivityService.ts'
import { assessmentService } from '../services/assessment/AssessmentService.ts'
import { lessonService } from '../services/lesson/LessonService.ts'
import { showSaveError } from '../services/lesson/lessonDialogs.ts'

let failure: unknown

/** Main calls it before the page goes. */
async function writeWork(): Promise<void> {
  try {
    // Promise.all rejects at the first failure without waiting for the others, so `failure` gets
    // that one error.
    await Promise.all([lessonService.writeNow(), activityService.writeNow(), assessmentService.writeNow()])
  } catch (error) {
    failure = error
    throw error
  }
}

/** Whether the teacher leaves without what could not be written. */
async function mayLoseWork(): Promise<boolean> {
  const buttons = [i18n.components.panels.Apps.exitWOSaving, i18n.components.dialog.cancel]
  // The answer is a button's place: 0 is leaving without saving, 1 is cancel.
  return (await showSaveError(failure, { buttons })) === 0
}

Object.assign(globalThis, { writeWork, mayLoseWork })
