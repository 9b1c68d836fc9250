import { downloadPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { addMedia, type MediaResource } from '../../commands/addMedia.ts'
import type { ComponentStyles, NewComponent } from '../../model/Component.ts'

/** An item of the drive, of a search or of an upload. */
export interface DriveItem extends MediaResource {
  /** The resource or the activity, where `id` is that of its entry. */
  objectId?: string
  objectType?: string
  /** What it becomes on a card, where that isn't its `resourceType`. */
  componentType?: string
  styles?: ComponentStyles
}

/** Fails with a text for an item that a card can't show. A game can't be moved or resized, so it fills the card. */
export function toDriveComponent(cardSize: Size, item: DriveItem = {}): NewComponent {
  const id = item.objectId ?? item.id
  const address = item.url ?? (id && downloadPath(id))
  const types = [item.componentType, item.resourceType, item.objectType].flatMap((type) => type?.toLowerCase() ?? [])
  for (const type of types) {
    const mediaType = type === 'learningactivity' ? COMPONENT_TYPE.LEARNING_ACTIVITY : type
    const size = mediaType === COMPONENT_TYPE.LEARNING_ACTIVITY ? cardSize : {}
    const component = addMedia(address, mediaType, { left: 0, top: 0, ...item.styles, ...size }, { ...item, id })
    if (component) return component
  }
  throw lang.lesson.error.unsupportedItem
}
