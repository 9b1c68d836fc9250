/*
 * Wraps an editor component in a box that holds its toolbar and knows whether the focus is inside.
 * The toolbar gets the same `editorState` as the editor, and its changes leave through the same
 * `onChange`, so both stay in step through the owner. The focus state only tells the toolbar how
 * to show itself.
 */
import clsx from 'clsx'
import { Component, type ComponentType, createRef, type FocusEvent, type ReactNode, type Ref } from 'react'
import type { PluginEditorProps } from '../core/PluginEditor.tsx'
import { afterPress } from './afterPress.ts'
import { TextEditorToolbar } from './TextEditorToolbar.tsx'
import type { ToolLayout } from './ToolButton.tsx'

export interface ToolbarProps {
  tools?: ToolLayout
  toolbarCls?: string
  wrapperCls?: string
  /** Also while the editor has no focus. */
  alwaysShowToolbar?: boolean
  toolbarRows?: number
}

export interface Focusable {
  focus(): void
}

/** The editor in a frame, below its tools. */
export function withToolbar<Props extends PluginEditorProps>(Editor: ComponentType<Props>) {
  // `Props` doesn't say that the editor accepts a ref, so the cast claims it. An editor without a
  // `focus` method behind its ref would break `focus` below.
  const Inner = Editor as ComponentType<Props & { ref: Ref<Focusable> }>

  return class EditorWithToolbar extends Component<Props & ToolbarProps, { hasFocus: boolean }> {
    override state = { hasFocus: false }
    readonly editor = createRef<Focusable>()

    focus(): void {
      this.editor.current?.focus()
    }

    /** The toolbar and its dialogs count as the editor, or the keyboard could never reach them. */
    readonly handleFocusChange = ({ type, currentTarget, relatedTarget }: FocusEvent): void => {
      // React's blur bubbles, so this also runs when the focus moves within the box. From the text
      // to a tool, `relatedTarget` is that tool and the state stays true; when the focus goes
      // nowhere it is null, `contains` gives false and the state ends.
      const hasFocus = type === 'focus' || currentTarget.contains(relatedTarget)
      afterPress(() => this.setState({ hasFocus }))
    }

    override render(): ReactNode {
      const { tools = [], toolbarCls, wrapperCls, alwaysShowToolbar, toolbarRows, readOnly, editorState } = this.props
      return (
        // biome-ignore lint/a11y/noStaticElementInteractions: follows the focus of what it holds
        <div
          className={clsx('ov-element-editor', wrapperCls, readOnly && 'mod-read-only')}
          onFocus={this.handleFocusChange}
          onBlur={this.handleFocusChange}
        >
          {tools.length > 0 && !readOnly && (
            <TextEditorToolbar
              wrapperCls={toolbarCls}
              tools={tools}
              toolbarRows={toolbarRows}
              alwaysShowToolbar={alwaysShowToolbar}
              editorState={editorState}
              editorInstance={this}
              editorHasFocus={this.state.hasFocus}
              onChange={(next) => this.props.onChange?.(next)}
            />
          )}
          <Inner {...this.props} ref={this.editor} />
        </div>
      )
    }
  }
}
