import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ClassSessionController } from '../../session/ClassSessionController.ts'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import type { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import { takeOver } from '../../session/store/takeOver.ts'

type Colleague = Awaited<ReturnType<typeof ClassSessionController.findColleague>>

interface SessionNotesProps {
  store: ClassSessionStore
  /** Unless the window lies over the page on which it is presented. */
  onReturn?: () => unknown
}

/** What a teacher has to know before she begins anything with the class: what runs, or that a colleague has it. */
export const SessionNotes = observer(function SessionNotes({ store, onReturn }: SessionNotesProps) {
  const { sessionToken, assessmentName, isPolling } = store.sessionState
  const [colleague, setColleague] = useState<Colleague>()
  const look = useCallback(() => {
    ClassSessionController.findColleague().then(setColleague, (reason) => ErrorLog.warn('SessionNotes -> look', reason))
  }, [])
  const { length } = store.connectedUsers
  // biome-ignore lint/correctness/useExhaustiveDependencies: when students come, a colleague's session may have ended
  useEffect(look, [look, sessionToken, length])
  const { running, colleague: texts } = lang.classSession
  return (
    <>
      {(assessmentName || isPolling) && onReturn && (
        <p className="ov-ocm-note">
          {assessmentName ? stringFormat(running.assessment, assessmentName) : running.poll}
          <Button buttonType={1} text={assessmentName ? running.goBack : running.goBackToPoll} action={onReturn} />
        </p>
      )}
      {colleague?.sessionToken && (
        <p className="ov-ocm-note">
          {stringFormat(texts.teaches, colleague.teacherName)}
          <Button text={texts.takeOver} action={() => takeOver().catch(showSessionFailure).finally(look)} />
        </p>
      )}
    </>
  )
})
