import { Selection } from 'prosemirror-state'
import { useContext, useRef } from 'react'
import { keepSmallSigns } from '#question-types/registry/builder/keepSmallSigns.ts'
import { textContent, toHtml } from '#question-types/rules/plainText.ts'
import type { HtmlEditor } from '#ui-kit/rich-text/html-editor/HtmlEditor.ts'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { PromptContext } from '../detail/PromptContext.ts'
import { useLater } from './useLater.ts'

export interface OptionTextProps {
  name: string
  placeholder: string
  /** Rich text, also where the field is a plain one. */
  value: string
  /** The kind of rich-text field; without it the field is plain. */
  ckeType?: 'optionEditor' | 'mathFormulaEditor'
  /** Of a plain field; 0 is no limit. */
  maxLength?: number
  readOnly?: boolean
  onChange: (html: string) => void
}

const EDITOR_DELAY = 500

/** The text of an option. Until a rich-text field has come, a plain one stands in for it. */
export function OptionText({ name, placeholder, value, ckeType, maxLength, readOnly, onChange }: OptionTextProps) {
  const prompt = useContext(PromptContext)
  const showEditor = useLater(EDITOR_DELAY)
  const hasFocus = useRef(false)

  const takeFocus = (editor: HtmlEditor) => {
    if (!hasFocus.current) return
    editor.view.dispatch(editor.state.tr.setSelection(Selection.atEnd(editor.state.doc)))
    editor.focus()
  }

  if (ckeType && showEditor) {
    return (
      <RichTextField
        // Rows change their places, and the field stays in its own.
        forceUpdate
        editor={ckeType}
        aria-label={name}
        placeholder={placeholder}
        value={value}
        readOnly={readOnly}
        onInstanceReady={(_, editor) => takeFocus(editor)}
        onChange={({ getData }) => onChange(getData())}
        onPrompt={prompt}
      />
    )
  }

  const limit = ckeType ? undefined : maxLength || undefined
  // Typing into the stand-in would throw away what it can't show.
  const hidesText = Boolean(ckeType) && /<(?!\/?p>)/.test(value)
  return (
    <input
      // Asked as the field goes: by then it has heard of no blur.
      ref={(input) => () => {
        hasFocus.current = document.activeElement === input
      }}
      className="form-control"
      name="optionText"
      dir="auto"
      autoComplete="off"
      aria-label={name}
      placeholder={placeholder}
      maxLength={limit}
      readOnly={readOnly || hidesText}
      value={textContent(value).slice(0, limit)}
      onChange={({ target }) => onChange(toHtml(target.value))}
      onPaste={keepSmallSigns}
    />
  )
}
