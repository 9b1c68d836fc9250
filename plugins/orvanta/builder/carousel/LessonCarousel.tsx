/*
 * Shows the cards of a lesson as a strip of rows and turns clicks, keys, drops and menu choices
 * into edits for `onCardEvent`. The selection and the cards come back as props, so a gesture shows
 * its result only once the parent has applied the edit. The state holds just what concerns the
 * view: the open menu, the card being renamed, the row with the focus and the two toggles. The
 * class is itself the `CarouselHost` of its rows, and pointer and keyboard moves pass through the
 * same `moveOf` check.
 */
import clsx from 'clsx'
import {
  Component,
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from 'react'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { type EditHandler, sendEdit, showRefusal } from '#lesson/commands/sendEdit.ts'
import type { EditData, EditEvent } from '#lesson/editing/EditEvent.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import { findCardById, findCardIndex } from '#lesson/model/findCardById.ts'
import { findCardToNavigateTo } from '#lesson/model/findCardToNavigateTo.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { enableTouchDragging } from '#ui-kit/controls/dnd/touchDragging.ts'
import { CardContextMenu } from './CardContextMenu.tsx'
import { CarouselControls } from './CarouselControls.tsx'
import type { CarouselHost, LBAAction, RowSettings } from './CarouselHost.ts'
import { CarouselItem } from './CarouselItem.tsx'
import { type Collaborator, othersAmong } from './CollaboratorAvatarList.tsx'
import { type CarouselAction, eventOfAction } from './cardMenu.ts'
import { currentPosition, findDefaultCard, findSuccessor, numberRows } from './cardOrder.ts'
import { thumbSize } from './cardViews.tsx'
import { type DropTarget, moveOf } from './dropRules.ts'
import './carousel.css'

/**
 * Settings that `readSettings` derives from the lesson and the state, so a parent can't pass them.
 */
type Computed = 'cardAspectRatio' | 'coverCardId' | 'showStudentTrack' | 'enableRemoveLink'

export interface LessonCarouselProps extends Omit<RowSettings, Computed> {
  lesson: Lesson
  isWhiteboard?: boolean
  isLocalApp?: boolean
  hidden?: boolean
  wrapperCls?: string
  enableSorting?: boolean
  enableTools?: boolean
  enabledAddTool?: boolean
  hideSegments?: boolean
  segmentSelectable?: boolean
  /** Selects a card when it appears and none is: `defaultCardSelection`, or the first that is shown. */
  initialSelection?: boolean
  defaultCardSelection?: string
  showStudentCards?: boolean
  collapseCarousel?: boolean
  orientHorizontal?: boolean
  carouselPosition?: string
  /** Who is on which card, by its id. */
  userCardSelections?: Record<string, readonly Collaborator[] | undefined>
  currentUserSelection?: readonly { id: string }[]
  toolSelections?: Record<string, { background?: unknown } | undefined> | null
  onCardEvent?: EditHandler
  /** While it is given, a press hands its card over and selects nothing. */
  onCardPick?: (card: Card) => unknown
  onLBADidClick?: (card: Card, action: LBAAction) => unknown
  onCardDidDropOnStage?: (card: Card, details: object) => unknown
  onCarouselCollapseEvent?: (isCollapsed: boolean) => unknown
}

interface LessonCarouselState {
  showStudentTrack: boolean
  isCollapsed: boolean
  renameCardId?: string
  enteredId?: string
  menu?: { cardId: string; target: HTMLElement }
}

/**
 * The step along the cards for each key; 0 acts like a click, and a key that is missing here is
 * left to others.
 */
const STEPS: Record<string, number> = { ArrowUp: -1, ArrowLeft: -1, ArrowDown: 1, ArrowRight: 1, Enter: 0, ' ': 0 }

/** The strip of a lesson's cards. It keeps nothing of the lesson: every gesture becomes a card event. */
export class LessonCarousel extends Component<LessonCarouselProps, LessonCarouselState> implements CarouselHost {
  static readonly defaultProps = { enableSorting: true, enableDnD: true, enableTools: true, carouselPosition: 'left' }

  /**
   * Both props are read once, at the start. Later the toggles alone change these values, whatever
   * the parent passes.
   */
  override state: LessonCarouselState = {
    showStudentTrack: Boolean(this.props.showStudentCards),
    isCollapsed: Boolean(this.props.collapseCarousel),
  }

  /**
   * The record last given to the rows. `readSettings` replaces it only when its content differs.
   */
  private settings: RowSettings = {}
  private endTouchDragging: (() => void) | undefined

  /**
   * An existing selection is sent again with `isUnchosen`, because `selectCard` would otherwise
   * skip a card that is already selected. If its id isn't among the cards, nothing is selected,
   * not even the default.
   */
  override componentDidMount(): void {
    const { lesson, currentUserSelection: [first] = [], initialSelection, defaultCardSelection } = this.props
    this.endTouchDragging = enableTouchDragging()
    if (first)
      this.selectCard(
        lesson.cards.find(({ id }) => id === first.id),
        true,
      )
    else if (initialSelection) this.selectCard(findDefaultCard(lesson.cards, defaultCardSelection))
  }

  override componentWillUnmount(): void {
    this.endTouchDragging?.()
  }

  /**
   * Does nothing without a card, or for one already selected unless `isUnchosen` is set. That flag
   * also travels with the event, for selections that didn't come from a choice by the user.
   */
  selectCard(card: Card | undefined, isUnchosen = false): Promise<void> | undefined {
    if (!card || (!isUnchosen && this.isSelected(card))) return undefined
    return this.send({ type: CARD_EVENT.SELECTION_CHANGE, data: { card, replaceSelection: true, isUnchosen } })
  }

  /**
   * Without a current card the position is negative, so the lookup gives undefined and the search
   * starts without an id.
   */
  navigateFromAction(request: Pick<EditData, 'type' | 'cardId'>): void {
    const { lesson } = this.props
    this.selectCard(findCardToNavigateTo(lesson, lesson.cards[this.position]?.id, request))
  }

  /**
   * While presenting, any card but a segment can be picked up even where sorting is off, since it
   * may be meant for the stage; `moveOf` still prevents sorting then. Otherwise the first card
   * stays where it is.
   */
  canCardDrag(card: Card): boolean {
    const { mode, lesson } = this.props
    if (mode === CONSTANTS.LESSON.MODE.PRESENTER && !isSegmentCard(card)) return true
    return this.canSort && card.id !== lesson.cards[0]?.id
  }

  /**
   * Uses the same calculation as the drop itself, so a place is offered exactly when dropping
   * there would give a move.
   */
  canCardReceiveDrop(dragged: Card, target: DropTarget): boolean {
    return this.moveOf(dragged, target) !== undefined
  }

  /**
   * A drop without a target, or on one that allows no move, goes to the stage callback instead.
   */
  handleCardDidDrop(dragged: Card, target: DropTarget | undefined, details: object): void {
    const move = target && this.moveOf(dragged, target)
    if (move) this.send(move)
    else this.props.onCardDidDropOnStage?.(dragged, details)
  }

  /**
   * Segments can't be picked at all, and can be selected only with `segmentSelectable`.
   */
  handleCardDidClick(card: Card): void {
    const { onCardPick, segmentSelectable } = this.props
    if (isSegmentCard(card) && (onCardPick || !segmentSelectable)) return
    if (onCardPick) onCardPick(card)
    else this.selectCard(card)
  }

  handleRowDidEnter({ id }: Card): void {
    this.setState({ enteredId: id })
  }

  /** Enter selects, the arrows walk along the cards, and with Alt they take the card along. */
  handleCardKeyDown(card: Card, event: KeyboardEvent): void {
    const step = STEPS[event.key]
    // Compares with undefined, as the step 0 of Enter and space is valid.
    if (step === undefined) return
    // The stage would move its selected components by the same keys.
    event.preventDefault()
    // Runs after the unknown keys have been let through, so only the handled ones are kept from
    // the stage.
    event.stopPropagation()
    if (step === 0) this.handleCardDidClick(card)
    else this.step(card, step, event)
  }

  /**
   * With Alt the card itself moves by an edit; without it only the focus moves to the neighbouring
   * row. `currentTarget` is taken out of the event at once because React clears it after the
   * handler, and the focus is set later.
   */
  private step(card: Card, step: number, { currentTarget: button, altKey }: KeyboardEvent): void {
    const { cards } = this.props.lesson
    if (altKey) {
      // The target is the card to end up behind. From index 3, a step up aims at index 1 and a
      // step down at index 4. From index 1 a step up finds nothing, so no card gets before the
      // first.
      const target = cards[findCardIndex({ cards }, card.id) + (step < 0 ? -2 : 1)]
      const move = target && this.moveOf(card, target)
      // Moving the row in the page can cost its button the focus, so it is given back in the next
      // frame after the edit is done.
      if (move) this.send(move).then(() => requestAnimationFrame(() => (button as HTMLElement).focus()))
      return
    }
    const row = button.closest('li')
    // Goes by the rows as drawn, so cards left out of the strip are skipped. At either end there
    // is no sibling and the focus stays.
    const next = step < 0 ? row?.previousElementSibling : row?.nextElementSibling
    next?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    next?.querySelector<HTMLElement>('[role="button"]')?.focus()
  }

  /**
   * Index 0 makes the new card the first track, the one that the row shows.
   */
  handleEmptyTrackDidClick({ id }: Card): void {
    this.send({ type: CARD_EVENT.ADD, data: { cardType: CARD_TYPE.STUDENT, parentId: id, index: 0 } })
  }

  /**
   * Asking again for the same card closes its menu; asking for another card moves the menu there.
   */
  handleContextMenuDidClick({ id }: Card, { currentTarget }: MouseEvent<HTMLElement>): void {
    this.setState(({ menu }) => ({ menu: menu?.cardId === id ? undefined : { cardId: id, target: currentTarget } }))
  }

  /**
   * Renaming only opens the field, and removing needs several steps of its own; every other action
   * is translated into an event by `eventOfAction`.
   */
  handleContextMenuItemDidSelect(_source: unknown, card: Card, action: CarouselAction): void {
    if (action === 'RENAME') this.setState({ renameCardId: card.id })
    else if (action === 'REMOVE_ITEM') this.removeCard(card).catch(showRefusal)
    else {
      // What a panel changes is to be seen on the stage.
      if (action === 'CHANGE_BACKGROUND') this.selectCard(card)
      this.send(eventOfAction(this.props.lesson, card, action))
    }
  }

  /**
   * The field closes in any case, but only a name that differs is sent, so leaving it untouched
   * makes no edit.
   */
  handleSegmentDidRename(card: Card, name: string): void {
    this.setState({ renameCardId: undefined })
    if (name !== card.name) this.send({ type: CARD_EVENT.UPDATE, data: { cardId: card.id, properties: { name } } })
  }

  handleAddToLessonDidClick(card: Card): void {
    this.send({ type: CARD_EVENT.ADD_TO_LESSON, data: { card } })
  }

  handleLBADidClick(card: Card, action: LBAAction): void {
    this.props.onLBADidClick?.(card, action)
  }

  /**
   * The new card goes behind the current one: position 3 gives index 4. With no current card, -1
   * is raised to 0 and the index is 1, behind the first card.
   */
  handleToolsAddCardDidClick = (isSegment = false, templateName?: string): void => {
    const index = Math.max(this.position, 0) + 1
    const card = isSegment ? { cardType: CARD_TYPE.SEGMENT } : { cardType: CARD_TYPE.TEACHER, templateName }
    this.send({ type: CARD_EVENT.ADD, data: { ...card, index } })
  }

  handleTrackDidToggle = (): void => this.setState(({ showStudentTrack }) => ({ showStudentTrack: !showStudentTrack }))

  override render(): ReactNode {
    const { lesson, hidden, wrapperCls, cardPreviewOnly, isWhiteboard, orientHorizontal, carouselPosition } = this.props
    const { showStudentTrack, isCollapsed } = this.state
    // A ratio such as 16:9 becomes the class `card-ratio-16x9`, as a colon would need escaping in
    // a style sheet. Without a ratio the class is left out.
    const ratio = lesson.styles?.cardAspectRatio
    const { width, height } = thumbSize(ratio)
    const texts = lang.lesson.carousel
    const handleText = isCollapsed ? texts.showCards : texts.hideCards
    return (
      <nav
        className={clsx(
          'ov-carousel',
          wrapperCls,
          `align-${carouselPosition}`,
          orientHorizontal ? 'horizontal' : 'vertical',
          {
            [`card-ratio-${ratio?.replace(':', 'x')}`]: ratio,
            'preview-item': cardPreviewOnly,
            'show-secondary-cards': showStudentTrack,
            'mod-picking': this.props.onCardPick,
            collapse: isCollapsed,
          },
        )}
        style={{ '--ov-thumb-width': `${width}px`, '--ov-thumb-height': `${height}px` } as CSSProperties}
        aria-label={texts.cards}
        hidden={hidden}
      >
        <div className="ov-carousel-inner-wrapper">
          <div className="column-titles">
            <span className="ov-cut">{texts.teacherCardsColumnHeader}</span>
            <span className="ov-cut">{texts.studentCardsColumnHeader}</span>
          </div>
          <ol className="ov-carousel-inner" onScroll={this.closeMenu} onBlur={this.handleRowsBlur}>
            {this.renderRows()}
          </ol>
          {this.props.enableTools && !cardPreviewOnly && (
            <CarouselControls
              readOnly={this.props.readOnly}
              theme={lesson.theme}
              enabledAddTool={this.props.enabledAddTool}
              canAddOnlyCards={isWhiteboard}
              showsStudentCards={showStudentTrack}
              onAddCardDidClick={this.handleToolsAddCardDidClick}
              onAddSegmentDidClick={() => this.handleToolsAddCardDidClick(true)}
              onToggleDidClick={this.handleTrackDidToggle}
            />
          )}
          {this.renderMenu()}
        </div>
        {!cardPreviewOnly && !isWhiteboard && (
          <button
            type="button"
            className="ov-carousel-drawer-control p-icon-angle-left"
            title={handleText}
            aria-label={handleText}
            onClick={this.handleDrawerDidClick}
          />
        )}
      </nav>
    )
  }

  private renderRows(): ReactNode {
    const { lesson, hideSegments, userCardSelections = {} } = this.props
    const settings = this.readSettings()
    // An empty list becomes undefined, so a fresh empty array doesn't make a memoized row draw
    // again.
    const usersOf = (card?: Card) => {
      const users = card && userCardSelections[card.id]
      return users?.length ? users : undefined
    }
    return numberRows(lesson.cards, hideSegments).map(({ card, number }) => (
      <CarouselItem
        key={card.id}
        item={card}
        number={number}
        host={this}
        settings={settings}
        isSelected={this.isSelected(card)}
        isTrackSelected={this.isSelected(card.tracks?.[0])}
        isEntered={card.id === this.state.enteredId}
        isRenaming={card.id === this.state.renameCardId}
        users={usersOf(card)}
        trackUsers={usersOf(card.tracks?.[0])}
      />
    ))
  }

  /**
   * Looks the card up again on each render, so the menu disappears with a card that somebody
   * removes meanwhile. The key gives another card a new menu instead of reusing the open one.
   */
  private renderMenu(): ReactNode {
    const { lesson, isLocalApp, toolSelections } = this.props
    const { menu } = this.state
    const card = findCardById(lesson, menu?.cardId)
    if (!menu || !card) return null
    return (
      <CardContextMenu
        key={card.id}
        {...{ lesson, isLocalApp }}
        item={card}
        target={menu.target}
        hasOthers={this.hasOthersOn(card)}
        isBackgroundTaken={Boolean(toolSelections?.[card.id]?.background)}
        onSelect={(item, action) => this.handleContextMenuItemDidSelect(undefined, item, action)}
        onClose={this.closeMenu}
      />
    )
  }

  /**
   * Gathers what all rows share. Adding to a lesson gives way to the context menu where that is
   * enabled. The whiteboard has no context menu and gets a remove link instead, but only from
   * three cards on.
   */
  private readSettings(): RowSettings {
    const { lesson, mode, readOnly, cardPreviewOnly, isWhiteboard, ...props } = this.props
    const { enableCardLabel, enableLBAOption, activeLBASectionId, sessionActivityStatus } = props
    const enableContextMenu = props.enableContextMenu && !cardPreviewOnly && !isWhiteboard && !readOnly
    const next: RowSettings = {
      ...{ mode, readOnly, cardPreviewOnly, enableContextMenu },
      ...{ enableCardLabel, enableLBAOption, activeLBASectionId, sessionActivityStatus },
      cardAspectRatio: lesson.styles?.cardAspectRatio,
      coverCardId: lesson.coverCard?.id,
      showStudentTrack: this.state.showStudentTrack,
      enableDnD: props.enableDnD && !cardPreviewOnly,
      enableDraggingPreview: props.enableDraggingPreview && !cardPreviewOnly,
      enableAddToLesson: props.enableAddToLesson && !enableContextMenu,
      enableRemoveLink: isWhiteboard && lesson.cards.length > 2,
      isOneStop: this.position >= 0,
    }
    // Compares by content and keeps the old object if nothing differs; a new object on each render
    // would make every memoized row draw again. So settings must stay plain values that JSON can
    // show.
    if (JSON.stringify(next) !== JSON.stringify(this.settings)) this.settings = next
    return this.settings
  }

  /**
   * Waits for the removal before touching cover or selection: if it is rejected, both stay as they
   * are and the caller's `catch` shows the refusal.
   */
  private async removeCard(card: Card): Promise<void> {
    const { lesson, onCardEvent } = this.props
    await onCardEvent?.({ src: this, type: CARD_EVENT.REMOVE, data: { card } })
    // The second of the remaining cards takes over as cover. If B is removed from A, B, C and D,
    // that is C. If the card wasn't the cover, or fewer than two remain, no new cover is set.
    const cover = lesson.coverCard?.id === card.id && lesson.cards.filter(({ id }) => id !== card.id)[1]
    if (cover) {
      showNotice({ type: 'warning', text: lang.core.carousel.removeCoverCardWarning, timeout: 5000 })
      this.send(eventOfAction(lesson, cover, 'SET_COVER_CARD'))
    }
    // Passes `isUnchosen`, so the event goes out even if the successor already counts as selected.
    this.selectCard(findSuccessor(lesson.cards, card), true)
  }

  private handleDrawerDidClick = (): void => {
    const isCollapsed = !this.state.isCollapsed
    this.setState({ isCollapsed })
    this.props.onCarouselCollapseEvent?.(isCollapsed)
  }

  /**
   * React's blur event bubbles, so this also runs when the focus moves between rows. The entered
   * row is forgotten only when the focus leaves the list, including when it goes nowhere and
   * `relatedTarget` is null.
   */
  private handleRowsBlur = ({ currentTarget, relatedTarget }: FocusEvent): void => {
    if (!currentTarget.contains(relatedTarget)) this.setState({ enteredId: undefined })
  }

  /**
   * Tests first, because it runs on every scroll event and needn't set state without an open menu.
   */
  private closeMenu = (): void => {
    if (this.state.menu) this.setState({ menu: undefined })
  }

  private get canSort(): boolean {
    return Boolean(this.props.enableSorting && !this.props.readOnly)
  }

  /**
   * Callers take a negative result to mean that no card is current.
   */
  private get position(): number {
    return currentPosition(this.props.lesson.cards, this.props.currentUserSelection ?? [])
  }

  private isSelected(card?: Card): boolean {
    return Boolean(card && this.props.currentUserSelection?.some(({ id }) => id === card.id))
  }

  /**
   * An arrow function, as it is handed to `moveOf` on its own and still needs `this`.
   */
  private hasOthersOn = ({ id }: Card): boolean => othersAmong(this.props.userCardSelections?.[id]).length > 0

  /**
   * The one gate for sorting: drop checks, drops and Alt with an arrow all come through here, so a
   * read-only carousel gives no move for any of them.
   */
  private moveOf(card: Card, target: DropTarget): EditEvent | undefined {
    return this.canSort ? moveOf(this.props.lesson.cards, card, target, this.hasOthersOn) : undefined
  }

  /**
   * Sets `src` last, so the event always names this carousel as its source.
   */
  private send(event: EditEvent): Promise<void> {
    return sendEdit(this.props.onCardEvent, { ...event, src: this })
  }
}
