/*
 * Draws the entries of the card carousel: teacher and student cards as thumbnails, segments and
 * polls as a line with their name, and the empty place for a student card. Both card views take
 * the same props and hand them on to the frame, the main button and the labels. State comes down
 * through these props, while clicks, keys and new names go up to the host; only the segment name
 * field holds a draft of its own. The drag flags change the frame's classes and, for a preview,
 * the thumbnail's size.
 */
import clsx from 'clsx'
import { type KeyboardEvent, type MouseEvent, type ReactNode, useState } from 'react'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { CARD_THUMB, LONGEST_CARD_NAME } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { isHiddenCard, isPollCard, isStudentCard } from '#lesson/model/cardKinds.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { CardMiniature } from '#lesson/stage/card/CardMiniature.tsx'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { CardRendererFactory } from '#lesson/stage/card/renderers/CardRendererFactory.ts'
import type { DnDState } from '#ui-kit/controls/dnd/DnD.tsx'
import { useHeld } from '#ui-kit/elements/inputs/useHeld.ts'
import type { CarouselHost, RowSettings } from './CarouselHost.ts'
import { type Collaborator, CollaboratorAvatarList } from './CollaboratorAvatarList.tsx'
import { NO_NUMBER } from './cardOrder.ts'
import { QuestionSetButtons } from './QuestionSetButtons.tsx'

export interface CardViewProps extends Partial<DnDState> {
  item: Card
  host: CarouselHost
  settings: RowSettings
  number?: number
  selected?: boolean
  /** The keyboard is in its row. */
  isEntered?: boolean
  users?: readonly Collaborator[]
  isRenaming?: boolean
}

const { BUILDER, PRESENTER } = CONSTANTS.LESSON.MODE
/**
 * A mode that is not in the map falls back to THUMB where the renderer is made.
 */
const THUMB_MODES = new Map<unknown, (typeof CARD_VIEW_MODE)[keyof typeof CARD_VIEW_MODE]>([
  [BUILDER, CARD_VIEW_MODE.PLANNER_THUMB],
  [PRESENTER, CARD_VIEW_MODE.PRESENTER_THUMB],
])

const SEGMENT_PICTURE = { width: 24, height: 18 }
const POLL_PICTURE = { width: 32, height: 32 }

/**
 * Accepts only the table's own keys, so a missing or unknown ratio gives STANDARD and an inherited
 * name such as toString is not taken for a size.
 */
export function thumbSize(ratio = ''): Size {
  return Object.hasOwn(CARD_THUMB, ratio) ? CARD_THUMB[ratio as keyof typeof CARD_THUMB] : CARD_THUMB.STANDARD
}

/** A teacher or student card. */
export function CarouselCard(props: CardViewProps) {
  const { item, host, settings, number = NO_NUMBER, selected, isDraggingPreview } = props
  const { mode, cardPreviewOnly, enableContextMenu } = settings
  const Renderer = CardRendererFactory.create(THUMB_MODES.get(mode) ?? CARD_VIEW_MODE.THUMB, item.type)
  // The picture of 400 by 300 needs all three: a dragged preview, the setting and presenter mode.
  const isLarge = isDraggingPreview && settings.enableDraggingPreview && mode === PRESENTER
  const size = isLarge ? { width: 400, height: 300 } : thumbSize(settings.cardAspectRatio)
  const isStudents = isStudentCard(item)
  // Compared with NO_NUMBER and not tested for truth, because 0 is a real card number, which React
  // prints while it leaves out false. A student card uses its number only in its name.
  const hasNumber = number !== NO_NUMBER && !isStudents
  const name = nameOfCard(item, number)
  return (
    <CarouselCardContainer {...props}>
      <div className={clsx('ov-carousel-sheet', isLarge && 'ov-dragging-preview')}>
        <div className="ov-carousel-picture" aria-hidden="true">
          {cardPreviewOnly ? hasNumber && number : <Renderer {...size} model={item} cardData={item} />}
        </div>
        <CardButton {...props} name={name} />
        {!isStudents && <CardLabels {...props} />}
        {enableContextMenu && (
          <CarouselCardMenuButton
            name={name}
            tabIndex={tabIndexOf(props)}
            onClick={(event) => host.handleContextMenuDidClick(item, event)}
          />
        )}
        {settings.enableAddToLesson && selected && !isStudents && (
          <AddToLessonButton onClick={() => host.handleAddToLessonDidClick(item)} />
        )}
        {hasNumber && !cardPreviewOnly && <span className="ov-card-number ov-num">{number}</span>}
      </div>
      {!isStudents && <QuestionSetButtons {...props} />}
    </CarouselCardContainer>
  )
}

/**
 * A number of 0 still gives the numbered text; only NO_NUMBER falls back to the card's own name,
 * and then to the poll text.
 */
export function nameOfCard(card: Card, number: number): string {
  const texts = lang.lesson.carousel
  if (isStudentCard(card)) return stringFormat(texts.studentCard, number)
  return number === NO_NUMBER ? card.name || texts.pollCard : stringFormat(texts.card, number)
}

/** A segment or a poll, of which the name says more than the picture. */
export function LineCard(props: CardViewProps) {
  const { item, host, settings, isRenaming } = props
  const isPoll = isPollCard(item)
  // A segment without a name keeps an empty title and rename field, while its button gets a
  // general section label for screen readers.
  const name = isPoll ? nameOfCard(item, NO_NUMBER) : (item.name ?? '')
  return (
    <CarouselCardContainer {...props} className={clsx('mod-line', isPoll && 'mod-poll')}>
      {isRenaming && !settings.cardPreviewOnly ? (
        <SegmentNameField name={name} onRename={(typed) => host.handleSegmentDidRename(item, typed)} />
      ) : (
        <CardButton
          {...props}
          name={name || lang.core.lessonPreview.sectionLbl}
          onDoubleClick={() =>
            isPoll || settings.readOnly || host.handleContextMenuItemDidSelect(undefined, item, 'RENAME')
          }
        >
          {!settings.cardPreviewOnly && <CardMiniature model={item} {...(isPoll ? POLL_PICTURE : SEGMENT_PICTURE)} />}
          <span className={clsx('ov-card-title', !isPoll && 'ov-cut')} dir="auto">
            {name}
          </span>
        </CardButton>
      )}
      <CardLabels {...props} />
      {settings.enableContextMenu && (
        <CarouselCardMenuButton
          name={name}
          tabIndex={tabIndexOf(props)}
          onClick={(event) => host.handleContextMenuDidClick(item, event)}
        />
      )}
    </CarouselCardContainer>
  )
}

/**
 * Typing changes only the local draft. Leaving the field reports it trimmed, so " Intro " arrives
 * as "Intro" and an emptied field as an empty string.
 */
function SegmentNameField({ name, onRename }: { name: string; onRename: (name: string) => void }) {
  // The prop only seeds the draft: a name changed elsewhere while the field is open does not
  // replace what was typed.
  const [typed, setTyped] = useState(name)
  const finish = () => onRename(typed.trim())
  useHeld(typed !== name, finish)
  const handleKeyDown = ({ key, currentTarget }: KeyboardEvent<HTMLInputElement>) => {
    // Blurring leaves the report to onBlur; calling finish here as well would report the name
    // twice.
    if (key === 'Enter') currentTarget.blur()
    // Reports the name the field began with, so the host hears of the end of editing without
    // getting the draft.
    if (key === 'Escape') onRename(name)
  }
  return (
    <input
      ref={focusAndSelect}
      className="form-control"
      maxLength={LONGEST_CARD_NAME}
      value={typed}
      placeholder={name}
      aria-label={lang.core.carousel.contextMenuOptionRename}
      onChange={({ target }) => setTyped(target.value)}
      onKeyDown={handleKeyDown}
      onBlur={finish}
    />
  )
}

interface EmptyTrackSlotProps extends Partial<DnDState> {
  teacherCard: Card
  number: number
  readOnly?: boolean
  onClick: () => unknown
}

/**
 * Lights up only for a drag that may land here; unlike a card's frame, it has no mark for a
 * refused one.
 */
export function EmptyTrackSlot({ number, readOnly, isBeingHovered, isDroppable, onClick }: EmptyTrackSlotProps) {
  const text = stringFormat(lang.lesson.carousel.addStudentCard, number)
  return (
    <div className={clsx('ov-carousel-card-ctr empty', isBeingHovered && isDroppable && 'ov-carousel-droppable')}>
      <button
        type="button"
        className="p-icon-plus"
        title={text}
        aria-label={text}
        disabled={readOnly}
        onClick={onClick}
      />
    </div>
  )
}

/** The frame of every card: its selection, what a drag over it would do, and who else is on it. */
function CarouselCardContainer(props: CardViewProps & { className?: string; children: ReactNode }) {
  // A hover sets exactly one of the two drop classes, and a missing isDroppable counts as a
  // refusal.
  const { selected, users, isBeingHovered, isDroppable, isDragging, className, children } = props
  return (
    <div
      className={clsx('ov-carousel-card-ctr', className, {
        'state-selected': selected,
        'ov-carousel-droppable': isBeingHovered && isDroppable,
        'ov-carousel-non-droppable': isBeingHovered && !isDroppable,
        'ov-carousel-dragging': isDragging,
      })}
    >
      {children}
      <CollaboratorAvatarList wrapperCls="user-presence-ctr" users={users} orientation="vertical" avatarSize="tiny" />
    </div>
  )
}

interface CardButtonProps extends CardViewProps {
  name: string
  children?: ReactNode
  onDoubleClick?: () => unknown
}

/**
 * A div gets no click from Enter or Space as a real button does, so keyboard use rests on the
 * host's handleCardKeyDown. For an unselected card aria-current is undefined, which leaves the
 * attribute out.
 */
function CardButton({ name, children, onDoubleClick, ...props }: CardButtonProps) {
  const { item, host, selected } = props
  return (
    // biome-ignore lint/a11y/useSemanticElements: some browsers start no drag from a real button
    <div
      role="button"
      tabIndex={tabIndexOf(props)}
      className="ov-card-component-ctr"
      aria-label={name}
      aria-current={selected || undefined}
      aria-keyshortcuts="Alt+ArrowUp Alt+ArrowDown"
      onClick={() => host.handleCardDidClick(item)}
      onDoubleClick={onDoubleClick}
      onKeyDown={(event) => host.handleCardKeyDown(item, event)}
    >
      {children}
    </div>
  )
}

/**
 * Under isOneStop, only a selected card or one whose row holds the keyboard stays in the Tab
 * order; -1 still lets code focus the others. The menu button uses the same value, so it joins and
 * leaves the Tab order with its card.
 */
const tabIndexOf = ({ settings, selected, isEntered }: CardViewProps) =>
  settings.isOneStop && !selected && !isEntered ? -1 : 0

/**
 * The count goes through Boolean because React would print a bare 0 on a card without questions.
 */
function CardLabels({ item, settings }: CardViewProps) {
  const texts = lang.lesson.carousel
  return (
    <span className="ov-card-label">
      {settings.enableCardLabel && item.cardLabel && <span className="card-prop">{item.cardLabel}</span>}
      {Boolean(item.activityCount) && (
        <span className="card-prop p-icon-resource-icon-assessment" title={texts.questions}>
          {item.activityCount}
        </span>
      )}
      {isHiddenCard(item) && <span className="card-prop p-icon-eye-slash" role="img" title={texts.hiddenCard} />}
      {settings.coverCardId === item.id && <CoverMark />}
    </span>
  )
}

const CoverMark = () => <span className="card-prop p-icon-bookmark" role="img" title={lang.lesson.carousel.coverCard} />

/**
 * The button shows just an icon, so the card's name is put into its label to tell one menu button
 * from the next.
 */
function CarouselCardMenuButton({
  name,
  tabIndex,
  onClick,
}: {
  name: string
  tabIndex: number
  onClick: (event: MouseEvent<HTMLElement>) => unknown
}) {
  const text = labelledText(lang.tools.options, name)
  return (
    <button
      type="button"
      tabIndex={tabIndex}
      className="ov-card-button p-icon-gear"
      title={text}
      aria-label={text}
      aria-haspopup="menu"
      onClick={onClick}
    />
  )
}

function AddToLessonButton({ onClick }: { onClick: () => unknown }) {
  const text = lang.core.carousel.addCardToLesson
  return (
    <button type="button" className="ov-card-button p-icon-plus add" title={text} aria-label={text} onClick={onClick} />
  )
}

/**
 * Must stay a single module-level function: React calls a ref again when its identity changes, so
 * an inline one would reselect the text at each keystroke and the next letter would replace it.
 * React may pass null on removal, hence the optional calls.
 */
function focusAndSelect(field: HTMLInputElement | null): void {
  field?.focus()
  field?.select()
}
