import { downloadPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { findVideo } from '#ui-kit/media/findVideo.ts'
import type { NewComponent } from '../model/Component.ts'
import { getCardSize } from '../model/cardSizes.ts'
import type { Card } from '../model/Lesson.ts'
import { NEW_PICTURE } from '../model/newPicture.ts'
import { readPixels } from '../model/readPixels.ts'
import { fillCard, findFreePlace } from '../stage/geometry/findFreePlace.ts'
import { addMedia, type MediaResource, thumbnailOf } from './addMedia.ts'
import { shiftCopy } from './copyComponents.ts'

interface CardHolder {
  props: { model?: Card }
}

/** What was pasted or dropped on a card. */
export interface PastedContent {
  type: string
  data?: string
  /** The card, or the view that shows it. */
  card: Card | CardHolder
  offset?: { top?: number; left?: number }
  resource?: MediaResource
  /** Components as JSON text. */
  copiedComponent?: string
}

const TEXT_BOX = { width: 200, height: 50 }
/** How far copies lie from their originals. */
const STEP = 15
/** In letters. In such a narrow box a longer text would run down and off the card, and a table break its words. */
const LONGEST_LABEL = 20

/** The components that stand for pasted content, not yet on the card; nothing for a type that has none. */
export function generateComponentData(content: PastedContent): NewComponent | NewComponent[] | undefined {
  const { type, data = '', card, offset: { top = 0, left = 0 } = {}, resource, copiedComponent } = content
  const model = isView(card) ? card.props.model : card
  const { width, height } = getCardSize(model)
  const filling = model && !top && !left ? fillCard(model) : { top, left, width, height }
  switch (type) {
    case 'image': {
      const address = resource?.id ? downloadPath(resource.id) : data
      return addMedia(address, COMPONENT_TYPE.IMAGE, top || left ? { top, left } : NEW_PICTURE, resource)
    }
    case 'text/x-component':
      return copiedComponent ? placeCopies(JSON.parse(copiedComponent), { left, top }, { width, height }) : undefined
    case 'url':
      return findVideo(data)
        ? addMedia(data, COMPONENT_TYPE.VIDEO, filling)
        : { type: COMPONENT_TYPE.EMBEDDABLE, styles: filling, blob: linkBlob(data) }
    case 'html':
      return { type: COMPONENT_TYPE.EMBEDDABLE, styles: filling, blob: htmlBlob(data) }
    case 'content': {
      const isLong = data.replace(/<[^>]*>/g, '').length > LONGEST_LABEL || /<table\b/i.test(data)
      const box = isLong ? { width: width * 0.8, height: height * 0.8 } : TEXT_BOX
      const middle = { top: (height - box.height) / 2, left: (width - box.width) / 2 }
      const size = { width: box.width, height: Math.min(box.height, TEXT_BOX.height * countLines(data)) }
      const free =
        model &&
        (findFreePlace(model, size, middle) ?? findFreePlace(model, { ...size, height: TEXT_BOX.height }, middle))
      const place = top || left ? { top: top || middle.top, left: left || middle.left } : (free ?? middle)
      return {
        type: COMPONENT_TYPE.TEXT,
        styles: { ...TEXT_BOX, width: box.width, ...place },
        blob: { content: data.trim() },
      }
    }
    default:
      return undefined
  }
}

export const EMBEDDABLE_TYPE = Object.freeze({ LINK: 'link', HTML: 'html' })

export function linkBlob(url: string, { title = '', isLink = false } = {}) {
  return { type: EMBEDDABLE_TYPE.LINK, title, isLink, content: url, url, thumbnail: thumbnailOf(url) }
}

export function htmlBlob(content: string) {
  return { type: EMBEDDABLE_TYPE.HTML, title: '', isLink: false, content, url: '', thumbnail: '' }
}

/** Several components keep their places to each other: the offset is where the topmost and the leftmost go. */
function placeCopies(parsed: unknown, offset: { left: number; top: number }, card: Size): NewComponent[] {
  const components = [parsed].flat().filter(isComponent)
  const stepAlong = (side: 'left' | 'top', length: 'width' | 'height') => {
    const starts = components.map(({ styles }) => readPixels(styles?.[side]))
    const least = Math.min(...starts)
    const step = offset[side] ? offset[side] - least : STEP
    if (Math.max(...starts) + step < card[length]) return step
    // They were copied from a larger card, and would lie beside this one, where nobody sees them.
    const end = Math.max(...components.map(({ styles }, at) => starts[at]! + readPixels(styles?.[length])))
    return Math.max(card[length] - STEP - end, -least)
  }
  const [across, down] = [stepAlong('left', 'width'), stepAlong('top', 'height')]
  return components.map((component) => shiftCopy(component, across, down))
}

/** Roughly: rows, list entries and paragraphs have a line each. */
const countLines = (markup: string) => Math.max(1, markup.match(/<(?:p|li|tr|br|h\d)\b/gi)?.length ?? 0)

const isView = (card: PastedContent['card']): card is CardHolder => 'props' in card
const isComponent = (value: unknown): value is NewComponent => isPlainObject(value) && typeof value.type === 'string'
