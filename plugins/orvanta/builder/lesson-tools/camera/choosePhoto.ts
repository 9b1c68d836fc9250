import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearErrors, showError } from '#foundation/notices/showNotice.ts'
import { readPhoto } from '#ui-kit/legacy/camera/photos.ts'

/** A picture from a file, which on a phone may come from its camera, made no larger than a photo. Nothing without one. */
export async function choosePhoto(): Promise<string | undefined> {
  const files = await chooseFiles(['image/*'], { multiple: false })
  const photo = await readPhoto({ target: { files } }).catch(() => null)
  if (photo === null) showError(lang.core.captureImage.unreadable)
  else if (photo) clearErrors()
  return photo || undefined
}
