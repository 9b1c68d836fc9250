/*
 * Offers the drive's lessons as targets for a copy of a card, with a tick for taking its questions
 * along. The configuration decides which lessons can be chosen and marks the card's own lesson as
 * disabled. A choice goes to the caller together with the tick's value, and further choices are
 * dropped while the copying is under way.
 */
import { useRef, useState } from 'react'
import { ResourceBrowseDialog } from '#drive/choosers/ResourceBrowseDialog.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { numberRows } from '../../carousel/cardOrder.ts'
import { nameOfCard } from '../../carousel/cardViews.tsx'
import { FOLDERS } from './BuilderResourceBrowser.ts'
import { DriveBrowserPanel } from './DriveBrowserPanel.tsx'

interface LessonBrowserPanelProps {
  lesson: Lesson
  card: Card
  /** Settles when the card is copied, or can't be. */
  onLessonSelected: (target: { id: string; name: string }, copyAssessment: boolean) => Promise<unknown>
  onCancel: () => unknown
}

/** Chooses the lesson that a card is copied to: any other that the teacher may edit. */
export default function LessonBrowserPanel({ lesson, card, onLessonSelected, onCancel }: LessonBrowserPanelProps) {
  const [copiesQuestions, setCopiesQuestions] = useState(true)
  // A ref, as it has to hold at once for a second choice made before the next render, and nothing
  // drawn depends on it.
  const isCopying = useRef(false)
  // With a count of 0 or none the tick isn't shown, and false is passed on even though
  // copiesQuestions starts as true.
  const hasQuestions = Boolean(card.activityCount)
  const isOther = ({ objectId }: ListedItem) => objectId !== lesson.id
  const { title } = lang.lesson.builder.browser
  // The stage may show another card than the one whose menu was opened.
  const row = numberRows(lesson.cards).find((one) => one.card.id === card.id)
  // Made on every render but read only when the browser opens, so the title and both functions
  // stay as they were then.
  const browserConfig = {
    title: row ? labelledText(title, nameOfCard(card, row.number)) : title,
    useContentFilters: true,
    selectableFilters: ['LESSON'],
    contentFilters: ['LESSON', ...FOLDERS],
    providerFilters: [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.MICRO_COMMUNITY],
    // Only an explicit false refuses a lesson: one that comes without rights can be chosen.
    _canSelect: (item: ListedItem) => item.objectType === 'LESSON' && isOther(item) && item.rights?.edit !== false,
    // The card's own lesson stays in the list, as a disabled copy of its node; the node itself
    // isn't changed.
    _processResourceNode: (node: ListedItem) => (isOther(node) ? node : { ...node, disabledFlag: 'disabled' }),
  }
  const handleSelect = async ({ objectId = '', name }: { objectId?: string; name: string }) => {
    if (isCopying.current) return
    isCopying.current = true
    await onLessonSelected({ id: objectId, name }, hasQuestions && copiesQuestions)
    isCopying.current = false
  }
  return (
    <div className="ov-lesson-browser">
      {hasQuestions && (
        <Tick checked={copiesQuestions} onChange={setCopiesQuestions}>
          {lang.core.carousel.copyQuestionsFromCard}
        </Tick>
      )}
      <DriveBrowserPanel
        BrowserPanelClass={ResourceBrowseDialog}
        {...{ browserConfig, onCancel }}
        onSelect={handleSelect}
      />
    </div>
  )
}
