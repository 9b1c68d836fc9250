import { COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '#lesson/model/Component.ts'
import { findComponentById } from '#lesson/model/findCardById.ts'
import { holdsRichText } from '#lesson/model/holdsRichText.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { getStoredType } from '#lesson/model/storedForm.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import { movePictures, picturesIn, throughSchool, withoutOutsideMedia } from '../../richText/outsideMedia.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { addWebPicture } from '../files/webPictures.ts'

/**
 * What lies at the own address of these is framed, played or opened, and a shape has the name of its form there. That of all
 * others is drawn by the page itself.
 */
const APART = [
  ...[TYPE.SHAPE, TYPE.WEBPAGE, TYPE.WEB, TYPE.EMBEDDABLE, TYPE.THREE_D_MODEL, TYPE.SIMULATION, TYPE.GRAPH_CALCULATOR],
  ...[TYPE.WIDGET, TYPE.HTM, TYPE.HTML, TYPE.FLASH, TYPE.VIDEO, TYPE.AUDIO],
].map(getStoredType)
const PICTURES = ['thumbnail', 'backgroundImage', '_bgLocalPath', 'flattenedCardUrl']
/** Where pages look for files by themselves. */
const PLACES = ['serverDomain', 'desktopLessonFolder']

/** The component whose blob, or a change of it, a value is part of. */
interface Holder {
  id?: unknown
  type?: unknown
}

/**
 * What a learner has sent of a lesson, with all pictures of the web as files of the school: others' pages draw a learner's
 * cards by themselves, and anything may lie at such an address. What a change is about is in the `lesson`.
 */
export function withLearnersPictures<Value extends object>(actor: Actor, sent: Value, lesson?: Lesson): Value {
  return movePicturesOf(sent, (address) => throughSchool(address, (url) => addWebPicture(actor, url)), lesson)
}

/** Cards, or changes of them, with other addresses for all that pages draw by themselves. */
export function movePicturesOf<Value extends object>(
  sent: Value,
  move: (address: string) => string,
  lesson?: Lesson,
): Value {
  /** Those of each stored text: one message may name a long one thousands of times. */
  const known = new Map<string, ReadonlySet<string>>()
  return mend(sent) as Value

  function mend(part: unknown, name = '', holder?: Holder): unknown {
    if (typeof part === 'string') return mendText(part, name, holder)
    // What actions name is played.
    if (typeof part !== 'object' || part === null || name === 'actions') return part
    const fields = part as Record<string, unknown>
    // Nearly nothing changes, and to copy the ink of a card would hold others up.
    let mended: Record<string, unknown> | undefined
    for (const key in fields) {
      const next = mend(fields[key], fieldOf(fields, key), key === 'blob' ? fields : holder)
      if (next === fields[key]) continue
      mended ??= (Array.isArray(part) ? [...part] : { ...part }) as Record<string, unknown>
      mended[key] = next
    }
    return mended ?? part
  }

  function mendText(text: string, name: string, holder?: Holder): unknown {
    if (PICTURES.includes(name)) return move(text)
    if (PLACES.includes(name)) return throughSchool(text, () => '')
    if (name === 'notes') return movePictures(text, move)
    if (name === (holder ? 'bubbleContent' : 'content')) return mendPacked(text, holder)
    if (!holder || (name !== 'url' && name !== 'content')) return text
    const stored = findComponentById(lesson, String(holder.id))
    // A script may have them differ.
    const types = [holder.type, stored?.type].filter((type) => typeof type === 'string')
    if (name === 'content') {
      const isRich = types.some((type) => holdsRichText({ type }))
      return isRich ? movePictures(text, move, stored && picturesOf(stored)) : text
    }
    const isApart = types.length > 0 && types.every((type) => APART.includes(getStoredType(type)))
    return isApart ? text : move(text)
  }

  function picturesOf({ id, blob }: Component): ReadonlySet<string> {
    const pictures = known.get(id) ?? picturesIn(blob.content)
    known.set(id, pictures)
    return pictures
  }

  /** A theme and a poll's answer may come as JSON text. A text's hint is no such, and has no pictures. */
  function mendPacked(text: string, holder?: Holder): unknown {
    try {
      const packed: unknown = JSON.parse(text)
      const mended = mend(packed, '', holder)
      return mended === packed ? text : mended
    } catch {
      return /<img\b/i.test(text) ? withoutOutsideMedia(cleanRichText(text)) : text
    }
  }
}

/** A change names the path of its field as a key or beside the values, and notes stand beside those that their writer had seen. */
function fieldOf({ property = 'notes' }: Record<string, unknown>, key: string): string {
  const path = key === 'value' || key === 'old' ? String(property) : key
  return path.slice(path.lastIndexOf('.') + 1)
}
