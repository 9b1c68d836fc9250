import type { NewCard } from '#lesson/model/Lesson.ts'

/** A card in small: its background, which on a cover tells what the lesson is about. */
export function CardThumbnail({ model, height, width }: { model: NewCard; height: number; width: number }) {
  const { backgroundColor, backgroundImage, backgroundSize = '100% 100%' } = model.styles ?? {}
  return (
    <div className="lesson-list-preview" style={{ height, width, backgroundColor, backgroundImage, backgroundSize }} />
  )
}
