/*
 * Draws the tool switches and the undo and redo buttons. A switch writes its choice to
 * `LessonToolStore`, and the bar, as an observer of that store, draws itself again to show which
 * one is pressed. Undo and redo change no store here: they go out as card events.
 */
import { observer } from 'mobx-react-lite'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import { type EditHandlers, sendEdit } from '../../commands/sendEdit.ts'
import { ICONS, PEN_MODE, type PenMode } from '../ink/PenState.ts'
import { EditorStateStore } from '../views/EditorStateStore.ts'

/** A switch for each thing that the pointer can do on the bare stage, and the history. */
export const StageTools = observer(function StageTools({ onCardEvent }: EditHandlers) {
  const { tools } = lang

  // Called as a plain function while the bar is drawn, so what it reads from the store is observed
  // by `StageTools`.
  function renderTool(label: string, icon: string, toolName: string, penMode?: PenMode) {
    // An empty tool name counts as the selector. Pen and highlighter share the name "Pen", so the
    // mode decides: with "Pen" and `PEN_MODE.HIGHLIGHTER` only the highlighter is pressed.
    const isActive =
      (LessonToolStore.toolName || 'Selector') === toolName && (!penMode || LessonToolStore.penMode === penMode)
    const take = () => {
      // The text editor loses the focus while the former tool is still set.
      EditorStateStore.blurCurrentEditor()
      // The mode comes before the name, so whoever reacts to the new name finds the mode that goes
      // with it. Tools without a mode leave the last one as it was.
      if (penMode) LessonToolStore.setPenMode(penMode)
      LessonToolStore.setToolName(toolName)
    }
    return <ToolButton label={label} icon={icon} isActive={isActive} onClick={take} />
  }

  function changeHistory(isRedo: boolean): void {
    void sendEdit(onCardEvent, { type: CARD_EVENT.HISTORY_CHANGE, data: { isRedo } })
  }

  return (
    <div className="ov-tools-bar">
      <div className="toolbar-inner">
        <div className="toolbar-section">
          {renderTool(tools.selector, 'p-icon-select', 'Selector')}
          {renderTool(tools.pen, ICONS.PEN, 'Pen', PEN_MODE.PEN)}
          {renderTool(tools.highlighter, ICONS.HIGHLIGHTER, 'Pen', PEN_MODE.HIGHLIGHTER)}
          {renderTool(tools.eraser, ICONS.ERASER, 'Eraser', PEN_MODE.ERASER)}
          {renderTool(tools.fill, 'p-icon-paint-bucket', 'Fill')}
          {renderTool(lang.card.components.shapes.polyline, 'p-icon-shapes', 'Polyline')}
        </div>
        <div className="toolbar-section" data-repeats>
          <ToolButton label={tools.undo} icon="p-icon-undo" onClick={() => changeHistory(false)} />
          <ToolButton label={tools.redo} icon="p-icon-redo" onClick={() => changeHistory(true)} />
        </div>
      </div>
    </div>
  )
})

/**
 * Without `isActive`, as for undo and redo, React leaves `aria-pressed` out and the button is a
 * plain one. False is written out, which marks a switch that is off.
 */
function ToolButton({
  label,
  icon,
  isActive,
  onClick,
}: {
  label: string
  icon: string
  isActive?: boolean
  onClick(): void
}) {
  return (
    <button
      type="button"
      className="toolbar-button mod-narrow"
      title={label}
      aria-label={label}
      aria-pressed={isActive}
      onClick={onClick}
    >
      <span className={icon} aria-hidden="true" />
    </button>
  )
}
