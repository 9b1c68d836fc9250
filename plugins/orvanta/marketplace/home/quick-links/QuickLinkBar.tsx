import { useCallback, useRef } from 'react'
import { useMeasuredSize } from '#foundation/components/useMeasuredSize.ts'
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { QuickLinkListItem, QuickLinkNavigation } from './QuickLinkNavigation.tsx'
import {
  CreateActivityQuickLink,
  CreateAssessmentQuickLink,
  CreateLessonQuickLink,
  InstantWhiteboardQuickLink,
  QuickPollQuickLink,
} from './tools.tsx'

export interface QuickLinkBarProps {
  /** The user's own folder, once it is known. */
  driveFolderID?: string
  /** The least and the greatest side of a tile in pixels. */
  quicklinkSizeBounds?: { min: number; max: number }
}

const BOUNDS = { min: 120, max: 160 }
const UNMEASURED = { width: 1280, height: 160 }
/** The style sheet keeps it so narrow for whoever comes each day. */
const DAILY = { width: 850, height: 120 }

/** The row of quick links, whose tiles grow with it. */
export function QuickLinkBar({ driveFolderID = '', quicklinkSizeBounds = BOUNDS }: QuickLinkBarProps) {
  const row = useRef<HTMLUListElement>(null)
  const fitTile = useCallback(
    (room: { width: number }) => {
      const side = toTileSize(room.width, quicklinkSizeBounds)
      return { width: side, height: side }
    },
    [quicklinkSizeBounds],
  )
  const isVisitor = !UserStore.personId()
  const { width: size } = useMeasuredSize(row, isVisitor ? UNMEASURED : DAILY, fitTile)
  // The shell has a whiteboard and polls of its own.
  const runsNoSession = DesktopBridge.isEmbeddedInsideDesktop() || lacks('LESSON_ACCESS')
  const builder = { size, driveFolderID }
  return (
    <QuickLinkNavigation ref={row}>
      <QuickLinkListItem>
        <InstantWhiteboardQuickLink size={size} disabled={runsNoSession} />
      </QuickLinkListItem>
      <QuickLinkListItem>
        <QuickPollQuickLink size={size} disabled={runsNoSession} />
      </QuickLinkListItem>
      <QuickLinkListItem>
        <CreateLessonQuickLink size={size} disabled={lacks('LESSON_ACCESS')} />
      </QuickLinkListItem>
      <QuickLinkListItem>
        <CreateActivityQuickLink {...builder} disabled={isVisitor} />
      </QuickLinkListItem>
      <QuickLinkListItem>
        <CreateAssessmentQuickLink {...builder} disabled={isVisitor || lacks('ASSESSMENT_ACCESS')} />
      </QuickLinkListItem>
    </QuickLinkNavigation>
  )
}

/** What could only fail is off. A visitor signs in first. */
const lacks = (code: PermissionCode) => Boolean(UserStore.personId()) && !UserStore.hasPermission(code)

/** A row that can't be measured counts as wide. */
export function toTileSize(rowWidth: number, { min, max }: { min: number; max: number } = BOUNDS): number {
  return Math.min(max, Math.max(min, (rowWidth || UNMEASURED.width) / 5 - 50))
}
