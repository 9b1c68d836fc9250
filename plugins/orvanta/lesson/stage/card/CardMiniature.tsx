import type { NewCard } from '../../model/Lesson.ts'
import { CARD_VIEW_MODE } from './modes.ts'
import { CardRendererFactory } from './renderers/CardRendererFactory.ts'

/** Any card in small, a poll's too, as it is shown in lists and under the pointer while it is dragged. */
export function CardMiniature({ model, width, height }: { model: NewCard; width: number; height: number }) {
  const Renderer = CardRendererFactory.create(CARD_VIEW_MODE.THUMB, model.type)
  return <Renderer model={model} width={width} height={height} />
}
