import { selectionBounds } from '#lesson/commands/arrangeComponents.ts'
import { isGroup, withMembers } from '#lesson/commands/groupComponents.ts'
import { findByTargetId } from '#lesson/model/actions/runtime.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { readPixels } from '#lesson/model/readPixels.ts'
import { CardMiniature } from '#lesson/stage/card/CardMiniature.tsx'

const MARGIN = 10

interface ComponentMiniatureProps {
  cardData: Card
  /** The component's target id, or its own where it has none yet. */
  componentId: string
  height?: number
  maxWidth?: number
}

/** One component of a card, a group with its members, as a small picture. */
export function ComponentMiniature({
  cardData,
  componentId,
  height = 138,
  maxWidth = Number.POSITIVE_INFINITY,
}: ComponentMiniatureProps) {
  const model = cutOut(cardData, componentId)
  const width = model && Math.min(maxWidth, Math.ceil((height * model.styles.width) / model.styles.height))
  return model && <CardMiniature model={model} width={width!} height={height} />
}

/** A card that is just large enough for the component, and shows it whatever its action does. */
export function cutOut(card: Card, componentId: string) {
  const component = findByTargetId(card.components, componentId) ?? card.components.find(({ id }) => id === componentId)
  const shown = component ? withMembers(card.components, [component]).filter((one) => !isGroup(one)) : []
  if (shown.length === 0) return undefined
  const { left, top, width, height } = selectionBounds(shown)
  const components = shown.map(({ styles, blob, ...rest }) => ({
    ...rest,
    blob: { ...blob, actions: undefined },
    styles: {
      ...styles,
      visibility: undefined,
      left: readPixels(styles.left) - left + MARGIN,
      top: readPixels(styles.top) - top + MARGIN,
    },
  }))
  const styles = {
    width: width + 2 * MARGIN,
    height: height + 2 * MARGIN,
    backgroundColor: card.styles.backgroundColor,
  }
  return { id: card.id, styles, components } satisfies NewCard
}
