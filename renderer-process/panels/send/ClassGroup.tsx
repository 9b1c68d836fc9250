import { i18n } from '#common/shell/i18n.ts'
import type { ConnectedStudent, SessionState } from '#common/shell/messages.ts'
import { Dropdown } from '../../components/lists/Dropdown.tsx'
import { ListItem } from '../../components/lists/ListItem.tsx'

/** Whom a card can be sent to. Without groups and students it goes to the whole class. */
export interface Recipient {
  value: string
  text: string
  groups?: { id: string }[]
  users?: ConnectedStudent[]
}

/** Everybody, then each group, then each connected student. A handset shows no card. */
export function listRecipients({ sectionInfo, connectedStudents = [] }: SessionState): Recipient[] {
  const groupings = sectionInfo?.grouping ?? []
  const groups = groupings.flatMap((grouping) =>
    grouping.groups.map(({ id, name = '' }) => ({
      value: id,
      text: groupings.length > 1 ? `${grouping.name}: ${name}` : name,
      groups: [{ id }],
    })),
  )
  const students = connectedStudents
    .filter(({ deviceType }) => deviceType !== 'roskelq')
    .map((student) => ({ value: student.userToken, text: student.userName, users: [student] }))
  return [{ value: '', text: i18n.components.panels.Send.allStudents }, ...groups, ...students]
}

interface ClassGroupProps {
  sessionState: SessionState
  recipient: Recipient
  onRecipientChange: (recipient: Recipient) => unknown
  onClick?: () => unknown
}

/** The running session's class, and who of it gets what is sent. */
export function ClassGroup({ sessionState, recipient, onRecipientChange, onClick }: ClassGroupProps) {
  const { sectionInfo, connectedStudents = [] } = sessionState
  const { Send, ClassSession } = i18n.components.panels
  const present = listRecipients(sessionState)
  // A chosen student who drops out stays chosen: their card must not go to the whole class instead.
  const options = present.some(({ value }) => value === recipient.value) ? present : [...present, recipient]
  return (
    <div className="class-group">
      <ListItem
        title={sectionInfo?.title ?? ClassSession.adhocSession}
        description={`${ClassSession.connectedStudents} ${connectedStudents.length}`}
        iconConfig={{ type: 'resource', iconCls: 'p-icon-mortar-board' }}
        onListItemClick={() => onClick?.()}
      />
      <Dropdown
        label={Send.sendTo}
        options={options}
        selectedItem={recipient}
        onSelectChange={(chosen) => onRecipientChange(options.find(({ value }) => value === chosen) ?? recipient)}
      />
    </div>
  )
}
