import { useState } from 'react'
import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { readPhoto } from '#ui-kit/legacy/camera/photos.ts'
import { Webcam } from './Webcam.ts'

export interface ToolUploadImageProps {
  /** With the picture as a data address. */
  onImageSelected: (picture: string) => unknown
}

/** A button for a picture from a file, which is made no larger than a photo. */
export function ToolUploadImage({ onImageSelected }: ToolUploadImageProps) {
  const { uploadImage, unreadable } = lang.core.captureImage
  const [isUnreadable, setIsUnreadable] = useState(false)

  /** Whoever turns a phone for the photo comes back to other tools, so the choice must outlive this one. */
  async function choosePicture(): Promise<void> {
    const files = await chooseFiles(['image/*'], { multiple: false })
    const photo = await readPhoto({ target: { files } }).catch(() => null)
    setIsUnreadable(photo === null)
    if (!photo) return
    Webcam.reset()
    onImageSelected(photo)
  }

  return (
    <div className="ov-lesson-tools-upload-image">
      <Button buttonType={4} icon="p-icon-upload" text={uploadImage} action={choosePicture} />
      {isUnreadable && (
        <p className="alert alert-danger" role="alert">
          {unreadable}
        </p>
      )}
    </div>
  )
}
