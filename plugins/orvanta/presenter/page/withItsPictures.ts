import { comingEdits } from '#lesson/editing/comingEdits.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { UPLOADING } from '#lesson/stage/views/ImageComponentView.tsx'

/** The card once the school has what was dropped on it a moment ago. Its teacher sees that already, but a class never would. */
export async function withItsPictures(read: () => Card): Promise<Card> {
  if (read().components.some(({ blob }) => blob.url === UPLOADING)) await new Promise<void>(comingEdits.afterwards)
  return read()
}
