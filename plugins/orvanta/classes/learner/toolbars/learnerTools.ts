// Kept for its names: nothing in the product uses this file.

import { type ToolButtonProps, ToolItem, type ToolItemProps } from '#builder/bar/base/ToolItem.tsx'
import { Camera } from '#builder/bar/card/Camera.ts'
import { PollUploadService } from '#drive/uploads/PollUploadService.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { isSegmentCard } from '#lesson/model/cardKinds.ts'

export class CardReset extends ToolItem {
  static override toolName = 'CardReset'
  static override defaultProps: ToolItemProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-refresh',
    text: lang.tools.cardReset,
  }

  /**
   * The click handler sends `selectedCard?.id` without a check of its own, so this state is what
   * this class does to keep a reset from going out without a card, or for a segment card.
   */
  override getButtonProps(): ToolButtonProps {
    const { disabled, selectedCard } = this.props
    return { disabled: disabled || !selectedCard || isSegmentCard(selectedCard) }
  }

  override handleButtonDidClick(): void {
    const { onCardEvent, selectedCard } = this.props
    void sendEdit(onCardEvent, { src: this, type: CARD_EVENT.RESET, data: { cardId: selectedCard?.id } })
  }
}

/** Removes the first of the selected components. */
export class ComponentDelete extends ToolItem {
  static override toolName = 'ComponentDelete'
  static override defaultProps: ToolItemProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-trash-o',
    text: lang.tools.componentDelete,
  }

  /**
   * A missing list and an empty one both disable the button, since `undefined` and a length of 0
   * are equally falsy.
   */
  override getButtonProps(): ToolButtonProps {
    return { disabled: this.props.disabled || !this.props.selectedComponents?.length }
  }

  override handleButtonDidClick(): void {
    const { onComponentEvent, selectedCard, selectedComponents } = this.props
    // With two components selected, one click sends the first and leaves the second out of the
    // request.
    const data = { cardId: selectedCard?.id, component: selectedComponents?.[0] }
    void sendEdit(onComponentEvent, { src: this, type: COMPONENT_EVENT.REMOVE, data })
  }
}

/** A learner's photo goes to the poll's uploads, not into a drive, and lands on the card at hand. */
export class LearnerCamera extends Camera {
  static override toolName = 'LearnerCamera'

  override async handlePhoto(photo: string): Promise<void> {
    if (!photo) return
    // Bare base64 gets a PNG prefix, so 'AAAA' becomes 'data:image/png;base64,AAAA'. A string that
    // already names an image type passes unchanged and keeps that type.
    const data = photo.includes(':image/') ? photo : `data:image/png;base64,${photo}`
    // An image that isn't base64, such as 'data:image/svg+xml,...', skips the upload and serves as
    // the component's URL itself.
    const url = data.includes(';base64,')
      ? await PollUploadService.pollResourceUpload(this.props.lesson?.id ?? '', data)
      : data
    const styles = { renderingFlags: { centerVertically: true, centerHorizontally: true } }
    // The component is created after the upload has answered, because its `url` comes from there.
    // If the upload rejects, this line isn't reached and nothing is put on the card.
    this.props.onComponentCreate?.({ type: COMPONENT_TYPE.IMAGE, blob: { url }, styles, _focusOnCreate: true })
  }
}
