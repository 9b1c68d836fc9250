/*
 * Renders the roster's students as selectable rows, or advice on filling the class when there are
 * none. Being an observer, it renders again when the roster's students, direction or selection
 * change. It changes only the sort direction itself; selecting, adding, syncing and inviting go to
 * the callbacks. What is offered depends on the kind of class, with Google classes tested before
 * the others.
 */
import { CutName } from '#ui-kit/elements/CutName.tsx'
import './roster.css'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { fillPlaces } from '#foundation/locale/fillPlaces.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { useCellKeys } from '#ui-kit/focus/useCellKeys.ts'
import {
  isGoogleClass,
  isStudentGenerated,
  isTeacherGenerated,
  mayAddStudents,
  mayManageClasses,
} from '../shell/classRules.ts'
import { EmptyRosterPanel } from './EmptyRosterPanel.tsx'
import type { Roster } from './Roster.ts'

interface RosterStudentListProps {
  roster: Roster
  onStudentDidSelect: (student: StudentRecord) => void
  onAddDidClick: () => void
  /** Whoever syncs calls back when it has ended, well or not. */
  onSyncDidClick: (onDone: () => void) => void
  onInviteParentsDidClick: () => void
}

/** A class's students by last name, or how to get some. */
export const RosterStudentList = observer(function RosterStudentList(props: RosterStudentListProps) {
  const { roster, onStudentDidSelect, onAddDidClick, onSyncDidClick, onInviteParentsDidClick } = props
  const { classDetail, students, sortDirection } = roster
  const texts = lang.class.roster
  // The row buttons have tabIndex -1, so Tab passes over them and the keyboard relies on the props
  // spread on the list. The name given here is the class those buttons carry.
  const rowKeys = useCellKeys<HTMLUListElement>('list-item')
  const isGoogle = isGoogleClass(classDetail)
  // Shared by the empty state and the list. Either button may be missing, and a class may show
  // neither.
  const controls = (
    <>
      {isGoogle && mayManageClasses() && <SyncButton onSyncDidClick={onSyncDidClick} />}
      {mayAddStudents(classDetail) && <Button icon="p-icon-plus" text={texts.addBtn} action={() => onAddDidClick()} />}
    </>
  )
  if (students.length === 0) {
    // A Google class can be synced, so it skips the advice on codes even if its students join by
    // themselves.
    if (isStudentGenerated(classDetail) && !isGoogle) {
      return <EmptyRosterPanel classDetail={classDetail} onInviteParentsDidClick={onInviteParentsDidClick} />
    }
    const { google, teacherGenerated, sisOnly } = lang.class.teacher.studentRoster.empty
    // Google comes first, then classes whose teacher enters the students; whatever is left gets
    // the texts for lists from the school's system.
    const { headerTxt, bodyTxt } = isGoogle ? google : isTeacherGenerated(classDetail) ? teacherGenerated : sisOnly
    return (
      <EmptyState wrapperCls="p-icon-user-group" title={headerTxt} description={bodyTxt}>
        <div className="ov-buttons mod-center">{controls}</div>
      </EmptyState>
    )
  }
  // Further down, the direction is lowercased into the icon's name, so 'ASC' gives
  // 'p-icon-sort-alpha-asc'. A row that is not selected has aria-current undefined, which leaves
  // the attribute out.
  return (
    <div className="ov-class-list ov-roster">
      <div className="section-controls">
        <div className="ov-grow">
          <p className="ov-class-label">{stringFormat(texts.count, students.length)}</p>
          {isStudentGenerated(classDetail) && !isGoogle && (
            <p className="ov-class-note">
              {fillPlaces(texts.joinByCode, <b className="ov-class-code">{classDetail.classCode}</b>)}
            </p>
          )}
        </div>
        <Button
          buttonType={3}
          icon={`p-icon-sort-alpha-${sortDirection.toLowerCase()}`}
          text={texts.sortByLastName}
          repeats
          action={roster.toggleSort}
        />
        {controls}
      </div>
      <ul {...rowKeys} className="ov-list" aria-label={texts.label}>
        {students.map((student) => (
          <li key={student.id}>
            <button
              type="button"
              tabIndex={-1}
              className="list-item"
              aria-current={student.id === roster.selectedId || undefined}
              onClick={() => onStudentDidSelect(student)}
            >
              <StudentName student={student} />
            </button>
          </li>
        ))}
      </ul>
    </div>
  )
})

/**
 * A record without a profile serves as the avatar's user itself. The avatar is hidden from screen
 * readers, as the full name follows it.
 */
export function StudentName({ student, size }: { student: StudentRecord; size?: string }) {
  return (
    <>
      <span className="ov-class-avatar" aria-hidden>
        <InitialsAvatar user={student.profile ?? student} size={size} />
      </span>
      <CutName className="ov-grow" name={formatUserFullname(student)} />
    </>
  )
}

function SyncButton({ onSyncDidClick }: Pick<RosterStudentListProps, 'onSyncDidClick'>) {
  const [isSyncing, setSyncing] = useState(false)
  const { syncClassBtn, syncingClassBtn } = lang.class.roster
  const handleClick = () => {
    // A second click during a sync is dropped, so one sync runs at a time from this button.
    if (isSyncing) return
    setSyncing(true)
    // Only this callback ends the loading state. A listener that failed to call it, after an error
    // for instance, would leave the button busy and deaf to clicks.
    onSyncDidClick(() => setSyncing(false))
  }
  return (
    <Button
      icon="p-icon-refresh"
      text={isSyncing ? syncingClassBtn : syncClassBtn}
      isLoading={isSyncing}
      action={handleClick}
    />
  )
}
