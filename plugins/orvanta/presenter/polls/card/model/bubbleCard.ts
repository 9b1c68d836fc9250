/*
 * Turns a bubble into a card that can stand alone. A bubble that holds a card gives a copy of it
 * under new ids, and otherwise its value becomes at most one component, a picture or a text. The
 * addresses of pictures are derived here from their resource id.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { cloneCard } from '#lesson/model/cloneCard.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { type BubbleRecord, type BubbleValue, DEFAULT_CARD_STYLES } from './BubbleRecord.ts'

/**
 * Both boxes have their middle at 640, 360, and so has the tall one for long answers: 60 + 600 / 2
 * = 360.
 */
const TEXT_BOX = { left: 80, top: 240, width: 1120, height: 240 }
const PICTURE_BOX = { left: 240, top: 60, width: 800, height: 600 }

/** What a bubble holds, as a card of its own. */
export function toBubbleCard({ card, value = {} }: BubbleRecord): NewCard {
  return card ? toOwnCard(card) : { styles: { ...DEFAULT_CARD_STYLES }, components: toComponents(value) }
}

/** What a card shows, under new ids: a student's drawing still has those of the card on which it was made. */
export function toOwnCard({ styles, components }: NewCard): NewCard {
  // The card's own id is not passed on, and fields other than styles and components are dropped.
  const copy = cloneCard(openCard({ styles, components }))
  return { id: copy.id, styles: copy.styles, components: copy.components }
}

export function thumbnailAddress(resourceId: string): string {
  return `${downloadPath(resourceId)}&resourceFileType=THUMBNAIL`
}

/**
 * An image goes before a url, and a url before text. An empty value gives a card without
 * components.
 */
function toComponents({ text, image, url }: BubbleValue): NewComponent[] {
  if (image) {
    const addresses = { thumbnail: thumbnailAddress(image), url: downloadPath(image) }
    const blob = { ...addresses, contentType: 'png', resourceType: 'widget', resourceId: image }
    return [{ type: COMPONENT_TYPE.IMAGE, styles: PICTURE_BOX, blob, resource: { id: image, contentType: 'IMAGE' } }]
  }
  if (url) return [{ type: COMPONENT_TYPE.IMAGE, styles: PICTURE_BOX, blob: { url } }]
  if (!text) return []
  // Long answers would run off the card.
  const [size, box] = text.length > 80 ? [36, { ...TEXT_BOX, top: 60, height: 600 }] : [72, TEXT_BOX]
  // Students type this text, so it is escaped before it becomes part of the markup.
  const words = `<span style="font-family: Open Sans; font-size: ${size}px;">${escapeHtml(text)}</span>`
  return [{ type: COMPONENT_TYPE.TEXT, styles: box, blob: { content: `<p style="text-align: center;">${words}</p>` } }]
}
