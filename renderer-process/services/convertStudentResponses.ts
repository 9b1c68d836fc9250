import { logService } from '#common/LogService.ts'
import type { SessionActivity } from '#common/shell/messages.ts'

const convertedUrlCache = new Map<string, Promise<string>>()

/**
 * Puts the pictures of drawn answers into the answers themselves, in place: pages from files can't load the school's.
 * One that fails keeps its address.
 */
export async function convertStudentResponses<Activity extends Pick<SessionActivity, 'responses'> | null | undefined>(
  activity: Activity,
  tenant: string,
  convert = convertToDataURL,
): Promise<Activity> {
  const components = activity?.responses?.flatMap(({ jsonAnswer }) => jsonAnswer?.components ?? []) ?? []
  const conversions = components.map(async ({ type, blob }) => {
    if (type !== 'image' || !blob?.url || /^(http|data:)/.test(blob.url)) return
    try {
      blob.url = await convert(`${tenant}/${blob.url.replace(/^\//, '')}`)
    } catch (error) {
      logService.warn('convertStudentResponses', error)
    }
  })
  await Promise.all(conversions)
  return activity
}

export function convertToDataURL(address: string): Promise<string> {
  const converted = convertedUrlCache.get(address) ?? draw(address)
  convertedUrlCache.set(address, converted)
  converted.catch(() => convertedUrlCache.delete(address))
  return converted
}

async function draw(address: string): Promise<string> {
  // A hidden window's pictures load, but may never be decoded for showing.
  const picture = await new Promise<HTMLImageElement>((resolve, reject) => {
    const image = Object.assign(new Image(), { onload: () => resolve(image), onerror: reject, src: address })
  })
  const canvas = Object.assign(document.createElement('canvas'), {
    width: picture.naturalWidth,
    height: picture.naturalHeight,
  })
  canvas.getContext('2d')?.drawImage(picture, 0, 0)
  return canvas.toDataURL('image/png')
}
