/*
 * Takes a photo with the browser's camera view and puts it into the lesson. A click leads from
 * `CameraService` through `handlePhoto`, which turns the photo into a component, to `place`, which
 * either adds a card or hands the component to the bar.
 */
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { CameraService } from '#foundation/hosts/CameraService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { sendEdit, showRefusal } from '#lesson/commands/sendEdit.ts'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { findCardIndex } from '#lesson/model/findCardById.ts'
import { ToolItem, type ToolItemProps } from '../base/ToolItem.tsx'
import { photoComponent } from './photoComponent.ts'

interface CameraProps {
  /**
   * When false, the component goes to `onComponentCreate` as it is, without an ordinal.
   */
  addAsNewCard?: boolean
}

/** Puts a photo on a new card after the selected one, or on that card. */
export class Camera extends ToolItem<CameraProps> {
  static override toolName = 'Camera'
  static override defaultProps: ToolItemProps & CameraProps = {
    ...ToolItem.defaultProps,
    iconCls: 'p-icon-camera',
    text: lang.tools.camera,
    addAsNewCard: true,
  }

  static override shouldDisplay(): boolean {
    // Hidden in browsers whose vendor is Apple, except Chrome on iOS, which has `CriOS` in its
    // user agent. A missing vendor shows the tool.
    return !navigator.vendor?.includes('Apple') || navigator.userAgent.includes('CriOS')
  }

  override handleButtonDidClick(): void {
    // biome-ignore lint/correctness/useHookAtTopLevel: no hook, for all its name
    CameraService.useBrowserUI()
      // The camera's view fails when the teacher cancels it, and tells of its own troubles itself.
      .then(
        (photo) => comingEdits.note(this.handlePhoto(photo)),
        () => undefined,
      )
      .catch(showRefusal)
  }

  async handlePhoto(photo: string): Promise<void> {
    // An empty photo, or one that yields no component, ends here without an edit.
    const component = photo ? await photoComponent(photo, this.props.selectedCard) : undefined
    if (component) this.place(component)
  }

  protected place(component: NewComponent): void {
    const { addAsNewCard, selectedCard: card, lesson, onCardEvent, onComponentCreate } = this.props
    if (!card) return
    if (!addAsNewCard) return void onComponentCreate?.(component)
    // Ten above the highest ordinal: 10 and 30 give 40, a card without components gives 10, and a
    // missing ordinal counts as 0.
    const ordinal = Math.max(0, ...card.components.map((one) => one.ordinal ?? 0)) + 10
    // A card found at 2 gives 3, the place right after it. A result of -1 becomes 0, which is
    // falsy, so the new card goes to the end.
    const index = findCardIndex(lesson, card.id) + 1 || lesson?.cards.length
    const components = [{ ...component, ordinal }]
    const data = { cardType: CARD_TYPE.TEACHER, index, parentId: card.segment?.id, card: { components } }
    void sendEdit(onCardEvent, { src: this, type: CARD_EVENT.ADD, data })
  }
}
