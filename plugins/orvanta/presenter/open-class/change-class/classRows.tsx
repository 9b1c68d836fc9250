/*
 * Draws one class as a button with a second layer that can cover it: a question to confirm, or a
 * note that it is connecting. ClassRow keeps both layers in the document and switches which of
 * them is exposed, so each kind of row only supplies the covering layer and says when it covers.
 * Presses travel up with the section's id, and a cancel travels up the same callback without one.
 */
import clsx from 'clsx'
import { Fragment, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ClassAvatar } from '#ui-kit/elements/avatars/ClassAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { OVOCMConnectionsCount } from '../blocks/toolbar.tsx'

interface ClassButtonProps {
  sectionId: string
  nameOfClass: string
  subjectId?: string
  connectionsCount?: number
  classMeta?: readonly string[]
  isConnected?: boolean
  disabled?: boolean
}

export interface ClassRowProps extends ClassButtonProps {
  connectingToClass?: boolean
  /** Without an id when the teacher has cancelled. */
  onClassSelect?: (classId?: string) => unknown
}

interface ConfirmingProps {
  isConfirming?: boolean
  /** What the connected class loses, in sentences. */
  stakes?: readonly string[]
  onConnectClassClick?: (classId: string) => unknown
}

/** A class whose choice is confirmed first, since it disconnects everybody. */
export function OVOCMClassListConfirmAction({
  isConfirming = false,
  stakes,
  onConnectClassClick,
  ...row
}: ClassRowProps & ConfirmingProps) {
  // The question is rendered for uncovered rows too, so its buttons get tabIndex -1 there;
  // otherwise Tab would stop at buttons hidden from screen readers.
  return (
    <ClassRow {...row} isCovered={isConfirming}>
      <OVOCMClassListItemActionConfirm
        stakes={stakes}
        connectingToClass={row.connectingToClass}
        tabIndex={isConfirming ? 0 : -1}
        onConfirmClick={() => onConnectClassClick?.(row.sectionId)}
        onCancelClick={() => row.onClassSelect?.()}
      />
    </ClassRow>
  )
}

/** A class that is connected at once. */
export function OVOCMClassListDirectAction(row: ClassRowProps) {
  // Covered only while this very class is being connected. The layer has nothing to focus, so
  // unlike the question it needs no tabIndex.
  return (
    <ClassRow {...row} isCovered={row.connectingToClass ?? false}>
      <div className="ov-ocm-class-list-item-action-confirm ov-ocm-class-list-item-action-connecting">
        <LoadingSpinner /> {lang.elementOpenClass.changeClass.connecting}
      </div>
    </ClassRow>
  )
}

function ClassRow({
  isCovered,
  children,
  onClassSelect,
  ...button
}: ClassRowProps & { isCovered: boolean; children: ReactNode }) {
  // The connected class is left out of the Tab order but can still be focused by script, which
  // ChangeClassWithStore does after a change.
  return (
    <div className={clsx('ov-ocm-class-list-action', isCovered && 'mod-confirming')}>
      <div className="ov-ocm-class-list-action__class" aria-hidden={isCovered}>
        <OVOCMClassListItemAction
          {...button}
          tabIndex={isCovered || button.isConnected ? -1 : 0}
          onClick={onClassSelect}
        />
      </div>
      <div className="ov-ocm-class-list-action__confirm" aria-hidden={!isCovered}>
        {children}
      </div>
    </div>
  )
}

export function OVOCMClassListItemAction(
  props: ClassButtonProps & { tabIndex?: number; onClick?: (id: string) => unknown },
) {
  const { sectionId, nameOfClass, subjectId, connectionsCount, classMeta = [], isConnected, disabled } = props
  // aria-current must be absent, not false: React would write false out as text, and the
  // button[aria-current] lookup in ChangeClassWithStore would match any row. Being connected
  // doesn't disable the button, since a disabled one can't take that focus; the click handler
  // ignores the press instead. A row that isn't connected lists its classMeta with a dot before
  // each text but the first, so 3 texts get 2 dots. The texts serve as keys and so have to differ
  // within a row.
  return (
    <button
      type="button"
      className={clsx('ov-ocm-class-list-item-action', isConnected && 'ov-ocm-class-list-item-action--connected')}
      aria-label={nameOfClass}
      aria-current={isConnected || undefined}
      tabIndex={props.tabIndex}
      disabled={disabled}
      onClick={() => isConnected || props.onClick?.(sectionId)}
    >
      <ClassAvatar subjectId={subjectId} dimensionBase={64} />
      <strong className="ov-row">
        <bdi className="ov-cut" title={nameOfClass}>
          {nameOfClass}
        </bdi>
      </strong>
      <span className="ov-muted ov-small">
        {isConnected ? (
          <OVOCMConnectionsCount connectionsCount={connectionsCount} />
        ) : (
          classMeta.map((text, index) => (
            <Fragment key={text}>
              {index > 0 && <span className="ov-ocm-dot"> · </span>}
              {text}
            </Fragment>
          ))
        )}
      </span>
    </button>
  )
}

interface ConfirmProps {
  stakes?: readonly string[]
  connectingToClass?: boolean
  tabIndex?: number
  onConfirmClick?: () => unknown
  onCancelClick?: () => unknown
}

export function OVOCMClassListItemActionConfirm({
  stakes = [],
  connectingToClass,
  tabIndex,
  onConfirmClick,
  onCancelClick,
}: ConfirmProps) {
  const texts = lang.elementOpenClass.changeClass.confirmation
  // Shared by both buttons: while the class is being connected neither can be pressed, so the
  // change can't be cancelled or sent twice from here.
  const both = { tabindex: tabIndex, disabled: connectingToClass }
  // The stakes follow the fixed message in one paragraph: a message M with the stakes "A." and
  // "B." reads "M A. B.", and without stakes just M.
  return (
    <div className="ov-ocm-class-list-item-action-confirm">
      <p>
        <strong>{texts.title}</strong> {[texts.message, ...stakes].join(' ')}
      </p>
      <Button {...both} buttonType={2} text={texts.cancel} action={() => onCancelClick?.()} />
      <Button
        {...both}
        buttonType={1}
        text={texts.continue}
        isLoading={connectingToClass}
        action={() => onConfirmClick?.()}
      />
    </div>
  )
}
