/*
 * Opens a class session for a signed-in teacher and fills the modal with its connections, quick
 * polls, recent resources and the list of classes. The outer component turns visitors away before
 * the content mounts, because mounting the content is what asks the store for a session. The
 * content then follows two things that arrive independently: the session in the shared store, and
 * the teacher's classes, fetched on their own. Until both are settled the left column shows a
 * spinner or a way to try again, and OVOCMContent arranges the finished parts.
 */
import './open-class.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import { AD_HOC } from '../session/CLASS_SESSION_CONSTANTS.ts'
import { isHandset } from '../session/ConnectedUserStore.ts'
import { Reconnecting } from '../session/Reconnecting.tsx'
import { describeSessionFailure, showSessionFailure } from '../session/sessionFailures.ts'
import { ClassSessionStore as store } from '../session/store/ClassSessionStore.ts'
import { endSession } from '../session/store/endSession.ts'
import { ChangeClassWithStore } from './change-class/ChangeClassWithStore.tsx'
import type { ClassEntry } from './change-class/describeClass.ts'
import { ConnectionsWithStore } from './connections/ConnectionsWithStore.tsx'
import { OVOCMContent } from './OVOCMContent.tsx'
import { OVOCMQuickPollUI } from './OVOCMQuickPollUI.tsx'
import { RecentlyInDriveWithStore } from './recent/RecentlyInDriveWithStore.tsx'
import { TryAgain } from './TryAgain.tsx'

export interface SessionModalProps {
  active?: boolean
  /** Opened for a quick poll: the recent resources stay away, and on a phone the poll comes first. */
  isQuickPoll?: boolean
  showJoinClassBtn?: boolean
  hideChangeClassButton?: boolean
  hideConnectionsRightCol?: boolean
  onExit?: () => unknown
}

/** The teacher's window on the class session: who is connected, how to join, and what to present. */
export function SessionModalWithStore({ active = false, ...props }: SessionModalProps) {
  const isVisitor = active && !UserStore.isAuthenticated()
  // An effect event reads the onExit of the latest render, so it needn't be a dependency: a new
  // callback from the parent doesn't show the notice a second time.
  const turnAway = useEffectEvent(() => {
    showNotice({ text: lang.core.errors.signInFirst })
    props.onExit?.()
  })
  useEffect(() => {
    if (isVisitor) turnAway()
  }, [isVisitor])
  // Stands after the hooks, whose order must not change between renders, and before the content,
  // which would open a session on mounting.
  if (isVisitor) return null
  return (
    <OVAriaModal
      active={active}
      wrapperCls={props.hideConnectionsRightCol ? 'ov-ocm-modal--narrow' : 'ov-ocm-modal'}
      titleText={lang.elementOpenClass.modalTitle}
      onExit={props.onExit}
    >
      <OpenClassContentWithStore {...props} />
    </OVAriaModal>
  )
}

const OpenClassContentWithStore = observer(function OpenClassContentWithStore(props: SessionModalProps) {
  const { isQuickPoll, showJoinClassBtn, hideChangeClassButton, hideConnectionsRightCol, onExit } = props
  const { value: classes, hasFailed, reload } = useLoaded('', fetchClasses)
  const [failure, openSession] = useOpenedSession()
  const { sectionId, sectionName } = store.sessionState
  // Undefined while the classes load, after loading failed, or when no class has the session's id;
  // isStudentRoster is then false.
  const connected = classes?.find(({ id }) => id === sectionId)

  const handleRemoveStudentClick = (student: ConnectedUser) =>
    store.removeConnectedUser(student.userToken, isHandset(student)).catch(showSessionFailure)
  const handleEndClassClick = async () => {
    try {
      // A falsy answer leaves the modal open, as the session wasn't ended.
      if (await endSession()) onExit?.()
    } catch (reason) {
      showSessionFailure(reason)
    }
  }
  const showConnections = () => {
    // The session is asked about first, so a failure text that is already set stays unseen while
    // the session is active.
    if (!store.isSessionActive) return failure ? <TryAgain text={failure} onClick={openSession} /> : <LoadingSpinner />
    // Where students join depends on the kind of the class.
    if (sectionId && !classes && !hasFailed) return <LoadingSpinner />
    // Reached without classes in two cases: the session has no section, so there is nothing to
    // wait for, or the list failed, which mustn't keep the teacher from the connections.
    return (
      <ConnectionsWithStore
        store={store}
        showJoinClassBtn={showJoinClassBtn}
        isStudentRoster={connected?.rosterType?.id === ROSTER_TYPES.STUDENT}
        onRemoveStudentClick={handleRemoveStudentClick}
        onEndClassClick={handleEndClassClick}
      />
    )
  }
  // The entry without a class leads the list even while classes is undefined, so the list has one
  // row before the others arrive. If loading failed, TryAgain takes the place of the whole list.
  return (
    <OVOCMContent
      nameOfClass={sectionName || lang.classSession.classTitleFallback}
      classId={sectionId}
      showChangeClassButton={!hideChangeClassButton}
      onCloseClick={onExit}
      ConnectionsUI={
        <div className={clsx('ov-ocm-connections-layout', isQuickPoll && 'mod-quick-poll')}>
          <div className="ov-ocm-connections-layout__left">{showConnections()}</div>
          {!hideConnectionsRightCol && (
            <div className="ov-ocm-connections-layout__right">
              {/* A poll is asked on a card of a lesson. */}
              {UserStore.hasPermission('LESSON_ACCESS') && <OVOCMQuickPollUI />}
              {!isQuickPoll && <RecentlyInDriveWithStore store={store} />}
              <Reconnecting />
            </div>
          )}
        </div>
      }
      ChangeClassUI={
        !hasFailed ? (
          <ChangeClassWithStore
            store={store}
            teacherClasses={[{ id: AD_HOC, title: lang.classSession.classTitleFallback }, ...(classes ?? [])]}
          />
        ) : (
          <TryAgain text={lang.presenter.error.classes} onClick={reload} />
        )
      }
    />
  )
})

/**
 * An answer without data becomes an empty array. That is truthy and so ends the wait in
 * showConnections, where null would keep the spinner turning.
 */
const fetchClasses = async () => (await FetchClient.post<ClassEntry[]>('staff/getLoggedInUserSections')).data ?? []

/** Whoever opens the modal wants a session. Gives what to say as long as there is none. */
function useOpenedSession(): [failure: string, open: () => void] {
  const [failure, setFailure] = useState('')
  const open = useCallback(() => {
    setFailure('')
    // Success sets a text as well. It isn't seen while the session runs, but once isSessionActive
    // turns false showConnections offers it with TryAgain. Pressing that clears the text, which
    // brings the spinner back, and asks the store again.
    store.openClass().then(
      () => setFailure(lang.presenter.error.sessionEnded),
      (reason) => setFailure(describeSessionFailure(reason)),
    )
  }, [])
  // open keeps its identity, so later renders don't run this again. It returns nothing, as an
  // effect may only return a cleanup function.
  useEffect(open, [open])
  return [failure, open]
}
