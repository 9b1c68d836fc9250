import { type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { LessonCardPreviewerProps } from '#lesson/stage/previewer/LessonCardPreviewer.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { plain } from '../plain.ts'
import { ItemService } from '../services/ItemService.ts'
import type { PreviewProps } from './PreviewItem.ts'
import { ItemView } from './viewOf.tsx'

export type PreviewedLesson = NonNullable<LessonCardPreviewerProps['itemData']> & {
  /** The card that was on show where this preview was opened from, counted from 1. */
  initialCardNumber?: number
}

const loadPreviewer = () => import('#lesson/stage/previewer/LessonCardPreviewer.tsx')

/** The card previewer, whose code comes when it is first shown. */
export const LessonCards = (props: LessonCardPreviewerProps) => <Bundle load={loadPreviewer} props={props} />

/** A lesson's cards, one at a time, for the older screens. Students see every lesson as a handout, also their own copies. */
export class LessonCardPlayer extends ItemView<PreviewedLesson> {
  declare fullPreview?: boolean
  /** Page buttons in the place of the caption's arrows. */
  declare showPager?: boolean
  declare isHandout?: boolean
  /** It is the lesson's own author who looks, and who needs no copy. */
  declare isPreview?: boolean
  declare onAddToResources?: () => void
  declare onPageDidChange?: (page: number) => void
  declare cardNumber: number

  /** Its `page` is the card on show, counted from 1; with a number it goes there first. */
  get dataSource() {
    const page = (number?: number) => {
      if (number !== undefined) this.cardNumber = number
      return this.cardNumber
    }
    return { page }
  }

  override load(lesson?: PreviewedLesson, cardNumber: unknown = 1): void {
    this.cardNumber = Number(cardNumber) || 1
    super.load(plain(lesson))
  }

  override _tplContent(): ReactNode {
    const { item, onAddToResources } = this
    const handleTurn = (index: number) => {
      this.cardNumber = index + 1
      this.onPageDidChange?.(index + 1)
    }
    return (
      item && (
        <div className="ov-lesson-player">
          <LessonCards
            itemData={item}
            currentIdx={this.cardNumber - 1}
            showFullPreview={this.fullPreview}
            showPagination={this.showPager}
            isHandout={this.isHandout || UserContext.isStudent()}
            navigationDidClick={handleTurn}
          />
          {onAddToResources && !this.isPreview && (
            <Button
              icon="p-icon-plus"
              text={lang.elementCarousel.addToResourcesButton}
              action={() => onAddToResources()}
            />
          )}
        </div>
      )
    )
  }
}

export { LessonCardPlayer as LessonCardsPreview }

export function DriveLessonFullPreview({ itemData }: PreviewProps<PreviewedLesson>) {
  const [lesson] = useState(() => ItemService.updateExternalLessonComponents(itemData))
  return (
    <LessonCards
      itemData={lesson}
      currentIdx={(itemData.initialCardNumber ?? 1) - 1}
      showFullPreview
      isHandout={UserContext.isStudent()}
    />
  )
}
