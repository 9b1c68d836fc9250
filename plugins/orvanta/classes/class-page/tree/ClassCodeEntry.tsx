/*
 * Takes a class code from a student, enrols them and says how it went. handleSubmit passes the
 * trimmed code to enroll, which either navigates into a running session or resolves to the
 * feedback to show. The parent owns the list of classes: it is read here to recognise duplicates,
 * and onDidEnroll tells of a class that the list lacks. A refused enrolment isn't final, since the
 * code may still belong to a session that students can enter.
 */
import { type FormEvent, useId, useState } from 'react'
import { Validators } from '#foundation/constants/Validators.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ClassSessionController } from '#presenter/session/ClassSessionController.ts'
import { CLASS_REFUSALS, type ClassFolder } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { joinRoute, learnerClassRoute } from '../../learner/learnerRoutes.ts'
import { ClassService } from '../services/ClassService.ts'
import { ErrorBlock } from '../shell/blocks.tsx'
import type { NodeRecord } from './nodes.ts'

interface ClassCodeEntryProps {
  classes: NodeRecord[]
  onDidEnroll: (folder: ClassFolder) => void
}

/** Where a student adds a class by its code, which leads on into the session while one runs. */
export function ClassCodeEntry({ classes, onDidEnroll }: ClassCodeEntryProps) {
  const [classCode, setClassCode] = useState('')
  const [feedback, setFeedback] = useState<{ error?: string; success?: string }>({})
  const [isBusy, setBusy] = useState(false)
  const id = useId()
  const texts = lang.class.student

  // What it resolves to replaces the old feedback as a whole, so that an earlier error goes when a
  // later try succeeds. A failed request becomes a text and not a rejection, which lets
  // handleSubmit get to the end and free the form.
  const enroll = async (code: string): Promise<typeof feedback> => {
    if (!Validators.isValidClassCode(code)) return { error: texts.badCode }
    try {
      // Only the school knows: the teacher may have taken the student out of a class that is still listed here.
      const folder = await ClassService.studentEnroll(code)
      // Comes before the check for duplicates: a student who is in the class already and types its
      // code during a session wants to get in and is not told off. The list is left as it is on
      // this way.
      if (folder.sessionActive) return leadTo(learnerClassRoute(code))
      const isListed = classes.some(({ id }) => id === folder.id)
      // It takes both to be a duplicate. A student who was taken out and enrols again is new but
      // still listed: that succeeds, without a second row. One who is enrolled but doesn't see the
      // class yet gets it added.
      if (!folder.isNew && isListed) return { error: stringFormat(texts.duplicateEntry, folder.title) }
      if (!isListed) onDidEnroll(folder)
      setClassCode('')
      return { success: stringFormat(texts.successMessage, folder.title) }
    } catch (failure) {
      // A session without a class has a code of its own. Where a teacher has typed the list, students choose their name.
      const isTyped = hasError(failure, CLASS_REFUSALS.noEnrolment)
      // The roster is only asked for after these two refusals. With a session running, a class
      // that takes no enrolment leads to joinRoute, where the name is chosen, and an unknown code
      // to learnerClassRoute. With none running, the refusal is explained below like others.
      if ((isTyped || hasError(failure, CLASS_REFUSALS.unknownCode)) && (await isRunning(code)))
        return leadTo(isTyped ? joinRoute(code) : learnerClassRoute(code))
      return {
        error: explain(failure, texts.enrollError, {
          [CLASS_REFUSALS.googleEnrolment]: texts.googleClassroomEnrollError,
        }),
      }
    }
  }
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    // Enter in the input submits the form as well, so the check can't be left to the button. The
    // form is busy until the answer is there.
    if (isBusy) return
    setBusy(true)
    setFeedback(await enroll(classCode.trim()))
    setBusy(false)
  }
  return (
    <form className="ov-class-code-entry form-row" noValidate onSubmit={handleSubmit}>
      <label htmlFor={id}>{texts.codeLabel}</label>
      <div className="ov-buttons">
        <input
          id={id}
          className="form-control"
          dir="ltr"
          autoComplete="off"
          autoCapitalize="characters"
          spellCheck={false}
          aria-invalid={Boolean(feedback.error)}
          value={classCode}
          onChange={({ target }) => setClassCode(target.value)}
        />
        <Button type="submit" text={texts.addCode} isLoading={isBusy} />
      </div>
      {feedback.error && <ErrorBlock>{feedback.error}</ErrorBlock>}
      <p className="ov-class-note" role="status">
        {feedback.success}
      </p>
    </form>
  )
}

/**
 * The empty object is the feedback of a student who is on the way out: neither an error nor a
 * success.
 */
function leadTo(route: string): object {
  AppRouter.navigate(route)
  return {}
}

/**
 * A roster that can't be fetched, for whatever reason, counts as no session. The student then
 * reads why the enrolment was refused, not why this second request failed.
 */
const isRunning = (code: string) =>
  ClassSessionController.fetchRoster(code).then(
    () => true,
    () => false,
  )
