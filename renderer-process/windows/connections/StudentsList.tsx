/*
 * Shows the connected students as rows that swipe open to one action, the removal of that student.
 * The students come in as a prop, so a row goes only when the caller passes a list without it.
 * What is held here is the token of the open row and, through useSessionRequest, the failure of a
 * request, which stands above the rows.
 */
import { useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { ConnectedStudent } from '#common/shell/messages.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { ListItem } from '../../components/lists/ListItem.tsx'
import { SessionWindow } from '../session/SessionWindow.ts'
import { useSessionRequest } from '../session/useSessionRequest.ts'

/**
 * A deviceType that is missing or not listed here gets p-icon-person.
 */
const ICONS = new Map([
  ['mobile', 'p-icon-mobile-phone'],
  ['tablet', 'p-icon-device-tablet'],
  ['desktop', 'p-icon-device-desktop'],
])

/** Who is connected. A press on a row opens the button that removes the student. */
export function StudentsList({ students }: { students: readonly ConnectedStudent[] }) {
  // The userToken of the open row. A press on another row moves it there, so the first one closes;
  // a press on the same row sets it back to undefined.
  const [opened, setOpened] = useState<string>()
  const { failure, run } = useSessionRequest()
  const texts = i18n.components.panels.ClassSession
  return (
    <section className="connection-students no-drag">
      {failure && (
        <p role="alert" className="help-block error">
          {failure}
        </p>
      )}
      {students.length === 0 && <p className="connection-students__empty">{texts.noStudents}</p>}
      {students.map((student) => (
        <ListItem
          key={student.userToken}
          title={<CutName name={student.userName ?? ''} />}
          iconConfig={{ type: 'basic', iconCls: ICONS.get(student.deviceType ?? '') ?? 'p-icon-person' }}
          mode="swipeout"
          open={opened === student.userToken}
          onListItemClick={() => setOpened(opened === student.userToken ? undefined : student.userToken)}
          rightActions={[
            {
              iconCls: 'p-icon-trash-o',
              label: stringFormat(texts.removeStudent, student.userName),
              onClick: () => run('remove', () => SessionWindow.disconnectStudent(student)),
            },
          ]}
        />
      ))}
    </section>
  )
}
