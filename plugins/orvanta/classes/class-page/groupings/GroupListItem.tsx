// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { SelectableListItem, type SelectableListItemProps } from '#ui-kit/elements/lists/SelectableListItem.tsx'

export interface GroupListItemProps {
  name?: string
  students?: readonly StudentRecord[]
}

/** A group in a list; selected, it shows its students. Items that derive from it replace `renderContent`. */
export class GroupListItem<P = object, S = object> extends SelectableListItem<P & GroupListItemProps, S> {
  static override readonly defaultProps: SelectableListItemProps = {
    ...SelectableListItem.defaultProps,
    wrapperCls: 'item',
  }

  override renderContent(): ReactNode {
    const { name, students, isSelected } = this.props
    return (
      <>
        <div className="title">{name}</div>
        {isSelected && (
          <ul className="sub-list ov-list resources">
            {students?.map((student) => (
              <li key={student.id}>{formatUserFullname(student)}</li>
            ))}
          </ul>
        )}
      </>
    )
  }
}
