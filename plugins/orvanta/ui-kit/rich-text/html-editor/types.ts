import type { EditorState } from 'prosemirror-state'
import type { Transform } from 'prosemirror-transform'
import type { EditorProps } from 'prosemirror-view'
import type { ComponentType, ReactNode } from 'react'
import type { LegacyView } from '../../legacy/core/LegacyView.tsx'
import type { HtmlEditor } from './HtmlEditor.ts'

export interface HtmlEditorConfig {
  /** Groups of item names. */
  toolbar?: string[][]
  /** Items that are taken off the toolbar. */
  disabledTools?: string[]
  /** Names, separated by commas. */
  extraPlugins?: string
  removePlugins?: string
  /** The id of the element that shows the toolbar, for all editors that name it. */
  sharedSpaces?: { top: string }
  height?: string
  /** The least height in lines, in place of `height`: the editor grows with its text. */
  rows?: number
  resize_enabled?: boolean
  autoGrow_minHeight?: number
  maxResourceWidth?: number
  maxResourceHeight?: number
  addResourceBrowserLoader?: boolean
  /** A binding stores links without their address. */
  stripLink?: boolean
  /** "Label/family, fallback" entries, separated by semicolons. */
  font_names?: string
  font_defaultLabel?: string
  fontSize_defaultLabel?: string
  contentsLangDirection?: string
  placeholder?: string
  /** The name for screen readers. */
  label?: string
  readOnly?: boolean
}

export interface HtmlEditorEvent {
  name: string
  editor: HtmlEditor
  getData: () => string
  data?: unknown
}

/** Who shows the panels that an editor opens. */
export interface SourceComponent {
  prompt(panel: LegacyView): unknown
}

export interface HtmlCommand {
  /** A state that it gives back becomes the editor's. */
  exec(editor: HtmlEditor, value?: string): unknown
  /** For a command that is on or off. */
  isOn?(state: EditorState): boolean
  canRun?(editor: HtmlEditor): boolean
}

export interface ToolbarItem {
  label: () => string
  command: string
  iconCls?: string
  /** Words in place of an icon. */
  face?: (state: EditorState) => string
  /** What `showMenu` opens below the item. */
  Menu?: ComponentType<{ editor: HtmlEditor }>
}

export interface MenuEntry {
  label: ReactNode
  key: string
  onSelect: () => void
  isChosen?: boolean
  isCaution?: boolean
}

export interface HtmlEditorPlugin {
  name: string
  init?(editor: HtmlEditor): void
  commands?: Record<string, HtmlCommand>
  items?: Record<string, ToolbarItem>
  /** Brings the content into shape after each change, and when it is loaded. */
  fix?(content: Transform, editor: HtmlEditor): void
  viewProps?(editor: HtmlEditor): EditorProps
  /** What it offers in the menu of the selected thing. */
  contextMenu?(editor: HtmlEditor): MenuEntry[]
}
