import type { ClipboardEvent } from 'react'
import { cleanPaste } from '#ui-kit/rich-text/core/cleanPaste.ts'
import { convertToHTML } from '#ui-kit/rich-text/core/convertToHTML.ts'
import { createEditorState } from '#ui-kit/rich-text/core/createEditorState.ts'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'

/** A field without styles would make 10−3 of a pasted 10⁻³. All else is pasted as ever. */
export function keepSmallSigns(event: ClipboardEvent<HTMLInputElement>): void {
  const html = event.clipboardData.getData('text/html')
  if (!/<su[bp]\b|vertical-align: *su/i.test(html)) return
  event.preventDefault()
  // The only way to write into a field that can be undone.
  document.execCommand('insertText', false, onOneLine(convertToHTML(createEditorState(cleanPaste(html)))))
}
