import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { savedInTime } from '#foundation/routing/savedInTime.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { getBuilderLesson } from '#lesson/model/LessonFactory.ts'
import { isSure } from '#ui-kit/modals/isSure.ts'
import { ClassSessionController } from '../session/ClassSessionController.ts'
import { findPresentedId } from '../session/presenterRoute.ts'
import { showSessionFailure } from '../session/sessionFailures.ts'
import { nameActivity } from '../session/stopQuestion.tsx'
import type { Presentation } from './Presentation.ts'
import { PresenterConfirmations } from './PresenterConfirmations.tsx'

const asked = new WeakMap<Presentation, Promise<boolean>>()

/**
 * Asks the teacher what is to become of a running activity and of a changed temporary lesson, and does it. Whoever leaves
 * in another way while the question is open gets its answer too.
 */
export function mayLeave(presentation: Presentation): Promise<boolean> {
  const asking = asked.get(presentation) ?? settle(presentation).finally(() => asked.delete(presentation))
  asked.set(presentation, asking)
  return asking
}

async function settle(presentation: Presentation): Promise<boolean> {
  const { manager } = presentation
  // What runs goes on, and the lesson lies with its teacher's class session until she is back.
  if (PageUser.isLeftToOther) return true
  // A session that is only being opened would name the lesson after the teacher has gone, and so go on presenting it.
  if (manager) await savedInTime(manager.ready)
  if (presentation.isBesideBoard) return true
  try {
    if (!(await settleActivity(presentation)) || !(await settleLesson(presentation))) return false
  } catch (reason) {
    showSessionFailure(reason)
    return false
  }
  // The board may have gone on to another lesson.
  const isPresented = manager?.status === 'ready' && findPresentedId(manager.state) === presentation.lesson.id
  if (isPresented && !manager.activityInProgress) await tell(ClassSessionController.present())
  return true
}

/** What the school need not hear: whoever isn't signed in any more could else never leave. */
async function tell(request: Promise<unknown>): Promise<void> {
  await savedInTime(request.then(() => true)).catch((reason) => ErrorLog.warn('mayLeave', reason))
}

async function settleActivity({ manager, lesson }: Presentation): Promise<boolean> {
  // On a slow network she may be gone before what she has stopped has ended.
  if (manager?.activityInProgress) await savedInTime(manager.stopping.then(() => true))
  if (!manager?.activityInProgress) return true
  const { msg, msgWithoutClass } = lang.lesson.presenter.activityProgressConfirmation
  const isKept = manager.state.sectionId || !lesson.temporary
  const { assessmentName, sectionName, sessionActivity } = manager.state
  const names = nameActivity({ sectionName, assessmentName: sessionActivity?.assessmentId && assessmentName })
  const question = `${names && `<p><b>${escapeHtml(names)}</b></p>`}<p>${isKept ? msg : msgWithoutClass}</p>`
  const answer = await PresenterConfirmations.showActivityInProgressWarning({ msg: question }).answer
  if (answer === 'save' && manager.activityInProgress) await manager.stopActivity()
  return answer !== null
}

async function settleLesson(presentation: Presentation): Promise<boolean> {
  const { lesson, isChanged } = presentation
  if (!lesson.temporary || !isChanged || !(await isWrittenOn(presentation))) return true
  const { protectedMsg, saved } = lang.lesson.presenter.confirmation
  const cannotBeKept = lesson.protectedObject ? { msg: protectedMsg, isIWB: true, hideSave: true } : {}
  const answer = await PresenterConfirmations.show(cannotBeKept).answer
  if (answer === 'no') await tell(ClassSessionController.discardLesson(lesson.id))
  if (answer !== 'save' && answer !== 'saveAs') return answer === 'no'
  const name = answer === 'saveAs' ? await askForName(lesson.name ?? '') : undefined
  if (name === null) return false
  await ClassSessionController.keepLesson(lesson.id, name)
  showNotice({ type: 'success', text: saved })
  return true
}

/** By what the school says, once it has all that was done. Until then the lesson counts as written on. */
async function isWrittenOn({ lesson, isStored }: Presentation): Promise<boolean> {
  const stored = isStored && (await getBuilderLesson(lesson.id).catch(() => null))
  return !stored || Boolean(stored.isWrittenOn)
}

/** Null when the teacher cancels. */
async function askForName(suggestion: string): Promise<string | null> {
  const { saveAsText: title, saveText: act, cancelText: stay, nameLabel } = lang.lesson.presenter.confirmation
  let name = suggestion
  const body = (
    <label className="form-row">
      {nameLabel}
      <input
        className="form-control"
        maxLength={255}
        defaultValue={suggestion}
        onChange={({ target }) => {
          name = target.value
        }}
      />
    </label>
  )
  return (await isSure({ title, body, act, stay, defaultAnswer: 'yes' })) ? name : null
}
