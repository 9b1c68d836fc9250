import type { Component } from '../../../model/Component.ts'
import { frameOf } from '../frames.ts'
import type { InteractionContext } from '../interaction.ts'

/** Moves the spotlight by the pointer's way. Its centre stays on the cover, where it can be found again. */
export function moveSpotlight(context: InteractionContext): Component[] {
  for (const revealer of context.selectedComponents) {
    const frame = frameOf(revealer)
    const [from, to] = [frame.fromCard(context.startPointInCardSpace), frame.fromCard(context.currentPointInCardSpace)]
    const { spotlightX = 0, spotlightY = 0 } = revealer.blob
    revealer.blob.spotlightX = Math.min(frame.w, Math.max(0, spotlightX + to.x - from.x))
    revealer.blob.spotlightY = Math.min(frame.h, Math.max(0, spotlightY + to.y - from.y))
  }
  return context.selectedComponents
}

/** Has the spotlight reach to the pointer. */
export function resizeSpotlight({ selectedComponents, currentPointInCardSpace }: InteractionContext): Component[] {
  for (const revealer of selectedComponents) {
    const { x, y } = frameOf(revealer).fromCard(currentPointInCardSpace)
    const { spotlightX = 0, spotlightY = 0 } = revealer.blob
    revealer.blob.spotlightRadius = Math.hypot(x - spotlightX, y - spotlightY)
  }
  return selectedComponents
}
