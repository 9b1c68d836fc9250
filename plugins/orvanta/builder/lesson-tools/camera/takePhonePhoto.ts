import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearErrors, showError } from '#foundation/notices/showNotice.ts'
import type { EditHandler } from '#lesson/commands/sendEdit.ts'
import { readPhoto } from '#ui-kit/legacy/camera/photos.ts'
import { captureReceived } from './captureReceived.ts'

/** Puts a photo on the card by the phone's own file picker, which offers the camera. */
export async function takePhonePhoto(onComponentEvent: EditHandler, isPoll?: boolean): Promise<void> {
  const files = await chooseFiles(['image/*'], { multiple: false })
  const photo = await readPhoto({ target: { files } }).catch(() => null)
  if (photo === null) return showError(lang.core.captureImage.unreadable)
  if (!photo) return
  clearErrors()
  await captureReceived(photo, onComponentEvent, isPoll)
}
