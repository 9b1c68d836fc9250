import { COMPONENT_CODES } from '#foundation/constants/COMPONENT_CODES.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { readJsonText } from '#foundation/records/readJsonText.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { createTargetId } from './actions/runtime.ts'
import type { Component, ComponentBlob, NewComponent } from './Component.ts'
import type { Card, NewCard } from './Lesson.ts'
import { withoutMalformed, withSoundBackground } from './malformed.ts'

const NAMES = new Map<string, string>(COMPONENT_CODES.map(({ id, shortName }) => [id, shortName]))
const IDS = new Map<string, string>(COMPONENT_CODES.map(({ id, shortName }) => [shortName, id]))

/** Fields of a blob that older lessons hold as JSON text. */
const JSON_FIELDS = ['properties', 'bubbleContent', 'bubbleMetadata', 'connectionData']

/** A stored or a new card as the page works with it: nothing missing, nothing dropped, the types by name. */
export function openCard(card: NewCard): Card {
  const id = card.id || generateHouseId()
  const { tracks, components, ...fields } = card
  return {
    ...fields,
    id,
    styles: { ...withSoundBackground(card.styles ?? {}), targetId: card.styles?.targetId || createTargetId(id) },
    components: (components ?? []).map(openComponent),
    ...(tracks && { tracks: tracks.map((track) => openCard({ ...track, teacherCard: { id } })) }),
  }
}

export function openComponent(component: NewComponent): Component {
  const type = NAMES.get(component.type) ?? component.type
  const blob = parseFields(component.blob ?? {}, JSON_FIELDS)
  return {
    ...component,
    id: component.id || generateHouseId(),
    type,
    styles: parseFields(component.styles ?? {}, ['points']),
    blob: withoutMalformed(type === COMPONENT_TYPE.SCRIBBLE ? renameOlderInk(blob) : blob),
  }
}

/** The card with the types as their ids, and without what only this page knows. */
export function storeCard(card: NewCard): NewCard {
  const { lastModified: _, tempCreatedOn: __, components, tracks, ...fields } = card
  return {
    ...withoutPageKeys(fields),
    ...(components && { components: components.map(storeComponent) }),
    ...(tracks && { tracks: tracks.map(storeCard) }),
  }
}

export function storeComponent<Stored extends NewComponent>(component: Stored): Stored {
  return { ...withoutPageKeys(component), type: getStoredType(component.type) }
}

export function getStoredType(type: string): string {
  return IDS.get(type) ?? type
}

export function isUnknownTypeId(type: string): boolean {
  return /^[0-9a-f]{32}$/.test(type) && !NAMES.has(type)
}

/** For a back-end that has other ids than ours. */
export function learnComponentTypes(codes: readonly { id: string; shortName?: string }[]): void {
  for (const { id, shortName } of codes) {
    if (!shortName) continue
    NAMES.set(id, shortName)
    IDS.set(shortName, id)
  }
}

/** "_localPath" stays on the page; "__groups" is a field like any other. */
export function isPageKey(key: string): boolean {
  return key.startsWith('_') && !key.includes('__')
}

/** A copy without the page's own keys and without temporary ids, at any depth. */
export function withoutPageKeys<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(withoutPageKeys) as Value
  if (!isPlainObject(value)) return value
  // By hand, as a card's ink has tens of thousands of points.
  const sent: Record<string, unknown> = {}
  for (const key of Object.keys(value)) {
    const inner = value[key]
    const isTemporaryId = key === 'id' && String(inner).startsWith('tmp_')
    if (inner !== undefined && !isPageKey(key) && !isTemporaryId && key !== '__proto__')
      sent[key] = withoutPageKeys(inner)
  }
  return sent as Value
}

function renameOlderInk(blob: ComponentBlob): ComponentBlob {
  const { groups, ...rest } = blob
  if (!Array.isArray(groups)) return blob
  return {
    ...rest,
    __groups: groups.filter(Boolean).map(({ objects, ...group }) => (objects ? { ...group, points: objects } : group)),
  }
}

function parseFields<Fields extends Record<string, unknown>>(record: Fields, fields: string[]): Fields {
  const texts = fields.filter((field) => typeof record[field] === 'string')
  if (texts.length === 0) return record
  return { ...record, ...Object.fromEntries(texts.map((field) => [field, readJsonText(record[field] as string)])) }
}
