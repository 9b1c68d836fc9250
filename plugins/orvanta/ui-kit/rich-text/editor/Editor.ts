import './editor.css'
import type { ComponentProps } from 'react'
import { PluginEditor } from '../core/PluginEditor.tsx'
import { createEditor } from './createEditor.tsx'
import { withToolbar } from './withToolbar.tsx'

/** Edits, or with `readOnly` shows, a short formatted text that its owner keeps as HTML. */
export const Editor = createEditor(withToolbar(PluginEditor))

export type Editor = InstanceType<typeof Editor>
export type RichTextEditorProps = ComponentProps<typeof Editor>
