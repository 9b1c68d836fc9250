// Kept for its names: nothing in the product uses this file.

import { useState } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { insertMedia } from '../core/insertBlock.ts'
import { type AttachmentPanelProps, drivePanels } from '../drivePanels.ts'
import { ToolButton, type ToolLook, type ToolProps } from './ToolButton.tsx'

type AttachmentProps = ToolProps & ToolLook & Pick<AttachmentPanelProps, 'filter' | 'allowMultiSelect'>

const PICTURES = { objectTypes: ['JPG', 'PNG'] }

/** Inserts a picture from the drive or the web. */
export function Attachment({
  editorState,
  onChange,
  filter = PICTURES,
  allowMultiSelect = false,
  ...look
}: AttachmentProps) {
  const [isOpen, setOpen] = useState(false)
  const panel: AttachmentPanelProps = {
    showPanel: true,
    filter,
    allowMultiSelect,
    onPanelCancel: () => setOpen(false),
    onPanelSubmit: ([first]) => {
      // The text can take the focus only when the panel is gone.
      flushSync(() => setOpen(false))
      if (first?.url) onChange(insertMedia(editorState, first.url))
    },
  }
  const buttonText = lang.elementEditor.tools.Attachment
  return (
    <>
      <ToolButton iconCls="p-icon-paperclip" buttonText={buttonText} {...look} onPress={() => setOpen(true)} />
      {isOpen && <Bundle load={drivePanels.loadAttachmentPanel} props={panel} onFailure={() => setOpen(false)} />}
    </>
  )
}
