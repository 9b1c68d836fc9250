import type { ComponentType } from 'react'
import type { ViewClass } from '../legacy/core/LegacyView.tsx'

export interface AttachmentPanelProps {
  showPanel?: boolean
  filter?: { objectTypes: string[] }
  allowMultiSelect?: boolean
  onPanelCancel?: () => unknown
  onPanelSubmit?: (items: { url?: string }[]) => unknown
}

/** What the editors show of the drive, loaded when it is first opened. A tool without its panel isn't offered. */
export const drivePanels: {
  loadAttachmentPanel?: () => Promise<ComponentType<AttachmentPanelProps>>
  loadResourcePicker?: () => Promise<ViewClass>
} = {}
