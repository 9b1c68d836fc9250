/*
 * Offers the card shapes in a dropdown and turns a choice into a new component for the selected
 * card. The chosen type goes through `newShape`, which gives it the next free place and the last
 * used look, and then to the owner by `onComponentCreate`.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { DropdownSection, ToolChoices } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { hasNoCardToEdit } from '../card/Selector.ts'
import { newShape } from './newShape.ts'
import { shapeChoices } from './ShapePicture.tsx'
import { CARD_SHAPES, type OfferedShape } from './shapeLists.ts'

/** Adds a shape to the card. It reports a click only for the polyline, which the teacher draws on the card. */
export class Shapes extends DropdownToolItem {
  static override toolName = 'Shapes'
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-shapes',
    text: lang.tools.shapes,
    dropdownWrapperCls: 'shapes-dropdown',
  }

  override getButtonProps(): ToolButtonProps {
    return { disabled: hasNoCardToEdit(this.props) }
  }

  override renderDropdownContent(): ReactNode {
    return (
      <DropdownSection title={this.props.text}>
        <ToolChoices className="shape-library" choices={shapeChoices(CARD_SHAPES)} onChoose={this.handleShapeDidPick} />
      </DropdownSection>
    )
  }

  /**
   * An arrow property, so that `this` still holds when `ToolChoices` calls it.
   */
  private handleShapeDidPick = (type: OfferedShape): void => {
    const { selectedCard, onClick, onComponentCreate } = this.props
    EditorStateStore.blurCurrentEditor()
    // The polyline needs no card here, as nothing is created yet. The others do: `newShape` takes
    // its cascade from the card's size and from the shapes that are already on it.
    if (type === 'polyline') onClick?.(this)
    else if (selectedCard) onComponentCreate?.({ ...newShape(type, selectedCard), _focusOnCreate: true })
  }
}
