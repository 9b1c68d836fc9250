import { type RefObject, useEffect } from 'react'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { BuilderStore } from './BuilderStore.ts'

/** Menus and dialogs belong to whatever opened them, and the bars switch panels themselves. */
const NEUTRAL = '.ov-builder-panels, .ov-tools-bar, .ov-popover-menu, [role$="dialog"]'

/** Closes the open panel when something beside it is pressed: at the release, as the stage moves when the panel goes. */
export function useClosingPress(root: RefObject<HTMLElement | null>, store: BuilderStore): void {
  useEffect(() => {
    const watch = new AbortController()
    const options = { capture: true, signal: watch.signal }
    let pressed: { tool: unknown; target: Element } | undefined
    const handlePress = ({ target }: Event) => {
      pressed = { tool: store.activeTool, target: target as Element }
    }
    const handleRelease = () => {
      const tool = store.activeTool
      if (tool && pressed?.tool === tool && closesPanel(tool.name, pressed.target)) store.closePanel()
      pressed = undefined
    }
    root.current?.addEventListener('pointerdown', handlePress, options)
    root.current?.addEventListener('pointerup', handleRelease, options)
    return () => watch.abort()
  }, [root, store])
}

/** The notes stay while the teacher works on the card, and so do the actions, which are picked on it. */
export function closesPanel(toolName: string, pressed: Element): boolean {
  if (toolName === TOOL_NAME.CARD_NOTES || !pressed.isConnected || pressed.closest(NEUTRAL)) return false
  return Boolean(pressed.closest('.ov-builder-header')) === (toolName === TOOL_NAME.CARD_ACTIONS)
}
