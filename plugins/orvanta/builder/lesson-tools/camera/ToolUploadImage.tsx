import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { choosePhoto } from './choosePhoto.ts'
import { Webcam } from './Webcam.ts'

export interface ToolUploadImageProps {
  /** With the picture as a data address. */
  onImageSelected: (picture: string) => unknown
}

/** A button for a picture from a file, which is made no larger than a photo. */
export function ToolUploadImage({ onImageSelected }: ToolUploadImageProps) {
  /** Whoever turns a phone for the photo comes back to other tools, so the choice must outlive this one. */
  async function choosePicture(): Promise<void> {
    const photo = await choosePhoto()
    if (!photo) return
    Webcam.reset()
    onImageSelected(photo)
  }

  return (
    <div className="ov-lesson-tools-upload-image">
      <Button buttonType={4} icon="p-icon-upload" text={lang.core.captureImage.uploadImage} action={choosePicture} />
    </div>
  )
}
