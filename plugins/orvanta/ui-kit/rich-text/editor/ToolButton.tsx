import clsx from 'clsx'
import type { EditorState } from 'prosemirror-state'
import type { ComponentType, MouseEvent, Ref } from 'react'

/** What a toolbar gives each of its tools. */
export interface ToolProps {
  editorState: EditorState
  onChange: (editorState: EditorState) => void
  disabled?: boolean
}

export type Tool = ComponentType<ToolProps>

/** Tools, and groups of them. */
export type ToolLayout = readonly (Tool | ToolLayout)[]

export interface ToolLook {
  tooltip?: string
  /** The tooltip, unless one is given. */
  buttonText?: string
  iconCls?: string
  wrapperCls?: string
  disabled?: boolean
  /** A quick second press counts too, as for undo. */
  repeats?: boolean
}

interface ToolButtonProps extends ToolLook {
  ref?: Ref<HTMLButtonElement>
  /** For a tool that is on or off. */
  selected?: boolean
  /** For a tool with a menu. */
  expanded?: boolean
  /** The current choice, shown in place of an icon. */
  words?: string
  onPress: () => void
}

/** Pressing it leaves the focus, and with it the selection, in the text. */
export function ToolButton(props: ToolButtonProps) {
  const { ref, tooltip, buttonText, iconCls, wrapperCls, disabled, repeats, selected, expanded, words, onPress } = props
  const handleClick = (event: MouseEvent) => {
    event.preventDefault()
    onPress()
  }
  return (
    <button
      ref={ref}
      type="button"
      className={clsx(wrapperCls, iconCls, 'tool-item ov-button button-secondary', selected && 'selected')}
      title={tooltip || buttonText}
      aria-label={[...new Set([tooltip || buttonText, words])].filter(Boolean).join(': ')}
      aria-pressed={selected}
      aria-expanded={expanded}
      data-tt="tooltip"
      disabled={Boolean(disabled)}
      data-repeats={repeats}
      onMouseDown={(event) => event.preventDefault()}
      onClick={handleClick}
    >
      {words && <span className="ov-cut">{words}</span>}
      {words && <span className="p-icon-caret-down" />}
    </button>
  )
}
