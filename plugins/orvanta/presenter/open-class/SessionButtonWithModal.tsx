/*
 * Draws the button for the connected class and, once it is pressed, loads and mounts the session
 * modal. The outer component owns the open flag and decides what the modal may offer; the inner
 * one observes the store and turns its state into a name, a status text, a badge and a spoken
 * label. Pressing sets the flag, and the modal's onExit clears it. The session is refreshed as
 * soon as the button mounts, so the class can be told before the modal was ever opened.
 */
import './session-button.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { memo, useEffect, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ClassAvatar } from '#ui-kit/elements/avatars/ClassAvatar.tsx'
import { ClassSessionStore } from '../session/store/ClassSessionStore.ts'
import type { SessionModalProps } from './SessionModalWithStore.tsx'

interface ButtonLook {
  wrapperCls?: string
  showMeta?: boolean
  showBadgeCount?: boolean
  /** In pixels. */
  dimensionBase?: number
}

type ModalLook = Pick<SessionModalProps, 'showJoinClassBtn' | 'hideChangeClassButton' | 'hideConnectionsRightCol'>

/**
 * Lives outside the component so that its identity stays the same from render to render. The
 * import above brings in only types, so the modal's code is fetched when this is called.
 */
const loadModal = async () => (await import('./SessionModalWithStore.tsx')).SessionModalWithStore

/** Shows the connected class and opens its modal. */
export const SessionButtonWithModal = memo(function SessionButtonWithModal({
  wrapperCls,
  showMeta = true,
  showBadgeCount = true,
  dimensionBase = 40,
  showJoinClassBtn = true,
  hideChangeClassButton = false,
  hideConnectionsRightCol = false,
}: ButtonLook & ModalLook) {
  const [modalActive, setModalActive] = useState(false)
  const isInShell = DesktopBridge.isEmbeddedInsideDesktop()
  // Inside the desktop shell the join button and the change button are both withheld, whatever the
  // caller asked for.
  const modal: SessionModalProps = {
    active: true,
    showJoinClassBtn: showJoinClassBtn && !isInShell,
    hideChangeClassButton: hideChangeClassButton || isInShell,
    hideConnectionsRightCol,
    onExit: () => setModalActive(false),
  }
  // The modal is mounted only while modalActive is true. onFailure shares onExit, so a load that
  // fails resets the flag and the next press mounts it afresh.
  return (
    <div className={clsx('session-button-modal-container', wrapperCls)} style={{ minHeight: dimensionBase }}>
      <ConnectedClassButtonWithStore
        store={ClassSessionStore}
        showMeta={showMeta}
        showBadgeCount={showBadgeCount}
        dimensionBase={dimensionBase}
        onButtonClick={() => setModalActive(true)}
      />
      {modalActive && <Bundle load={loadModal} props={modal} onFailure={modal.onExit} />}
    </div>
  )
})

interface ConnectedClassButtonProps extends ButtonLook {
  store: ClassSessionStore
  disabled?: boolean
  onButtonClick?: () => unknown
}

/**
 * Here showBadgeCount defaults to false, whereas SessionButtonWithModal passes true unless told
 * otherwise.
 */
export const ConnectedClassButtonWithStore = observer(function ConnectedClassButtonWithStore({
  store,
  wrapperCls,
  showMeta = true,
  showBadgeCount = false,
  dimensionBase = 40,
  disabled = false,
  onButtonClick,
}: ConnectedClassButtonProps) {
  useEffect(() => {
    // The modal tries again, and tells the teacher who wants a session why there is none.
    store.refreshSession(true).catch((reason) => ErrorLog.warn('ConnectedClassButton -> refreshSession', reason))
  }, [store])
  const { ariaLabels, meta } = lang.elementOpenClass.sessionButton
  // With || an empty section name gets the fallback too, not just a missing one.
  const nameOfClass = store.sessionState.sectionName || lang.classSession.classTitleFallback
  const count = store.connectedUsers.length
  const { assessmentName } = store.sessionState
  // Decides whether the spoken label includes the status. With showMeta off, nobody connected and
  // no assessment it holds no status; with 3 connected it tells the count even though no text is
  // drawn.
  const isTold = showMeta || count > 0 || Boolean(assessmentName)
  // A running assessment wins over the count: with a name and 5 connected, only the assessment is
  // told.
  const presence = assessmentName
    ? stringFormat(lang.classSession.running.assessment, assessmentName)
    : count > 0
      ? stringFormat(meta.connections, count)
      : meta.connectStudents
  return (
    <button
      type="button"
      className={clsx('ov-ocm-connected-class-btn', wrapperCls)}
      aria-label={[ariaLabels.connectedClass, nameOfClass, isTold && presence].filter(Boolean).join(' ')}
      disabled={disabled}
      onClick={onButtonClick}
    >
      <span className="ov-ocm-connected-class-btn__avatar">
        <ClassAvatar dimensionBase={dimensionBase} />
        {showBadgeCount && count > 0 && <span className="badge" data-count={count} />}
      </span>
      {showMeta && (
        <span className="ov-ocm-connected-class-btn__meta">
          <strong className="ov-cut">{nameOfClass}</strong> <span className="ov-cut ov-muted">{presence}</span>
        </span>
      )}
      {showMeta && <span className="ov-ocm-connected-class-btn__arrow p-icon-caret-down" aria-hidden />}
    </button>
  )
})
