import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { saveLessonFile } from '#lesson/commands/saveLessonFile.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { defineTool } from '../base/defineTool.ts'
import { type ToolButtonProps, ToolItem } from '../base/ToolItem.tsx'

/** Has the desktop shell put a file of this computer on the card. */
export class LocalInsert extends defineTool(
  ToolItem,
  'Insert',
  { iconCls: 'p-icon-insert-resource', text: lang.tools.insert },
  ({ isLocalApp }) => Boolean(isLocalApp),
) {
  override handleButtonDidClick(): void {
    if (DesktopBridge.isDesktopApp()) DesktopBridge.lessonService?.handleLocalInsert()
  }
}

/** Works on every card, as nobody may be locked in, and only after the last stroke has reached the lesson. */
class WhiteboardItem extends ToolItem<{ askShell?: () => unknown }> {
  override getButtonProps(): ToolButtonProps {
    return { disabled: false }
  }

  override handleButtonDidClick(): void {
    flushPendingChanges()
    Promise.resolve().then(this.props.askShell).catch(showRefusal)
  }
}

export const ExportLesson = defineTool(WhiteboardItem, 'ExportLesson', {
  iconCls: 'p-icon-resource-icon-lesson',
  text: lang.tools.whiteboard.export,
  action: TOOL_ACTION.EXPORT_LESSON,
  askShell: () => saveLessonFile({ saveAs: true }),
})

export const ExitWhiteboard = defineTool(WhiteboardItem, 'ExitWhiteboard', {
  iconCls: 'p-icon-mail-reply',
  text: lang.tools.whiteboard.exit,
  action: TOOL_ACTION.TOGGLE_WHITEBOARD,
  askShell: () => DesktopBridge.exitWhiteboard?.(),
})
