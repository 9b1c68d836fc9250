// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'
import { defineTool } from '#builder/bar/base/defineTool.ts'
import { type BarFacts, type ToolButtonProps, ToolItem, type ToolItemProps } from '#builder/bar/base/ToolItem.tsx'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'
import type { PresenterSessionManager } from '../../session/manager/PresenterSessionManager.ts'
import { findPlaceAfter } from '../findPlaceAfter.ts'

/** What the presenter's bar adds to the builder's. Its owner drives the flags of sending. */
export interface PresenterToolProps {
  presenterSessionManager?: PresenterSessionManager
  isPreviewMode?: boolean
  sharingCardToStudent?: boolean
  sharingCardToGroup?: boolean
  sharingCardFailed?: boolean
  sharingCardSuccess?: boolean
}

/**
 * Serves as shouldDisplay for both ShareCard and Poll. A flag that is left out counts as false, so
 * a bar with none of them set is taken to have a class.
 */
export function hasClass({ isWhiteboard, isLocalApp, isPreviewMode }: BarFacts & PresenterToolProps): boolean {
  return !isWhiteboard && !isLocalApp && !isPreviewMode
}

export class AddCard extends ToolItem {
  static override toolName = 'AddCard'
  static override defaultProps: ToolItemProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-plus',
    text: lang.tools.addCard,
  }

  override handleButtonDidClick(): void {
    const { lesson, selectedCard, onCardEvent } = this.props
    // With the card at index 1 selected the new one gets index 2; with none selected it goes to
    // the end.
    const data = { cardType: CARD_TYPE.TEACHER, ...findPlaceAfter(lesson, selectedCard) }
    void sendEdit(onCardEvent, { src: this, type: CARD_EVENT.ADD, data })
  }
}

/**
 * One class for both directions, told apart by the direction prop. It keeps no place itself: the
 * bar's owner moves on and passes the new selectedCard back.
 */
class NavigateItem extends ToolItem<{ direction?: 'next' | 'previous' }> {
  override getButtonProps(): ToolButtonProps {
    const { disabled, direction, lesson, selectedCard } = this.props
    // In a lesson of cards A, B and C, "next" is disabled on C and "previous" on A. With no cards
    // and nothing selected both sides are undefined, which disables both buttons.
    return { disabled: disabled || lesson?.cards.at(direction === 'next' ? -1 : 0)?.id === selectedCard?.id }
  }

  override handleButtonDidClick(): void {
    // The type leaves direction optional, but both tools defined below set it.
    this.props.onNavigate?.(this.props.direction!)
  }
}

const { next, previous } = lang.lessonPresenter.remote

export const NavigateNext = defineTool(NavigateItem, 'NavigateNext', {
  iconCls: 'p-icon-arrow-right-fat',
  text: next,
  repeats: true,
  direction: 'next',
})

export const NavigatePrevious = defineTool(NavigateItem, 'NavigatePrevious', {
  iconCls: 'p-icon-arrow-left-fat',
  text: previous,
  repeats: true,
  direction: 'previous',
})

/** The bar's owner gets the click, and sends the card. */
export class ShareCard extends ToolItem<PresenterToolProps> {
  static override toolName = 'ShareCard'
  static override shouldDisplay = hasClass
  static override defaultProps: ToolItemProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-share',
    text: lang.tools.shareCard,
    action: TOOL_ACTION.SHARE_CARD,
  }

  override getButtonProps(): ToolButtonProps {
    const { disabled, selectedCard, sharingCardToStudent, presenterSessionManager: manager } = this.props
    // A running activity has the students' screens, so no card is sent meanwhile; a missing
    // manager makes this falsy too.
    const isWanted = manager?.hasConnectedStudents() && !manager.activityInProgress
    // The button stays disabled for as long as the owner keeps sharingCardToStudent set, including
    // while the result is on show. The check for a card must come before isSegmentCard, which is
    // given the card itself.
    return { disabled: disabled || !isWanted || sharingCardToStudent || !selectedCard || isSegmentCard(selectedCard) }
  }

  override renderItem(buttonProps: ToolButtonProps): ReactNode {
    const { visible, sharingCardToStudent, sharingCardSuccess, sharingCardFailed } = this.props
    // Success wins if both flags are set, and with neither the sending counts as under way. The
    // mark is rendered only while sharingCardToStudent is set.
    const mark = sharingCardSuccess
      ? 'p-icon-check'
      : sharingCardFailed
        ? 'p-icon-exclamation'
        : 'p-icon-refresh mod-spin'
    // An invisible tool is hidden but stays in the page, where Poll renders nothing.
    return (
      <div className="btn-group share-ctr" hidden={!visible}>
        {this.renderButton(buttonProps)}
        {sharingCardToStudent && <span className={`share-status ${mark}`} aria-hidden="true" />}
      </div>
    )
  }
}
