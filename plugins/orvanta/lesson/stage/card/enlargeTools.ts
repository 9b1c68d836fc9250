import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { PEN_MODE } from '#lesson/stage/ink/PenState.ts'
import { setDefaultTextStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'

/** Of the card's width. */
const PEN_SHARE = 1 / 160
const LETTER_SHARE = 1 / 18

/** Lines and letters of the usual size would vanish on a phone, and again where the teacher looks. */
export function enlargeTools(card: NewCard): void {
  const { width } = getCardSize(card)
  LessonToolStore.setPenMode(PEN_MODE.PEN)
  LessonToolStore.setPenWidth(Math.round(width * PEN_SHARE))
  setDefaultTextStyle('font-size', Math.round(width * LETTER_SHARE))
}
