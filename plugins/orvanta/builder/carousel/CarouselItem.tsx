/*
 * Draws one row of the carousel and connects its cards to the host. The row picks draggable or
 * still views by the settings, and passes clicks, drops and focus on to `CarouselHost` without
 * deciding anything about the lesson itself. Since it is memoized, `host`, `settings` and the user
 * lists should keep their identity while nothing changes.
 */
import clsx from 'clsx'
import { memo, useEffect, useRef } from 'react'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { isPollCard, isSegmentCard, isTeacherCard } from '#lesson/model/cardKinds.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { DnD, type DnDElement } from '#ui-kit/controls/dnd/DnD.tsx'
import { useInView } from '#ui-kit/elements/states/useInView.ts'
import type { CarouselHost, RowSettings } from './CarouselHost.ts'
import type { Collaborator } from './CollaboratorAvatarList.tsx'
import { CarouselCard, EmptyTrackSlot, LineCard } from './cardViews.tsx'

interface CarouselItemProps {
  item: Card
  number: number
  host: CarouselHost
  settings: RowSettings
  isSelected: boolean
  isTrackSelected: boolean
  isEntered: boolean
  isRenaming: boolean
  users?: readonly Collaborator[]
  trackUsers?: readonly Collaborator[]
}

const TYPE = 'Card'
const STILL = { Line: LineCard, Card: CarouselCard, Student: CarouselCard, Empty: EmptyTrackSlot }
/**
 * Wrapped once, outside the component: wrapping during a render would give React a new component
 * type each time and mount the cards afresh. A student card can be dragged but takes no drops; an
 * empty slot takes drops but can't be dragged.
 */
const MOVABLE = {
  Line: DnD(TYPE, LineCard),
  Card: DnD(TYPE, CarouselCard),
  Student: DnD(TYPE, CarouselCard, { droppable: false }),
  Empty: DnD(TYPE, EmptyTrackSlot, { draggable: false }),
}

/**
 * What a drop target shows of itself: a card has `item`, an empty student slot has `teacherCard`.
 */
type Placed = DnDElement<{ item?: Card; teacherCard?: Card }>

/** A row: one card of the lesson with its student card. It stays empty until it has been in view. */
export const CarouselItem = memo(function CarouselItem(props: CarouselItemProps) {
  const { item, number, host, settings, isSelected, isTrackSelected, isEntered, isRenaming } = props
  const row = useRef<HTMLLIElement>(null)
  const isSeen = useInView(row, true)
  const isCurrent = isSelected || isTrackSelected
  // Set the first time the row becomes current, even if no scrolling was needed, so a later
  // selection doesn't scroll it again.
  const hasScrolled = useRef(false)
  useEffect(() => {
    if (!isCurrent || hasScrolled.current) return
    hasScrolled.current = true
    // A row that has been seen may be where the teacher has just pressed: it must not jump from under the finger.
    if (!isSeen) row.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  }, [isCurrent, isSeen])

  const views = settings.enableDnD ? MOVABLE : STILL
  const isLine = isSegmentCard(item) || isPollCard(item)
  const View = isLine ? views.Line : views.Card
  // While a segment or card is being renamed it can't be dragged, so the pointer can be used in
  // the text.
  const dragging = (card: Card) => ({
    canDrag: () => !isRenaming && host.canCardDrag(card),
    enableDraggingPreview: settings.enableDraggingPreview || undefined,
    // The drop's own props shadow the row's `item`. Dropped on a card, the target is that card; on
    // an empty slot, a `{ teacherCard }` record; with neither, undefined, which the host passes on
    // as a drop on the stage.
    onDrop: (_: unknown, { props: { item, teacherCard } }: Placed, details: object) =>
      host.handleCardDidDrop(card, item ?? (teacherCard && { teacherCard }), details),
  })
  // Asks the host about the card being dragged; something dragged without an `item` is turned
  // down.
  const receiving = (target: Card | { teacherCard: Card }) => ({
    canReceiveDrop: ({ props: { item: dragged } }: Placed) =>
      Boolean(dragged && host.canCardReceiveDrop(dragged, target)),
  })
  const common = { host, settings, number, isEntered }
  // Segments and other cards that aren't teacher cards get neither a student card nor an empty
  // slot.
  const hasTrack = isSeen && settings.showStudentTrack && isTeacherCard(item)
  // Just the first track is shown; without one the row offers the empty slot instead.
  const [studentCard] = item.tracks ?? []
  return (
    <li
      ref={row}
      className={clsx('ov-carousel-item', isLine && 'mod-line')}
      onFocus={() => host.handleRowDidEnter(item)}
    >
      {isSeen && (
        <View
          {...common}
          {...dragging(item)}
          {...receiving(item)}
          {...{ item, isRenaming }}
          selected={isSelected}
          users={props.users}
        />
      )}
      {hasTrack && studentCard && (
        <views.Student
          {...common}
          {...dragging(studentCard)}
          item={studentCard}
          selected={isTrackSelected}
          users={props.trackUsers}
        />
      )}
      {hasTrack && !studentCard && (
        <views.Empty
          {...receiving({ teacherCard: item })}
          teacherCard={item}
          number={number}
          readOnly={settings.readOnly || settings.mode === CONSTANTS.LESSON.MODE.PRESENTER}
          onClick={() => host.handleEmptyTrackDidClick(item)}
        />
      )}
      {settings.enableRemoveLink && isSelected && (
        <button
          type="button"
          className="button button-tertiary p-icon-trash-o ov-card-action-item"
          onClick={() => host.handleContextMenuItemDidSelect(undefined, item, 'REMOVE_ITEM')}
        >
          {lang.core.carousel.contextMenuOptionRemove}
        </button>
      )}
    </li>
  )
})
