/*
 * Draws a layout of tools, nested groups included, and gives each tool the current editor state. A
 * tool answers with a new state, which passes through handleToolAction to the owner. The bar stays
 * in the page when it isn't needed and is only hidden.
 */
import './editor.css'
import clsx from 'clsx'
import type { EditorState } from 'prosemirror-state'
import { memo, type ReactNode } from 'react'
import type { Tool, ToolLayout } from './ToolButton.tsx'

export interface TextEditorToolbarProps {
  tools?: ToolLayout
  editorState: EditorState
  onChange: (editorState: EditorState) => void
  editorHasFocus?: boolean
  /** Gets the focus back when a tool has acted. */
  editorInstance?: { focus(): void } | null
  alwaysShowToolbar?: boolean
  readOnly?: boolean
  disabled?: boolean
  wrapperCls?: string
  toolbarRows?: number
}

export const TextEditorToolbar = memo(function TextEditorToolbar({
  tools = [],
  editorState,
  onChange,
  editorHasFocus,
  editorInstance,
  alwaysShowToolbar,
  readOnly,
  disabled,
  wrapperCls,
  toolbarRows = 1,
}: TextEditorToolbarProps) {
  const handleToolAction = (next: EditorState) => {
    // Comes before onChange, so that an editor whose changes wait for the blur already counts as
    // focused when the new state arrives.
    editorInstance?.focus()
    onChange(next)
  }
  const draw = (entry: Tool | ToolLayout, position: number): ReactNode => {
    if (isGroup(entry)) {
      return (
        <div key={position} className="toolbar-group">
          {entry.map(draw)}
        </div>
      )
    }
    // JSX takes a lower-case name for an HTML tag, hence the capital.
    const Entry = entry
    return (
      <Entry key={position} editorState={editorState} disabled={disabled || readOnly} onChange={handleToolAction} />
    )
  }
  return (
    <div
      className={clsx(wrapperCls, 'text-editor-toolbar', toolbarRows && `mod-rows-${toolbarRows}`)}
      hidden={readOnly || !(alwaysShowToolbar || editorHasFocus)}
    >
      {tools.map(draw)}
    </div>
  )
})

const isGroup = (entry: Tool | ToolLayout): entry is ToolLayout => Array.isArray(entry)
