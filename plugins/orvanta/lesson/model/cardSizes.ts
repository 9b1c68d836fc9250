import { CARD_RATIO } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { LessonStyles, NewCard } from './Lesson.ts'
import { readPixels } from './readPixels.ts'

export const STANDARD_CARD_SIZE: Size = Object.freeze({ width: 800, height: 600 })

const WIDE_SIZES = new Map<string | undefined, Size>([
  [CARD_RATIO.WIDE, { width: 1280, height: 720 }],
  [CARD_RATIO.WIDE_2, { width: 1152, height: 720 }],
  [CARD_RATIO.ULTRA_WIDE, { width: 1680, height: 720 }],
])

/** In card pixels; 800 by 600 where the card doesn't say. */
export function getCardSize(card: Pick<NewCard, 'styles'> | null | undefined): Size {
  return sizeOrStandard(card?.styles)
}

/** The size of a lesson's cards at a ratio. A standard lesson may have a size of its own, as the whiteboard has. */
export function getAspectRatioSize(ratio: string | undefined, lesson?: { styles?: LessonStyles }): Size {
  return { ...(WIDE_SIZES.get(ratio) ?? sizeOrStandard(lesson?.styles)) }
}

export function getLessonCardSize(lesson: { styles?: LessonStyles }): Size {
  return getAspectRatioSize(lesson.styles?.cardAspectRatio, lesson)
}

/** The ratio for a new lesson that fits a page best. */
export function nearestCardRatio(page: Size): string {
  const distance = (ratio: string) => {
    const { width, height } = getAspectRatioSize(ratio)
    return Math.abs(width / height - page.width / page.height)
  }
  const ratios: string[] = [CARD_RATIO.STANDARD, CARD_RATIO.WIDE, CARD_RATIO.ULTRA_WIDE]
  return ratios.reduce((best, ratio) => (distance(ratio) < distance(best) ? ratio : best))
}

function sizeOrStandard(styles: Partial<Size> | undefined): Size {
  return {
    width: readPixels(styles?.width) || STANDARD_CARD_SIZE.width,
    height: readPixels(styles?.height) || STANDARD_CARD_SIZE.height,
  }
}
