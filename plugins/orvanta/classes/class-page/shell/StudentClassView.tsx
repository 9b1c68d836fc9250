/*
 * Tells a student, where the cloud is not enabled, whether the class has an active session, and
 * offers the buttons to join it. The view hands the class id to the panel, which keeps a
 * LiveSessions store and draws again as that store changes.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { viewOf } from './ClassModule.tsx'
import { ClassPageView } from './ClassPageView.ts'
import { JoinButtons } from './JoinButtons.tsx'
import { LiveSessions } from './LiveSessions.ts'

/** On a local server all that a student does with a class is to join its session. */
export class StudentClassView extends ClassPageView {
  override init(options: object): void {
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, hideRightColumn: true, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    // With the cloud enabled, or for a user who is no student, the centre stays as the base class
    // left it.
    if (AppConfig.isCloudEnabled() || !UserContext.isStudent()) return
    void this.renderCenter(viewOf(() => <JoinClassPanel classId={this.classInfo.classId} />))
  }
}

const JoinClassPanel = observer(function JoinClassPanel({ classId }: { classId: string }) {
  // The initialiser runs once per mount, so later draws keep the same store and the effect below
  // does not ask again.
  const [live] = useState(() => new LiveSessions(classId))
  useEffect(() => {
    // Without this permission nothing is fetched, and the texts follow the state the store began
    // with.
    if (UserStore.hasPermission('STUDENT_CLASS_JOIN')) void live.refresh()
  }, [live])
  const { running, notRunning, joinNow, waitForTeacher } = lang.class.header
  const [title, description] = live.sessionIsActive ? [running, joinNow] : [notRunning, waitForTeacher]
  return (
    <EmptyState wrapperCls="p-icon-user-group" title={title} description={description}>
      <JoinButtons live={live} />
    </EmptyState>
  )
})
