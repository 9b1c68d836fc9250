/*
 * Lists the lesson's cards as thumbnails in the tray and turns clicks into events for onCardEvent.
 * As an observer it follows the shared stores: they give the cards and the active one, and say
 * whether the strip and the student cards show. One helper draws teacher and student thumbnails
 * and is handed to EarlierClasses too, so marking and selecting work alike in all of them.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { PageMark } from '#foundation/components/PageMark.tsx'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { type EditHandlers, sendEdit } from '#lesson/commands/sendEdit.ts'
import { isHiddenCard, isPollCard, isSegmentCard } from '#lesson/model/cardKinds.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EarlierClasses } from './EarlierClasses.tsx'
import { findPlaceAfter } from './findPlaceAfter.ts'
import { selectCard } from './navigate.ts'
import { PresenterThumbnail } from './PresenterThumbnail.tsx'

/** The strip of the lesson's cards in the tray; on demand with the student card under each that has one. */
export const LessonPresenterCarousel = observer(function LessonPresenterCarousel({ onCardEvent }: EditHandlers) {
  const { showCarousel, showCarouselStudent } = LessonToolStore
  const { lesson, cards } = LessonEditStore
  const active = LessonActiveCardStore.card
  const { addCard, toggleStudentCards, cards: title, studentCard } = lang.lessonPresenter.toolCarousel
  if (!showCarousel) return <PageMark name="has-presenter-tools" />

  // One card with a filled tracks list is enough for the toggle to appear; an empty list has
  // length 0 and doesn't count.
  const hasStudentCards = cards.some(({ tracks }) => tracks?.length)
  // Only the active card's button gets the ref, so a change of active card makes React call
  // bringIntoView for the new one. An undefined aria-current leaves the attribute out for the
  // rest.
  const renderCard = (card: Card, label: string) => (
    <div className={clsx('ov-thumb', isHiddenCard(card) && 'mod-hidden')}>
      <PresenterThumbnail card={card} />
      <button
        type="button"
        ref={card.id === active?.id ? bringIntoView : undefined}
        aria-label={label}
        title={isPollCard(card) ? card.name : undefined}
        aria-current={card.id === active?.id || undefined}
        onClick={() => selectCard(onCardEvent, card)}
      />
    </div>
  )
  // The place is worked out at the click, from the lesson and the card active by then. The strip
  // doesn't add the card to its own list.
  const handleAddClick = () =>
    sendEdit(onCardEvent, {
      type: CARD_EVENT.ADD,
      data: { cardType: CARD_TYPE.TEACHER, ...findPlaceAfter(lesson, active) },
    })
  // Starts over at each render and rises inside the map, so the cards have to be walked in order.
  let count = 0
  return (
    <nav className="ov-lesson-presenter-carousel" aria-label={title}>
      <ol>
        {cards.map((card) => {
          // A segment card takes no number and uses none up: card, segment, card become 1, the
          // segment's name and 2. As numbers start at 1, the truth test below fails for segments
          // alone.
          const number = isSegmentCard(card) ? undefined : ++count
          const label = number ? stringFormat(lang.lesson.carousel.card, number) : (card.name ?? '')
          // Of several tracks, only the first is drawn.
          const student = showCarouselStudent ? card.tracks?.[0] : undefined
          return (
            <li key={card.id}>
              {renderCard(card, label)}
              <span
                className={clsx('ov-lesson-presenter-carousel__name', !isPollCard(card) && 'ov-cut')}
                aria-hidden="true"
              >
                {number ?? label}
                {isPollCard(card) && card.name && <small>{card.name}</small>}
              </span>
              {student && renderCard(student, labelledText(label, studentCard))}
            </li>
          )
        })}
        {lesson && <EarlierClasses lesson={lesson} activeId={active?.id} renderCard={renderCard} />}
      </ol>
      <div className="ov-lesson-presenter-carousel__actions">
        <Button buttonType={3} wrapperCls="mod-icon" icon="p-icon-plus" tooltip={addCard} onClick={handleAddClick} />
        {hasStudentCards && (
          <button
            type="button"
            className="button button-tertiary mod-icon p-icon-mortar-board"
            title={toggleStudentCards}
            aria-pressed={showCarouselStudent}
            onClick={() => LessonToolStore.setShowCarouselStudent(!showCarouselStudent)}
          />
        )}
      </div>
    </nav>
  )
})

/**
 * Stays outside the component to remain the same function: React calls a new ref function at each
 * render, which would scroll the strip back each time. It gets null when the button goes.
 */
function bringIntoView(thumbnail: HTMLElement | null): void {
  thumbnail?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}
