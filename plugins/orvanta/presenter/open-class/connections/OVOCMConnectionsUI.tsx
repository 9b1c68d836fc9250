/*
 * Lays out the whole connections panel from its three parts and shares one set of props out among
 * them. Controls and students are picked out by name, and what remains goes to the header. The
 * list of users is the single source for the number in the toolbar, the spoken message and the
 * rows below.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { SpokenNews } from '#ui-kit/elements/SpokenNews.tsx'
import { type ConnectionsHeaderProps, OVOCMConnectionsPanelHeader } from './OVOCMConnectionsPanelHeader.tsx'
import { type ConnectionsToolbarProps, OVOCMConnectionsPanelToolbar } from './OVOCMConnectionsPanelToolbar.tsx'
import { OVOCMStudentList, type StudentListProps } from './OVOCMStudentList.tsx'

/**
 * `connectionsCount` is left out because it is derived from `connectedUsers`; a caller who could
 * pass it might make number and list disagree. A new prop of the header needs no change here, but
 * a new one of the toolbar or the list must be picked out by name below, or it ends up in the
 * header.
 */
type ConnectionsUIProps = ConnectionsHeaderProps & Omit<ConnectionsToolbarProps, 'connectionsCount'> & StudentListProps

/** How to join at the top, the class's controls in the middle, and who is connected below. */
export function OVOCMConnectionsUI({
  connectedUsers = [],
  classPaused,
  showJoinClassBtn = false,
  onPauseClassClick,
  onEndClassClick,
  onJoinClassClick,
  onRemoveStudentClick,
  ...header
}: ConnectionsUIProps) {
  // With nobody connected the spoken text is empty, so no message about zero connections is
  // worded.
  const count = connectedUsers.length
  return (
    <section className="ov-ocm-connections-ui ov-ocm-connections-panel-layout">
      <OVOCMConnectionsPanelHeader {...header} />
      <OVOCMConnectionsPanelToolbar
        connectionsCount={count}
        classPaused={classPaused}
        showJoinClassBtn={showJoinClassBtn}
        onPauseClassClick={onPauseClassClick}
        onEndClassClick={onEndClassClick}
        onJoinClassClick={onJoinClassClick}
      />
      <SpokenNews text={count > 0 ? stringFormat(lang.elementOpenClass.sessionButton.meta.connections, count) : ''} />
      <OVOCMStudentList connectedUsers={connectedUsers} onRemoveStudentClick={onRemoveStudentClick} />
    </section>
  )
}
