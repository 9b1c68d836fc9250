/*
 * Turns the pickers for a component's fill and border width into pickers for the pen. The
 * overrides read from and write to `LessonToolStore` in place of a component, then report the
 * change through `onToolEvent`. Both show only while a pen item is selected.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { defineTool } from '../base/defineTool.ts'
import { ToolSlider } from '../base/dropdownParts.tsx'
import { ComponentBorderWidth } from '../style/ComponentBorderWidth.tsx'
import { ComponentFill } from '../style/ComponentFill.tsx'
import { isPenSelected } from './penItems.ts'

/**
 * `isPenSelected` accepts the eraser, which has no colour, so it is ruled out by its tool name.
 */
export class PenColor extends defineTool(
  ComponentFill,
  'PenColor',
  { iconCls: 'p-icon-square-o', text: lang.tools.penColor, hideTransparency: true, disableTransparent: true },
  (facts) => isPenSelected(facts) && facts.selectedTool?.toolName !== 'Eraser',
) {
  override calculateColorValue(): string {
    return LessonToolStore.penColor ?? ''
  }

  override handleColorPaletteDidClick(value: string): void {
    LessonToolStore.setPenColor(value)
    // `mode` is the tool's name, such as 'Highlighter', and not the pen mode 'HIGHLIGHTER'.
    this.props.onToolEvent?.({ type: 'penColor', mode: this.props.selectedTool?.toolName, value })
  }
}

export class PenWidth extends defineTool(
  ComponentBorderWidth,
  'PenWidth',
  { text: lang.tools.penWidth },
  isPenSelected,
) {
  override handleRangeChange = (value: number, isAdjusting = false): void => {
    // Each value is stored, so the slider follows a drag, but only a finished change is reported.
    // A drag over 5 and 6 that ends at 7 stores three widths and reports just 7. A call without
    // the second argument counts as finished.
    LessonToolStore.setPenWidth(value)
    if (!isAdjusting) this.props.onToolEvent?.({ type: 'penWidth', value })
  }

  override renderDropdownContent(): ReactNode {
    // The same range of 1 to 20 as in `StrokeSettings`; the two set the same width and should
    // change together.
    const slider = { min: 1, max: 20, valueSuffix: 'px', wrapperCls: 'pen-width-wrapper', title: this.props.text }
    return <ToolSlider {...slider} value={LessonToolStore.penWidth} onChange={this.handleRangeChange} />
  }
}
