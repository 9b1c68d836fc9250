/*
 * Lists the connected students, or an invitation to connect while there are none. The list holds
 * one piece of state, the token of the student whose removal button is revealed, and derives from
 * it which row is swiped open. A press on a row goes up to the list, which moves or clears that
 * token; a press on the revealed button goes past the list to the caller. The rows hold no state
 * of their own.
 */
import clsx from 'clsx'
import { memo, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { OVOCMListAction } from '../blocks/actions.tsx'
import { OVOCMSwipeout } from '../blocks/OVOCMSwipeout.tsx'

/**
 * Keyed by a user's `deviceType`: 'tablet' gives 'p-icon-device-tablet'. A type that is not listed
 * gives `undefined`, and the row is drawn without an icon of its own.
 */
const DEVICE_ICONS = new Map([
  ['mobile', 'p-icon-mobile-phone'],
  ['tablet', 'p-icon-device-tablet'],
  ['desktop', 'p-icon-device-desktop'],
])

export interface StudentListProps {
  wrapperCls?: string
  connectedUsers?: readonly ConnectedUser[]
  /**
   * Only reports the wish. The row stays until the caller passes a list without the student.
   */
  onRemoveStudentClick?: (student: ConnectedUser) => unknown
}

/** The connected students. A press on one reveals the button that removes them. */
export const OVOCMStudentList = memo(function OVOCMStudentList({
  wrapperCls,
  connectedUsers = [],
  onRemoveStudentClick,
}: StudentListProps) {
  // One token instead of a flag for each row, so that at most one row is open: with A revealed, a
  // press on B closes A and opens B, and a second press on B closes it. When the revealed student
  // leaves, the token matches no row and nothing is open.
  const [revealed, setRevealed] = useState<string>()
  // Has to come after the hook, since React needs the same hooks in each render, whether or not
  // there are students.
  if (connectedUsers.length === 0) return <OVOCMStudentListEmptyState />
  return (
    <ul className={clsx('ov-ocm-student-list', wrapperCls)}>
      {connectedUsers.map((student) => (
        <li key={student.userToken}>
          <OVOCMStudentListItem
            student={student}
            swipeout={student.userToken === revealed}
            onStudentClick={({ userToken }) => setRevealed(userToken === revealed ? undefined : userToken)}
            onRemoveStudentClick={onRemoveStudentClick}
          />
        </li>
      ))}
    </ul>
  )
})

/**
 * The list and its rows share the type of the removal handler, so the two cannot drift apart.
 */
interface StudentListItemProps extends Pick<StudentListProps, 'onRemoveStudentClick'> {
  student: ConnectedUser
  swipeout?: boolean
  onStudentClick?: (student: ConnectedUser) => unknown
}

/**
 * The removal button is in the page even while the row is closed. It is then hidden from screen
 * readers and taken out of the tab order, or the keyboard would land on a button nobody sees.
 */
export function OVOCMStudentListItem({
  student,
  swipeout = false,
  onStudentClick,
  onRemoveStudentClick,
}: StudentListItemProps) {
  // A user without a device type is handled like one with an unknown type. The full name serves as
  // the label, as the visible one goes through `CutName`.
  const { userName, deviceType = '' } = student
  return (
    <OVOCMSwipeout
      wrapperCls="ov-ocm-student-list-item"
      swipeout={swipeout}
      primary={
        <OVOCMListAction
          iconCls={DEVICE_ICONS.get(deviceType)}
          text={<CutName name={userName} />}
          ariaLabel={userName}
          onClick={() => onStudentClick?.(student)}
        />
      }
      secondary={
        <OVOCMListAction
          variantCls="--destructive"
          iconCls="p-icon-trash-o"
          ariaLabel={stringFormat(lang.elementOpenClass.connectionsStudentList.ariaLabels.removeStudent, userName)}
          ariaHidden={!swipeout}
          tabIndex={swipeout ? 0 : -1}
          onClick={() => onRemoveStudentClick?.(student)}
        />
      }
    />
  )
}

/**
 * Its icons are decoration and hidden from screen readers, which leaves the two messages to be
 * read out.
 */
export function OVOCMStudentListEmptyState() {
  const { message, readyMessage } = lang.elementOpenClass.connectionsStudentList.emptyState
  return (
    <div className="ov-ocm-student-list-empty-state">
      <div className="ov-ocm-student-list-empty-state__devices" aria-hidden="true">
        <span className="p-icon-device-tablet" />
        <span className="p-icon-device-laptop" />
        <span className="p-icon-mobile-phone" />
      </div>
      <strong>{message}</strong>
      <p className="ov-muted ov-row">
        <span className="p-icon-spinner" aria-hidden="true" />
        {readyMessage}
      </p>
    </div>
  )
}
