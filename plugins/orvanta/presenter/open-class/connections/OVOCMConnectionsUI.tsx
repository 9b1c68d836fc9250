import { type ConnectionsHeaderProps, OVOCMConnectionsPanelHeader } from './OVOCMConnectionsPanelHeader.tsx'
import { type ConnectionsToolbarProps, OVOCMConnectionsPanelToolbar } from './OVOCMConnectionsPanelToolbar.tsx'
import { OVOCMStudentList, type StudentListProps } from './OVOCMStudentList.tsx'

type ConnectionsUIProps = ConnectionsHeaderProps & Omit<ConnectionsToolbarProps, 'connectionsCount'> & StudentListProps

/** How to join at the top, the class's controls in the middle, and who is connected below. */
export function OVOCMConnectionsUI({
  connectedUsers = [],
  classPaused,
  showJoinClassBtn = false,
  onPauseClassClick,
  onJoinClassClick,
  onRemoveStudentClick,
  ...header
}: ConnectionsUIProps) {
  return (
    <section className="ov-ocm-connections-ui ov-ocm-connections-panel-layout">
      <OVOCMConnectionsPanelHeader {...header} />
      <OVOCMConnectionsPanelToolbar
        connectionsCount={connectedUsers.length}
        classPaused={classPaused}
        showJoinClassBtn={showJoinClassBtn}
        onPauseClassClick={onPauseClassClick}
        onJoinClassClick={onJoinClassClick}
      />
      <OVOCMStudentList connectedUsers={connectedUsers} onRemoveStudentClick={onRemoveStudentClick} />
    </section>
  )
}
