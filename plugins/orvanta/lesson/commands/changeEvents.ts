import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Component } from '../model/Component.ts'
import { computeModelBlobUpdates, computeModelStyleUpdates } from '../model/computeModelUpdates.ts'

/** The events that turn components into their changed copies: styles first, then blobs, each only if any differ. */
export function changeEvents(cardId: string | undefined, before: Component[], after: Component[]) {
  return [
    {
      type: COMPONENT_EVENT.BATCH_STYLES_UPDATE,
      data: { cardId, components: computeModelStyleUpdates(before, after) },
    },
    { type: COMPONENT_EVENT.BATCH_UPDATE, data: { cardId, components: computeModelBlobUpdates(before, after) } },
  ].filter(({ data }) => data.components.length > 0)
}
