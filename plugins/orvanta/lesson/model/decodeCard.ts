import { refCodeService } from '#foundation/services/RefCodeService.ts'

export interface CardComponent {
  type: string
  blob?: { imageUrl?: string; thumbnail?: string; url?: string }
}

/** A card as far as it can be drawn without the lesson around it. */
export interface Card {
  styles?: { backgroundColor?: string; backgroundImage?: string; backgroundSize?: string }
  components?: CardComponent[]
}

/** A stored card with the types of its components by name, where the back-end keeps ids. */
export async function decodeCard<Stored extends Card>(card: Stored): Promise<Stored> {
  if (!card.components?.length) return card
  const codes = await refCodeService.fetchComponentTypes()
  const names = new Map(codes.map(({ id, shortName }) => [id, shortName]))
  return {
    ...card,
    components: card.components.map((component) => ({
      ...component,
      type: names.get(component.type) ?? component.type,
    })),
  }
}
