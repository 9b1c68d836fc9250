// Kept for its names: nothing in the product uses this file.

const LONGER_SIDE = 300
const QUALITY = 0.9

/** A small copy of a picture under its own name, turned as it was taken. It fails for what is no picture. */
export async function getScaledImage(file: File): Promise<File> {
  const picture = await createImageBitmap(file)
  const scale = Math.min(1, LONGER_SIDE / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale) || 1
  canvas.height = Math.round(picture.height * scale) || 1
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const scaled = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, file.type, QUALITY))
  if (!scaled) throw new Error('The picture could not be scaled.')
  return new File([scaled], file.name, { type: scaled.type, lastModified: file.lastModified })
}
