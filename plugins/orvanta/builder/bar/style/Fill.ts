/*
 * Makes a sticky tool with a split button out of the fill item. Its colour is `fillColor` in the
 * store, apart from the fill of new shapes, so a pick here leaves both the selection and the next
 * shape's look alone.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { defineTool } from '../base/defineTool.ts'
import type { ToolButtonProps } from '../base/ToolItem.tsx'
import { ComponentFill } from './ComponentFill.tsx'

/** The paint bucket: what is pressed on the card takes its colour. */
export class Fill extends defineTool(
  ComponentFill,
  'Fill',
  {
    text: lang.tools.fill,
    action: TOOL_ACTION.FILL_MODE,
    sticky: true,
    hasSplit: true,
    hideTransparency: true,
    dropdownWrapperCls: 'fill-properties-dropdown',
  },
  () => true,
) {
  override calculateColorValue(): string {
    return LessonToolStore.fillColor
  }

  override getButtonProps(): ToolButtonProps {
    return this.isSelected ? super.getButtonProps() : {}
  }

  override handleColorPaletteDidClick(color: string): void {
    LessonToolStore.setFillColor(color)
    // The colour is stored before this call, so the click already finds the new one.
    this.handleDefaultButtonDidClick()
  }
}
