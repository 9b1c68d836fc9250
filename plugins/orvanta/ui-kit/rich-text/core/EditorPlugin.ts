import type { EditorState, Plugin } from 'prosemirror-state'
import type { ComponentType } from 'react'

/** A thing in the line that is handled as a whole, such as a blank. */
export interface Entity {
  type: string
  data: Record<string, unknown>
  /** The words that it stands for. */
  text?: string
}

export interface EntityViewProps {
  entity: Entity
  /** Where it stands in the text; `insertMath` takes it to replace a formula. */
  entityKey: number
  editorState: EditorState
  readOnly: boolean
  /** With `force` the editor's owner is told at once, also while changes wait for the blur. */
  onChange: (editorState: EditorState, force?: boolean) => void
}

export interface EditorPlugin {
  /** Asked for every element that is read, before the editor's own rules. */
  htmlToEntity?: (element: HTMLElement) => Entity | null | undefined
  /** The stored form of the plug-in's own entities, with everything in it escaped; nothing for others. */
  entityToHTML?: (entity: Entity) => string | null | undefined
  /** Views by entity type; "FORMULA", "IMAGE" and "AUDIO" are the editor's own. They draw whenever the owner does. */
  views?: Record<string, ComponentType<EntityViewProps>>
  /** Entity types that stand in a block of their own. */
  blockEntities?: string[]
  /** Adds to what the editor shows or answers to; it can't keep a state. */
  viewPlugin?: Plugin
}
