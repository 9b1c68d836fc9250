import type { Size } from '#foundation/utils/geometry.ts'

/** The change of a file input, or just the files that it would hold. */
export interface FileEvent {
  target: { files?: ArrayLike<File> | null }
}

const WIDTH = 320
const QUALITY = 0.49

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

/** A small copy as a data address, as wide as photos are and in the picture's own proportions. */
export function shrinkPicture(picture: HTMLImageElement, width = WIDTH, quality = QUALITY): string {
  const { naturalWidth, naturalHeight } = picture
  return cutPicture(picture, { width, height: Math.round((width * naturalHeight) / naturalWidth) }, quality)
}

/** A small copy of the given size, which shows the picture's middle. */
export function cutPicture(
  picture: HTMLImageElement | HTMLVideoElement,
  { width, height }: Size,
  quality = QUALITY,
  type = 'image/jpeg',
): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const full =
    picture instanceof HTMLVideoElement
      ? { width: picture.videoWidth, height: picture.videoHeight }
      : { width: picture.naturalWidth, height: picture.naturalHeight }
  const scale = Math.max(width / full.width, height / full.height)
  const [shownWidth, shownHeight] = [full.width * scale, full.height * scale]
  const context = canvas.getContext('2d')!
  // A JPEG would show black where a drawing is transparent.
  context.fillStyle = 'white'
  context.fillRect(0, 0, width, height)
  context.drawImage(picture, (width - shownWidth) / 2, (height - shownHeight) / 2, shownWidth, shownHeight)
  return canvas.toDataURL(type, quality)
}
