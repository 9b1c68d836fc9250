import type { Component } from './Component.ts'
import { diffProperties } from './diffProperties.ts'
import type { BlobChange, StyleChange } from './PropertyChange.ts'

/** What a `BATCH_STYLES_UPDATE` needs to make the old components look like their changed copies. */
export function computeModelStyleUpdates(before: readonly Component[], after: readonly Component[]): StyleChange[] {
  return compare(before, after, 'styles').map(({ list, ...entry }) => ({ ...entry, changes: { styles: [list] } }))
}

/** The same for a `BATCH_UPDATE` and their content. */
export function computeModelBlobUpdates(before: readonly Component[], after: readonly Component[]): BlobChange[] {
  return compare(before, after, 'blob').map(({ list, ...entry }) => ({ ...entry, changes: { blob: list } }))
}

function compare(before: readonly Component[], after: readonly Component[], part: 'styles' | 'blob') {
  const twins = new Map(before.map((component) => [component.id, component]))
  return after.flatMap((component) => {
    const twin = twins.get(component.id)
    const list = twin ? diffProperties(twin[part], component[part]) : []
    return list.length > 0 ? [{ component, componentId: component.id, list }] : []
  })
}
