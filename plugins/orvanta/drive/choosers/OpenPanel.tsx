import { lang } from '#foundation/locale/lang.ts'
import { type Attachment, ResourceModal, type ResourcePanelProps } from './ResourceModal.tsx'

/** Chooses an item of the drive to open. The rows come as the list has them. */
export function OpenPanel(props: ResourcePanelProps<Attachment>) {
  return <ResourceModal {...props} texts={lang.resourceAttachment.openPanel} />
}
