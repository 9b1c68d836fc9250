/*
 * Draws the teacher's classes as rows and works out from the ids of a running change what each row
 * shows. It keeps no state: the parent passes the ids in, and a press goes back through the
 * callbacks. The whole list uses one kind of row at a time, either asking first or connecting
 * directly.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { AD_HOC } from '../../session/CLASS_SESSION_CONSTANTS.ts'
import { type ClassRowProps, OVOCMClassListConfirmAction, OVOCMClassListDirectAction } from './classRows.tsx'
import { type ClassEntry, describeClass } from './describeClass.ts'

/** How far a change of class has come; the empty text counts as no id. */
export interface ClassChange {
  confirmConnectToClassId?: string
  connectingToClassId?: string
  connectingWithoutConfirmId?: string
}

interface ClassListProps extends ClassChange {
  wrapperCls?: string
  data?: readonly ClassEntry[]
  connectedClassId?: string | null
  connectionsCount?: number
  stakes?: readonly string[]
  onClassSelect?: (classId?: string) => unknown
  onConnectClassClick?: (classId: string) => unknown
}

export const OVOCMClassList = memo(function OVOCMClassList(props: ClassListProps) {
  const { data = [], connectedClassId, connectionsCount = 0, onClassSelect, onConnectClassClick } = props
  const { confirmConnectToClassId: confirmId, connectingToClassId, connectingWithoutConfirmId: directId } = props
  // A direct change that is under way keeps its rows even if somebody connects meanwhile. A
  // confirmId asks even with 0 connections, as when something else is at stake.
  const asksFirst = Boolean(confirmId) || (connectionsCount > 0 && !directId)
  const busyId = confirmId || directId
  return (
    <ul className={clsx('ov-ocm-class-list', props.wrapperCls)}>
      {data.map((entry) => {
        const { id, title, displayName = title } = entry
        // With confirmId B alone, row B asks and the others are disabled; once connectingToClassId
        // is B too, row B shows that it is connecting. The Boolean check matters: without a busy
        // id, the comparison alone would disable every row. A null or empty connectedClassId marks
        // the AD_HOC row as connected.
        const row: ClassRowProps = {
          ...describeClass(entry),
          sectionId: id,
          nameOfClass: displayName,
          connectionsCount,
          isConnected: id === (connectedClassId || AD_HOC),
          disabled: Boolean(busyId) && busyId !== id,
          connectingToClass: id === (asksFirst ? connectingToClassId : directId),
          onClassSelect,
        }
        return (
          <li key={id || title} className="ov-ocm-class-list__item">
            {asksFirst ? (
              <OVOCMClassListConfirmAction
                {...row}
                isConfirming={id === confirmId}
                stakes={props.stakes}
                onConnectClassClick={onConnectClassClick}
              />
            ) : (
              <OVOCMClassListDirectAction {...row} />
            )}
          </li>
        )
      })}
    </ul>
  )
})
