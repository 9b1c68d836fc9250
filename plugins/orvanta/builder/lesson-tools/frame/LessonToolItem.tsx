/*
 * A press makes the button's tool the active one in the shared tool store, and the name held there
 * decides which button is marked.
 */
import { observer } from 'mobx-react-lite'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import { LessonToolButton, type LessonToolButtonProps } from './LessonToolButton.tsx'

/** A button that makes its tool the active one, and is marked while it is. */
export const LessonToolItem = observer(function LessonToolItem({
  toolName,
  action,
  ...button
}: LessonToolButtonProps & { toolName: string }) {
  return (
    <LessonToolButton
      {...button}
      sticky={LessonToolStore.toolName === toolName}
      action={(event) => {
        activateTool(toolName)
        action?.(event)
      }}
    />
  )
})

export function activateTool(toolName: string): void {
  // The editor is blurred first, so whatever that sets off at once still sees the former tool
  // name.
  EditorStateStore.blurCurrentEditor()
  LessonToolStore.setToolName(toolName)
}
