import { setDefaultTextStyle, USUAL_FONT_SIZE } from '#ui-kit/rich-text/core/DefaultEditorStyle.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { NewCard } from '../../model/Lesson.ts'
import { PEN_MODE, USUAL_PEN_WIDTH } from '../ink/PenState.ts'

/** Of the card's width. */
const PEN_SHARE = 1 / 160
const LETTER_SHARE = 1 / 18

/** Lines and letters of the usual size would vanish on a phone, and again where the teacher looks. */
export function enlargeTools(card: NewCard): void {
  const { width } = getCardSize(card)
  setTools(Math.round(width * PEN_SHARE), Math.round(width * LETTER_SHARE))
}

/** Gives them their usual size again, for what the learner opens after the card. */
export function shrinkTools(): void {
  setTools(USUAL_PEN_WIDTH, USUAL_FONT_SIZE)
}

function setTools(penWidth: number, fontSize: number): void {
  LessonToolStore.setPenMode(PEN_MODE.PEN)
  LessonToolStore.setPenWidth(penWidth)
  setDefaultTextStyle('font-size', fontSize)
}
