import { PHOTO } from '#foundation/hosts/cameraViews.ts'

/** The change of a file input, or just the files that it would hold. */
export interface FileEvent {
  target: { files?: ArrayLike<File> | null }
}

/** What a computer's camera is asked for. */
export const CAMERA = { width: PHOTO.longerSide, height: (PHOTO.longerSide * 3) / 4 }

/** The first chosen file as an image, upright: browsers turn pictures as their camera was held. */
export async function readPicture({ target }: FileEvent): Promise<HTMLImageElement | undefined> {
  const file = target.files?.[0]
  if (!file) return undefined
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

/** The same as a photo, as a data address. */
export async function readPhoto(event: FileEvent): Promise<string | undefined> {
  const image = await readPicture(event)
  return image && shrinkPicture(image)
}

/** A copy as a data address, in the picture's own proportions and never larger than it. */
export function shrinkPicture(
  picture: HTMLImageElement | HTMLVideoElement,
  { longerSide, quality }: typeof PHOTO = PHOTO,
): string {
  const [fullWidth, fullHeight] =
    picture instanceof HTMLVideoElement
      ? [picture.videoWidth, picture.videoHeight]
      : [picture.naturalWidth, picture.naturalHeight]
  const scale = Math.min(1, longerSide / Math.max(fullWidth, fullHeight))
  const [width, height] = [fullWidth, fullHeight].map((side) => Math.max(1, Math.round(side * scale))) as [
    number,
    number,
  ]
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')!
  // A JPEG would show black where a drawing is transparent.
  context.fillStyle = 'white'
  context.fillRect(0, 0, width, height)
  context.drawImage(picture, 0, 0, width, height)
  return canvas.toDataURL('image/jpeg', quality)
}
