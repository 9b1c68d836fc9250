import { snapshotPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import type { ComponentStyles, NewComponent } from '../model/Component.ts'

/** A resource of the drive or of an upload, as far as a card needs it. */
export interface MediaResource {
  id?: string
  url?: string
  external?: boolean
  thumbnailURL?: string
  thumbnailPath?: string
  contentType?: string
  resourceType?: string
  serverDomain?: string
  convertedPages?: number
  subscriptionProductId?: string
}

const { IMAGE, FLASH, HTM, HTML, WEB, WEBPAGE } = COMPONENT_TYPE

/** For each media type the type of its component. */
const MEDIA = new Map<string, string>([
  ...(
    [
      'IMAGE',
      'VIDEO',
      'AUDIO',
      'DOCUMENT',
      'WEBPAGE',
      'FLASH',
      'WIDGET',
      'HTML',
      'SVG',
      'THREE_D_MODEL',
      'SIMULATION',
    ] as const
  ).map((key): [string, string] => [COMPONENT_TYPE[key], COMPONENT_TYPE[key]]),
  [HTM, HTML],
  [WEB, WEBPAGE],
])

/** The component that shows a medium or a learning activity; nothing for any other type. */
export function addMedia(
  address?: string,
  type: string = IMAGE,
  styles: ComponentStyles = {},
  resource: MediaResource = {},
): NewComponent | undefined {
  const { id, contentType, resourceType, serverDomain, convertedPages, subscriptionProductId } = resource
  if (type === COMPONENT_TYPE.LEARNING_ACTIVITY) {
    return { type: COMPONENT_TYPE.LEARNINGACTIVITY, styles, blob: { learningActivityId: id } }
  }
  const componentType = MEDIA.get(type)
  if (!componentType) return undefined

  const url = address || resource.url || ''
  const thumbnail = resource.thumbnailURL || resource.thumbnailPath || thumbnailOf(url)
  const facts = { contentType, resourceType, serverDomain, convertedPages, subscriptionProductId, resourceId: id }
  const isKeptHere = id && (!resource.external || type === FLASH)
  return {
    type: componentType,
    styles: { anchor: type !== IMAGE, ...styles },
    blob: { url, ...(thumbnail && { thumbnail }), ...given(facts) },
    ...(isKeptHere && {
      resource: { id, resourceType: resourceType || type, ...given({ convertedPages, contentType }) },
    }),
  }
}

/** A picture of what lies at an address. A data address is its own picture. */
export function thumbnailOf(address: string): string | undefined {
  if (!address || address.startsWith('data:')) return undefined
  const video = findVideo(address)
  const videoId = video?.service === 'youtube' && /embed\/([\w-]+)/.exec(video.player)?.[1]
  return videoId ? `https://img.youtube.com/vi/${videoId}/hqdefault.jpg` : snapshotPath(address)
}

function given<Fields extends object>(fields: Fields): Partial<Fields> {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value != null)) as Partial<Fields>
}
