/*
 * Offers the drawing styles in a dropdown of the bar. The current style is read from `PenState`
 * and a pick is written through `LessonToolStore`, so the item holds no copy. One list feeds both
 * the choices and the button's icon.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { type AnnotationMode, PenState } from '#lesson/stage/ink/PenState.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { DropdownSection, type ToolChoice, ToolChoices } from '../base/dropdownParts.tsx'
import { isPenSelected } from './penItems.ts'

/**
 * A mode that is missing here can't be picked, and leaves the button without an icon while it is
 * current.
 */
export const DRAWING_STYLES: readonly ToolChoice<AnnotationMode>[] = [
  { value: 'FREEHAND', iconCls: 'p-icon-pen-scribble', text: lang.tools.penFreehand },
  { value: 'HORIZONTAL', iconCls: 'p-icon-arrows-h', text: lang.tools.penHorizontal },
  { value: 'VERTICAL', iconCls: 'p-icon-arrows-v', text: lang.tools.penVertical },
]

/** Whether strokes are free, or held to one axis. */
export class DrawingStyle extends DropdownToolItem {
  static override toolName = 'DrawingStyle'
  /**
   * The eraser counts as a pen in this test, so the styles are offered for it too.
   */
  static override shouldDisplay = isPenSelected
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    text: lang.tools.drawingStyle,
    action: TOOL_ACTION.DRAWING_STYLE,
    dropdownWrapperCls: 'drawing-styles-dropdown',
  }

  override getIconCls(): string {
    // With 'VERTICAL' current this gives 'p-icon-arrows-v'; a mode outside the list gives an empty
    // class.
    return DRAWING_STYLES.find(({ value }) => value === PenState.annotationMode)?.iconCls ?? ''
  }

  override renderDropdownContent(): ReactNode {
    // `setAnnotationMode` is passed on without its store, so it has to work when called without
    // `this`.
    return (
      <DropdownSection title={this.props.text}>
        <ToolChoices
          choices={DRAWING_STYLES}
          chosen={PenState.annotationMode}
          onChoose={LessonToolStore.setAnnotationMode}
        />
      </DropdownSection>
    )
  }
}
