/*
 * Gives the whiteboard's pen, eraser and handwriting recogniser as split buttons with a dropdown
 * of settings. The two variants extend `PenProperty` and replace its `penMode` and its dropdown;
 * the icon and the click on the main button follow from `penMode`. The settings call `takeInHand`
 * before they write a value, which sets the mode in `LessonToolStore` and then selects the item.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { ICONS, PEN_MODE, type PenMode } from '#lesson/stage/ink/PenState.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { defineTool } from '../base/defineTool.ts'
import { CLEAR_TYPES, clearCard } from '../card/clearCard.ts'
import { EraserSettings } from './EraserSettings.tsx'
import { PenSettings } from './PenSettings.tsx'
import { canRecognize, RecognitionModes } from './RecognitionModes.tsx'

/** The whiteboard's pen with all its settings. Changing one of them takes the pen in hand. */
export class PenProperty extends DropdownToolItem {
  static override toolName = 'PenProperty'
  /**
   * Widening `action` to a string leaves room for the other actions of the variants.
   */
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    text: lang.tools.pen,
    action: TOOL_ACTION.PEN_MODE as string,
    sticky: true,
    hasSplit: true,
    disposedOnSelect: false,
    dropdownWrapperCls: 'pen-properties-dropdown',
  }

  /** The mode whose settings the item shows. They live in `PenState`, also while another tool is in hand. */
  get penMode(): PenMode {
    return LessonToolStore.penPenMode
  }

  override getIconCls(): string {
    // The icon follows the mode: once the highlighter is picked in the dropdown, the button shows
    // the highlighter.
    return ICONS[this.penMode]
  }

  override handleDefaultButtonDidClick(): void {
    // The main button brings back the mode last used by this item, whatever was in hand in
    // between.
    this.takeInHand(this.penMode)
  }

  override renderDropdownContent(): ReactNode {
    return <PenSettings onTakeInHand={this.takeInHand} />
  }

  /**
   * An arrow function, as the settings call it detached from the item. The mode is set first, so
   * that it is already in the store when the click is handled. The call must go to `super`: the
   * override in this class calls `takeInHand` again and would never end.
   */
  protected takeInHand = (mode: PenMode): void => {
    LessonToolStore.setPenMode(mode)
    super.handleDefaultButtonDidClick()
  }
}

export class EraserProperty extends defineTool(PenProperty, 'EraserProperty', {
  text: lang.tools.eraser,
  action: TOOL_ACTION.ERASER_MODE,
  dropdownWrapperCls: 'eraser-properties-dropdown',
}) {
  override get penMode(): PenMode {
    return PEN_MODE.ERASER
  }

  override renderDropdownContent(): ReactNode {
    return <EraserSettings onTakeInHand={this.takeInHand} onClear={this.handleClear} />
  }

  private handleClear = (): void => {
    const { selectedCard } = this.props
    // `disposedOnSelect` is false for this item, so the dropdown is closed by hand.
    this.toggleDropdown(false)
    // Without a selected card the click just closes the dropdown. Otherwise highlights and paths
    // go along with the scribbles, and the item's props serve as the edit handlers.
    if (selectedCard) clearCard(selectedCard, CLEAR_TYPES.SCRIBBLE, this.props)
  }
}

/** Marks handwriting that is to become a text or a formula. */
export class TextRecognitionSelector extends defineTool(
  PenProperty,
  'TextRecognitionSelector',
  {
    text: lang.tools.textRecognitionSelector,
    action: TOOL_ACTION.TEXT_RECOGNITION_SELECTOR_MODE,
    dropdownWrapperCls: 'text-recognition-dropdown',
    preferTopAlign: true,
    disposedOnSelect: true,
  },
  canRecognize,
) {
  override get penMode(): PenMode {
    // Kept apart from the pen's `penPenMode`, so choosing a pen doesn't change what this button
    // brings back.
    return LessonToolStore.hwrPenMode
  }

  override renderDropdownContent(): ReactNode {
    return <RecognitionModes onTakeInHand={this.takeInHand} />
  }
}
