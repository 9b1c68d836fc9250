/*
 * Makes the separate pen, highlighter and eraser buttons from one class. A click stores the
 * button's mode and then runs the usual `ToolItem` click. The shared class is also how other tools
 * find out that one of these is selected.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { ICONS, type PenMode } from '#lesson/stage/ink/PenState.ts'
import { defineTool } from '../base/defineTool.ts'
import { type BarFacts, ToolItem } from '../base/ToolItem.tsx'

class PenItem extends ToolItem<{ penMode?: PenMode }> {
  override handleButtonDidClick(): void {
    // Stored before the base class handles the click, so that the new mode is in place by then.
    if (this.props.penMode) LessonToolStore.setPenMode(this.props.penMode)
    super.handleButtonDidClick()
  }
}

/**
 * The three literal modes let the compiler check the built key: 'ERASER' reads
 * `TOOL_ACTION.ERASER_MODE`.
 */
const penItem = (name: string, penMode: 'PEN' | 'HIGHLIGHTER' | 'ERASER', text: string) =>
  defineTool(PenItem, name, {
    penMode,
    text,
    iconCls: ICONS[penMode],
    action: TOOL_ACTION[`${penMode}_MODE`],
    sticky: true,
  })

export const Pen = penItem('Pen', 'PEN', lang.tools.pen)
export const Highlighter = penItem('Highlighter', 'HIGHLIGHTER', lang.tools.highlighter)
export const Eraser = penItem('Eraser', 'ERASER', lang.tools.eraser)

export function isPenSelected({ selectedTool }: BarFacts): boolean {
  // True for the eraser as well, but not for `PenProperty` and its variants, which don't extend
  // `PenItem`. With no tool selected it is false.
  return selectedTool instanceof PenItem
}
