import { mayLoadByItself } from '#foundation/richText/addresses.ts'

/** In characters of a data address. Beyond it a picture takes long to reach a class. */
const HEAVY_PICTURE = 400_000
const LONGEST_SIDE = 1920

/** A screen's worth of pixels is enough for a phone. Students' pages refuse some pictures, such as vector drawings, as they are. */
export async function lightenPicture(dataUrl: string): Promise<string> {
  const isShown = mayLoadByItself(dataUrl)
  if (isShown && dataUrl.length <= HEAVY_PICTURE) return dataUrl
  const picture = await loadPicture(dataUrl)
  const screen = LONGEST_SIDE / Math.max(picture.width, picture.height)
  const isVector = dataUrl.startsWith('data:image/svg')
  const lighter = drawPicture(picture, isVector ? screen : Math.min(1, screen))
  return isShown && lighter.length >= dataUrl.length ? dataUrl : lighter
}

export function drawPicture(picture: HTMLImageElement, scale: number): string {
  const size = { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) }
  const canvas = Object.assign(document.createElement('canvas'), size)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, size.width, size.height)
  return canvas.toDataURL('image/webp', 0.8)
}

export async function loadPicture(src: string): Promise<HTMLImageElement> {
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  return picture
}
