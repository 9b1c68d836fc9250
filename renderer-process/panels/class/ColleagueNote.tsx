/*
 * Looks up whether a colleague holds a session with the same class and renders nothing if not. A
 * press looks again, then either takes over directly or asks first when an assessment or a poll
 * runs. The takeover goes through the parent's `run`, and a last look afterwards refreshes the
 * note.
 */
import { useCallback, useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ColleagueSession } from '#tenant-server/contract/sessions.ts'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { classSessionService } from '../../services/classSession.ts'

interface ColleagueNoteProps {
  studentCount: number
  /** Runs the request that takes the class over, and shows how it fares. */
  run(request: () => Promise<unknown>): Promise<unknown>
}

/** Names another teacher who has connected the same class, and offers to take it over. */
export function ColleagueNote({ studentCount, run }: ColleagueNoteProps) {
  // The empty object means that no colleague is known; the missing token is what hides the note.
  const [colleague, setColleague] = useState<Partial<ColleagueSession>>({})
  const [isAsking, setIsAsking] = useState(false)
  // Stores the result for rendering and also returns it, because a caller can't see the new state
  // before the next render.
  const look = useCallback(async () => {
    const found = await classSessionService.findColleague()
    setColleague(found)
    return found
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: when students come, a colleague's session may have ended
  useEffect(() => {
    // A failed look is only logged, and the colleague found before stays on show.
    look().catch((error) => logService.warn('ColleagueNote -> look', error))
  }, [look, studentCount])
  const { sessionToken, teacherName, assessmentName, isPolling } = colleague
  if (!sessionToken) return null
  const { colleague: texts, endSession } = i18n.components.panels.ClassSession
  // The look runs only after a successful takeover. Being part of the request, its failure reaches
  // `run` too.
  const takeOver = () => run(() => classSessionService.takeOver(sessionToken).then(look))
  const handleClick = async () => {
    // The colleague may have begun a poll since the last look. If this look fails, what was known
    // before decides.
    const found = await look().catch(() => colleague)
    if (found.assessmentName || found.isPolling) setIsAsking(true)
    else await takeOver()
  }
  return (
    <div className="class-session-panel__colleague">
      <p>{stringFormat(texts.teaches, teacherName)}</p>
      <ShellButton type={2} text={texts.takeOver} action={handleClick} />
      {isAsking && (
        <ConfirmationPanel
          type="delete"
          title={texts.takeOver}
          message={
            assessmentName ? stringFormat(endSession.assessment, assessmentName) : isPolling ? endSession.poll : ''
          }
          buttonYesText={texts.takeOver}
          buttonCancelText={endSession.cancelButton}
          onYes={() => {
            // Closes the question before the request starts, so it can't be confirmed twice.
            setIsAsking(false)
            void takeOver()
          }}
          onNo={() => setIsAsking(false)}
        />
      )}
    </div>
  )
}
