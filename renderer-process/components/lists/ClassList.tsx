/*
 * Turns the given classes into list rows, one for each entry, in the order they come. The entry
 * whose id equals the selected one gets the selected look, the connected text and the number of
 * connected students. It keeps no state, so a press only hands the id to the callback, and the
 * mark moves when new props arrive.
 */
import { i18n } from '#common/shell/i18n.ts'
import type { ConnectedStudent } from '#common/shell/messages.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ListItem } from './ListItem.tsx'

export interface ClassEntry {
  /** Null for the session without a class. */
  id: string | null
  title: string
  subject?: string
}

export interface ClassListProps {
  classes?: readonly ClassEntry[]
  /** The class whose session runs; null for the one without a class. */
  selectedClassId?: string | null
  connectedStudents?: readonly ConnectedStudent[]
  onClassSelected?: (classId: string | null) => unknown
}

export function ClassList({
  classes = [],
  selectedClassId = '',
  connectedStudents = [],
  onClassSelected,
}: ClassListProps) {
  const texts = i18n.components.panels.Class
  return classes.map(({ id, title, subject = '' }) => {
    // Null equals null, so the session without a class is marked when null is passed. Leaving the
    // prop out gives an empty string, which null doesn't match.
    const isSelected = id === selectedClassId
    const select = () => onClassSelected?.(id)
    return (
      <ListItem
        key={id}
        wrapperCls={isSelected ? 'selected' : ''}
        title={title}
        description={[subject, isSelected ? texts.connected : '']}
        iconConfig={{
          type: 'resource',
          iconCls: id ? 'p-icon-mortar-board' : 'p-icon-user-group',
          badgeContent: isSelected ? connectedStudents.length : undefined,
        }}
        rightActions={[{ iconCls: 'p-icon-angle-right', label: stringFormat(texts.open, title), onClick: select }]}
        onListItemClick={select}
      />
    )
  })
}
