/*
 * Sets up the shared resource modal for attaching: the web link tab shows unless `hideWebUrlTab`
 * is set, a double click submits at once, and the chosen items pass through `sanitizeResource`
 * before the owner's `onPanelSubmit` receives them.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ResourceListService } from '../services/ResourceListService.ts'
import { type Attachment, ResourceModal, type ResourcePanelProps } from './ResourceModal.tsx'

export interface ResourceAttachmentPanelProps extends ResourcePanelProps<Attachment> {
  hideWebUrlTab?: boolean
}

/** Chooses items of the drive or a link. Pictures come with their address. */
export function ResourceAttachmentPanel({ hideWebUrlTab, onPanelSubmit, ...props }: ResourceAttachmentPanelProps) {
  return (
    <ResourceModal
      {...props}
      texts={lang.resourceAttachment.attachmentPanel}
      hasWebTab={!hideWebUrlTab}
      submitsAtOnce
      onPanelSubmit={(items) => onPanelSubmit?.(ResourceListService.sanitizeResource(items))}
    />
  )
}

export default ResourceAttachmentPanel
