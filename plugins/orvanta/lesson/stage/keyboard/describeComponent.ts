import { lang } from '#foundation/locale/lang.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import type { Component } from '../../model/Component.ts'
import { holdsRichText } from '../../model/holdsRichText.ts'

/** What a screen reader says of a component: its words, or else what it is. */
export function describeComponent(component: Component): string | undefined {
  const { type, blob = {} } = component
  const shapes: Record<string, string> = lang.card.components.shapes
  const types: Record<string, string> = lang.drive.details.componentTypes
  const isText = typeof blob.content === 'string' && holdsRichText(component)
  const words = isText ? TextUtils.get(blob.content!).trim() : ''
  return words || shapes[String(blob.url)] || types[type.toLowerCase()]
}
