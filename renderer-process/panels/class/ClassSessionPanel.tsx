/*
 * Shows how to join the running session and lets the teacher pause, resume or end it, or take the
 * class over from a colleague. These requests share one `useSessionRequest`, whose failure appears
 * as the panel's alert. Ending goes through a question unless this teacher has opted out and no
 * activity runs. The session itself comes in through props, and the callbacks in those props do
 * the pausing and ending; the address for students is fetched here.
 */
import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { entranceOf } from '#tenant-server/contract/paths.ts'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { STORAGE } from '../../constants/STORAGE.ts'
import { type TenantFeatures, tenantService } from '../../services/tenantService.ts'
import { userService } from '../../services/userService.ts'
import { LocalStore } from '../../utils/LocalStore.ts'
import { useSessionRequest } from '../../windows/session/useSessionRequest.ts'
import type { ClassSessionPanelProps } from '../panelProps.ts'
import { ColleagueNote } from './ColleagueNote.tsx'
import { describeActivity } from './describeActivity.ts'

/** The running session: how students join, how many have, and pausing and ending it. */
export function ClassSessionPanel(props: ClassSessionPanelProps) {
  const { classId, sessionState, onClassSessionPause, onClassSessionResume, onClassSessionStop, onBackClick } = props
  // Without a state all of these are undefined. The missing token then hides the steps, the count
  // and the actions, leaving the titled panel with its back button.
  const { sessionToken, sessionCode, sectionInfo, connectedStudents, paused } = sessionState ?? {}
  const texts = i18n.components.panels.ClassSession
  // `act` names the request under way, so only the button that was pressed shows as loading. A
  // takeover has no button here, but its failure lands in the same alert.
  const { running: act, failure, run } = useSessionRequest<'pause' | 'end' | 'take over'>()
  const [isAsking, setIsAsking] = useState(false)
  const [doNotAsk, setDoNotAsk] = useState(false)
  const { address, localOnly } = useStudentAddress()

  const end = () => {
    // Comes before the request, so the question is gone while the end button shows the progress.
    setIsAsking(false)
    return run('end', () => onClassSessionStop?.())
  }
  // What runs may be another device's, so it is always asked about.
  const running = describeActivity(sessionState)
  // On a shared board the next teacher may come without a sign-out of the one before.
  const teacher = userService.userId ?? ''
  // Read at each press rather than kept in state, so a choice just stored counts at once. Anything
  // but a stored `true` leads to the question.
  const isUnasked = () => LocalStore.getValueFromObject(STORAGE.DO_NOT_ASK_END_SESSION, teacher) === true
  // A stored opt-out with nothing running ends the session directly. The same opt-out during an
  // activity still asks, and the dialog then leaves its checkbox text empty.
  const handleEndClick = () => (!running && isUnasked() ? end() : setIsAsking(true))
  // The choice is stored when the box changes, not when the end is confirmed, so it stays even if
  // the teacher then cancels.
  const handleDoNotAskChange = () => {
    setDoNotAsk(!doNotAsk)
    // `doNotAsk` keeps its old value until the next render, hence the negation here too. A first
    // tick turns false into true and stores true; unticking stores false.
    LocalStore.pushValueToObject(STORAGE.DO_NOT_ASK_END_SESSION, teacher, !doNotAsk)
  }
  return (
    <Panel
      wrapperCls="class-session-panel"
      title={classId ? (sectionInfo?.title ?? '') : texts.adhocSession}
      panelSize={ClassSessionPanel.panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
      alertMessage={failure}
      alertType="error"
      alertDismissible
    >
      {sessionToken && (
        <>
          <ol className="class-session-panel__steps">
            <li>
              {texts.step1} <strong dir="ltr">{address}</strong>
            </li>
            <li>{(classId ? texts.classContext : texts.adhoc).step2}</li>
          </ol>
          <p className="session-code">{sessionCode}</p>
          {localOnly && <p className="class-session-panel__hint">{texts.localOnly}</p>}
          <p className="class-session-panel__count">
            {texts.connectedStudents} <strong className="ov-num">{connectedStudents?.length ?? 0}</strong>
          </p>
          {classId && (
            <ColleagueNote studentCount={connectedStudents?.length ?? 0} run={(request) => run('take over', request)} />
          )}
          <div className="class-session-panel__actions">
            <ShellButton
              type={1}
              style="full"
              icon={paused ? 'p-icon-play' : 'p-icon-pause'}
              text={paused ? texts.resumeSessionButton : texts.pauseSessionButton}
              isLoading={act === 'pause'}
              action={() => run('pause', () => (paused ? onClassSessionResume : onClassSessionPause)?.())}
            />
            <ShellButton
              type={1}
              style="full"
              wrapperCls="caution"
              icon="p-icon-stop"
              text={texts.endSessionButton}
              isLoading={act === 'end'}
              action={handleEndClick}
            />
          </div>
        </>
      )}
      {isAsking && (
        <ConfirmationPanel
          type="delete"
          message={texts.endSession.prompt}
          checkboxText={running ? '' : texts.endSession.doNotAsk}
          checkboxChecked={doNotAsk}
          checkboxOnChange={handleDoNotAskChange}
          buttonYesText={texts.endSession.endSessionButton}
          buttonCancelText={texts.endSession.cancelButton}
          onYes={end}
          onNo={() => setIsAsking(false)}
        >
          {running && <p>{running}</p>}
        </ConfirmationPanel>
      )}
    </Panel>
  )
}
// The component reads its own size from here, and the literal type is kept by `as const`.
ClassSessionPanel.panelSize = 'medium' as const

/** The address that students type, as the school names it. Asked anew each time: a laptop moves between networks. */
function useStudentAddress(): { address: string; localOnly?: boolean } {
  // Undefined means that no answer has come yet, which differs from the empty object set after a
  // failure.
  const [school, setSchool] = useState<TenantFeatures>()
  useEffect(() => {
    // The second argument of `then` handles the failed request: it is logged, and the empty object
    // lets the fallback below take effect. The empty dependency list means one request per mount.
    tenantService.fetchFeatures(tenantService.tenant).then(setSchool, (error) => {
      logService.warn('ClassSessionPanel -> useStudentAddress', error)
      setSchool({})
    })
  }, [])
  // Nothing is shown until the school has answered, so students don't start typing an address that
  // may change a moment later.
  if (!school) return { address: '' }
  // The tenant stands in when the school names no address or couldn't be asked. In the latter case
  // `localOnly` is undefined and the hint stays away.
  const { studentUrl = tenantService.tenant, localOnly } = school
  return { address: entranceOf(studentUrl), localOnly }
}
