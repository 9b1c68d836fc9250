import type { ComponentType } from 'react'
import type { ResourceAttachmentPanelProps } from '#drive/choosers/ResourceAttachmentPanel.tsx'
import type { ViewClass } from '../legacy/core/LegacyView.tsx'

export type AttachmentPanelProps = ResourceAttachmentPanelProps

/** What the editors show of the drive, loaded when it is first opened. */
export const drivePanels = {
  async loadAttachmentPanel(): Promise<ComponentType<AttachmentPanelProps>> {
    return (await import('#drive/choosers/ResourceAttachmentPanel.tsx')).ResourceAttachmentPanel
  },
  async loadResourcePicker(): Promise<ViewClass> {
    return (await import('#drive/choosers/RichTextResourcePicker.ts')).RichTextResourcePicker
  },
}
