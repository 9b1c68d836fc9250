import { readPicture, shrinkPicture } from '#ui-kit/legacy/camera/photos.ts'

/** Bytes. A picture travels as text, which is a third longer, and the school takes 24 MB of it. */
const LARGEST = 17_000_000
/** As many pixels as the school shows. */
const LARGE = { longerSide: 4096, quality: 0.9 }

/** A picture file as a data address. A scan or a photo that is too large to be sent so becomes a smaller JPEG. */
export async function readPictureFile(file: File): Promise<string> {
  const picture = file.size > LARGEST && file.type !== 'image/gif' && (await readPicture({ target: { files: [file] } }))
  return picture ? shrinkPicture(picture, LARGE) : readAsDataAddress(file)
}

function readAsDataAddress(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}
