import { setDefaultTextStyle } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { NewCard } from '../../model/Lesson.ts'
import { PEN_MODE } from '../ink/PenState.ts'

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
