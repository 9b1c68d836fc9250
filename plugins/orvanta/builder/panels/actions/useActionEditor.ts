import { useEffect, useMemo, useRef } from 'react'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { BuilderStore } from '../../page/BuilderStore.ts'
import { ActionEditor } from './ActionEditor.ts'

/**
 * The editor of the action whose panel is open. The panel closes when its component goes, or its card is left; what was
 * chosen there is kept until it opens again.
 */
export function useActionEditor(store: BuilderStore): ActionEditor | undefined {
  const { activeTool: tool, state } = store
  const latest = useRef<ActionEditor>(undefined)
  const editor = useMemo(() => {
    if (tool?.name !== TOOL_NAME.CARD_ACTIONS || !tool.cardId || !tool.component) return undefined
    if (!latest.current?.goesOn(tool.component))
      latest.current = new ActionEditor(() => store.state!.lesson, tool.cardId, tool.component.id)
    return latest.current
  }, [store, tool])

  const isStale = editor && (!editor.component || state?.activeCards[0]?.id !== tool?.cardId)
  useEffect(() => {
    if (isStale) store.closePanel()
  }, [store, isStale])
  return isStale ? undefined : editor
}
