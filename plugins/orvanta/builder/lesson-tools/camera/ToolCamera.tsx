/*
 * Brings the webcam and the file picker together in one panel, and a picture from either goes
 * through `handlePicture`. The upload button is a child of `ToolWebcam`, which shows its children
 * in every phase, so a file can be chosen even where no camera runs. `captureReceived` also hangs
 * on the component, for callers that have a picture but not this panel.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { LessonActiveCardStore } from '#lesson/commands/lessonToolStores.ts'
import { DropdownSection } from '../../bar/base/dropdownParts.tsx'
import { LessonToolButton } from '../frame/LessonToolButton.tsx'
import { LessonToolPanel, usePanel } from '../frame/LessonToolPanel.tsx'
import type { Needs } from '../frame/ToolBar.tsx'
import { captureReceived } from './captureReceived.ts'
import { ToolUploadImage } from './ToolUploadImage.tsx'
import { ToolWebcam } from './ToolWebcam.tsx'

/** Covers the card with a photo, or with a picture from a file. */
export const ToolCamera = Object.assign(
  observer(function ToolCamera({ onComponentEvent, isPoll }: Needs<'onComponentEvent'> & { isPoll?: boolean }) {
    const { disableTools } = LessonActiveCardStore
    const { tooltip, captureImage } = lang.lessonTools.toolCamera
    const panel = usePanel(disableTools)
    // Closes the panel without waiting for the picture to be stored. A failed upload is not lost
    // by that, since `captureReceived` shows its own notice.
    function handlePicture(picture: string): void {
      void captureReceived(picture, onComponentEvent, isPoll)
      panel.hide()
    }
    const look = { tooltip, icon: 'p-icon-camera', disabled: disableTools, expanded: panel.showPanel }
    return (
      <LessonToolPanel panel={panel} button={<LessonToolButton {...look} onTopCaret action={panel.show} />}>
        <DropdownSection title={captureImage}>
          <ToolWebcam onCapture={handlePicture}>
            <ToolUploadImage onImageSelected={handlePicture} />
          </ToolWebcam>
        </DropdownSection>
      </LessonToolPanel>
    )
  }),
  { captureReceived },
)
