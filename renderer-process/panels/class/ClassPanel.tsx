/*
 * Lists the teacher's classes and turns a press into one of three things: return to the running
 * session, start one, or ask before another is ended. What runs is known from `sessionState` at
 * first, but the start request can also report a session that the state doesn't hold. Both ways
 * lead to the same question through `switching`, and consent sends the request again with
 * `isReplacing`.
 */
import { useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { ClassList } from '../../components/lists/ClassList.tsx'
import { ConfirmationPanel } from '../../components/overlays/ConfirmationPanel.tsx'
import { Loading } from '../../components/overlays/Loading.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { tenantService } from '../../services/tenantService.ts'
import { SessionWindow } from '../../windows/session/SessionWindow.ts'
import { useSessionRequest } from '../../windows/session/useSessionRequest.ts'
import type { ClassPanelProps } from '../panelProps.ts'
import { describeActivity } from './describeActivity.ts'
import { OfflinePanel } from './OfflinePanel.tsx'
import { useClasses } from './useClasses.ts'

/** Starts a session with one of the teacher's classes, or without one. Other panels show it until a session runs. */
export function ClassPanel({
  sessionState,
  isOnline,
  isRestoring,
  onClassSessionStarted,
  title,
}: ClassPanelProps & { title?: string }) {
  const texts = i18n.components.panels.Class
  // An undefined `isOnline` counts as online; only an explicit `false` holds the loading back.
  const { classes, isLoading, hasFailed } = useClasses(isOnline !== false)
  const { running, failure, run } = useSessionRequest()
  /** The class for which a running session would end, and that session's, while the teacher is asked. */
  const [switching, setSwitching] = useState<{ classId: string | null; runningClassId: string | null }>()
  // Stays below the hooks, since React needs them called in the same order whether or not the
  // panel is offline.
  if (isOnline === false) return <OfflinePanel title={title ?? texts.title} />

  const activity = describeActivity(sessionState)
  const titleOf = (classId: string | null) => classes.find(({ id }) => id === classId)?.title
  // Three cases: an id for a class, null for a session without a class, and an empty string for no
  // session. Null can't mean "none", because it is itself a choice that `handleClassSelected`
  // receives.
  const runningClassId = sessionState?.sessionToken ? (sessionState.sectionId ?? null) : ''
  const start = async (classId: string | null, isReplacing = false) => {
    // Closes the question first, so that a confirmed switch shows the progress and not the old
    // dialog.
    setSwitching(undefined)
    const { tenant } = tenantService
    await run('start', async () => {
      // A result means that nothing was started because another session is in use. For example,
      // with no session in the state and science running at the school, a press on maths comes
      // back with science, and the question names both.
      const inUse = await SessionWindow.startSession({ classId, tenant, isReplacing })
      // The callback waits for a start without conflict, so the surrounding panels don't move on
      // while the teacher is still being asked.
      if (inUse) setSwitching({ classId, runningClassId: inUse.classId })
      else onClassSessionStarted?.(classId)
    })
  }
  // A press on the class that already runs sends no request. With null running, a press on null
  // goes straight back to the session, while a press on maths asks first.
  const handleClassSelected = (classId: string | null) => {
    if (classId === runningClassId) onClassSessionStarted?.(classId)
    else if (runningClassId === '') void start(classId)
    else setSwitching({ classId, runningClassId })
  }
  return (
    <Panel
      title={title ?? texts.title}
      panelSize={ClassPanel.panelSize}
      alertMessage={failure || (hasFailed ? texts.loadFailed : '')}
      alertType="error"
      alertDismissible
    >
      <PanelSection title={i18n.components.panels.Poll.startClass} fullHeight>
        <ClassList
          classes={classes}
          selectedClassId={switching ? switching.runningClassId : runningClassId}
          connectedStudents={sessionState?.connectedStudents}
          onClassSelected={handleClassSelected}
        />
        {isLoading && <p className="class-loading">{i18n.components.loading.loading}</p>}
      </PanelSection>
      {isRestoring && <Loading />}
      {running && <Loading text={i18n.components.loading.startingClassSession} />}
      {switching && (
        <ConfirmationPanel
          type="delete"
          title={titleOf(switching.classId)}
          message={texts.switchSession.prompt}
          buttonYesText={texts.switchSession.switchButton}
          onYes={() => start(switching.classId, true)}
          onNo={() => setSwitching(undefined)}
          onOverlayClick={() => setSwitching(undefined)}
        >
          <p>
            {titleOf(switching.runningClassId)} · {texts.connected}
          </p>
          {activity && <p>{activity}</p>}
        </ConfirmationPanel>
      )}
    </Panel>
  )
}
// `as const` keeps the literal type, so the value fits a prop that takes only named sizes.
ClassPanel.panelSize = 'large' as const
