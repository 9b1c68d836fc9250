import { downloadPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { addMedia, type MediaResource } from '../../commands/addMedia.ts'
import type { ComponentStyles, NewComponent } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card } from '../../model/Lesson.ts'
import { fillCard, findFreePlace } from '../../stage/geometry/findFreePlace.ts'

/** An item of the drive, of a search or of an upload. */
export interface DriveItem extends MediaResource {
  /** The resource or the activity, where `id` is that of its entry. */
  objectId?: string
  objectType?: string
  /** What it becomes on a card, where that isn't its `resourceType`. */
  componentType?: string
  styles?: ComponentStyles
}

/** As large as a browser's player. */
const SOUND = { width: 400, height: 54 }

/** Alone on a card they are as large as that. */
const { DOCUMENT, VIDEO, WEB, WEBPAGE, HTM, HTML } = COMPONENT_TYPE
const FILLING: string[] = [DOCUMENT, VIDEO, WEB, WEBPAGE, HTM, HTML]

/** Where a new sound, film or document goes, so that what is on the card stays in sight. */
export function placeMedium(card: Pick<Card, 'components' | 'styles'> | undefined, type: string): ComponentStyles {
  const corner = { left: 0, top: 0 }
  if (type === COMPONENT_TYPE.AUDIO)
    return { ...corner, ...SOUND, ...(card && findFreePlace(card, SOUND, { left: 50, top: 50 })) }
  return { ...corner, ...(card?.components.length && FILLING.includes(type) && fillCard(card)) }
}

/** Fails with a text for an item that a card can't show. A game can't be moved or resized, so it fills the card. */
export function toDriveComponent(
  card: Pick<Card, 'components' | 'styles'> | undefined,
  item: DriveItem = {},
): NewComponent {
  const id = item.objectId ?? item.id
  const address = item.url ?? (id && downloadPath(id))
  const types = [item.componentType, item.resourceType, item.objectType].flatMap((type) => type?.toLowerCase() ?? [])
  for (const type of types) {
    const mediaType = type === 'learningactivity' ? COMPONENT_TYPE.LEARNING_ACTIVITY : type
    const size = mediaType === COMPONENT_TYPE.LEARNING_ACTIVITY ? getCardSize(card) : {}
    const styles = { ...placeMedium(card, mediaType), ...item.styles, ...size }
    const component = addMedia(address, mediaType, styles, { ...item, id })
    if (component) return component
  }
  throw lang.lesson.error.unsupportedItem
}
