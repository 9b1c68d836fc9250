/*
 * A button that hands a picture's address to `onAttach`. Its click takes one of two ways: for a
 * local file it asks the desktop shell, otherwise it opens the drive's attachment panel, which is
 * loaded only then. Closing, choosing and a failed load all reset the same open state.
 */
import { useState } from 'react'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Button, type ButtonProps } from '#ui-kit/elements/buttons/Button.tsx'
import { type AttachmentPanelProps, drivePanels } from '#ui-kit/rich-text/drivePanels.ts'
import { NO_FILE_SELECTED } from '../model/NO_FILE_SELECTED.ts'
import { config, shellService } from '../services/sendRequest.ts'

export interface AttachPictureButtonProps extends ButtonProps {
  isLocalApp?: boolean
  onAttach: (picture: { url: string }) => unknown
}

const PICTURES = { objectTypes: objectTypesOf('IMAGE') }

/** Chooses a picture: from the drive, or for an assessment file from the disk. */
export function AttachPictureButton({ isLocalApp = config.isLocalApp, onAttach, ...button }: AttachPictureButtonProps) {
  const [isOpen, setOpen] = useState(false)
  // May be unset; then the click opens nothing.
  const load = drivePanels.loadAttachmentPanel
  const panel: AttachmentPanelProps = {
    showPanel: true,
    filter: PICTURES,
    onPanelCancel: () => setOpen(false),
    // Only the first chosen item counts, and one without an address just closes the panel.
    onPanelSubmit: ([chosen]) => {
      setOpen(false)
      if (chosen?.url) onAttach({ url: chosen.url })
    },
  }
  return (
    <>
      <Button
        buttonType={3}
        icon="p-icon-photo"
        tooltip={lang.assessmentQuestionInstructions.attachPicture}
        {...button}
        action={() => (isLocalApp ? attachFromDisk(onAttach) : setOpen(true))}
      />
      {isOpen && load && <Bundle load={load} props={panel} onFailure={() => setOpen(false)} />}
    </>
  )
}

/**
 * Nobody awaits this, so failures are dealt with here, including the error thrown when there is no
 * desktop shell.
 */
async function attachFromDisk(onAttach: AttachPictureButtonProps['onAttach']): Promise<void> {
  try {
    onAttach((await shellService().getAttachment()) as { url: string })
  } catch (error) {
    // Choosing no file is no failure, so it passes without a log entry or a notice.
    if (error === NO_FILE_SELECTED) return
    ErrorLog.warn('AttachPictureButton -> attachFromDisk', error)
    showError(lang.assessmentQuestionInstructions.attachFailed)
  }
}
