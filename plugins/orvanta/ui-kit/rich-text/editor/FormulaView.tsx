/*
 * Draws one formula and, where clicks are allowed, opens a dialog to change it. The LaTeX from the
 * dialog goes through insertMath into a new editor state, which is handed up by onChange; nothing
 * is changed here directly. Once the dialog has closed, the focus returns to the surrounding text.
 */
import clsx from 'clsx'
import type { EditorState } from 'prosemirror-state'
import { type MouseEvent, useRef, useState } from 'react'
import { insertMath } from '../core/insertMath.ts'
import { FormulaDialog } from '../math/FormulaDialog.tsx'
import { MathTypesetView } from '../math/MathTypesetView.tsx'

export interface FormulaViewProps {
  /** LaTeX. */
  math?: string
  entityKey?: number
  /** A click opens the formula editor. */
  allowClick?: boolean
  editorState?: EditorState
  onChange?: (editorState: EditorState, force: boolean) => void
}

/** A typeset formula in a text. */
export function FormulaView({ math = '', entityKey, allowClick = false, editorState, onChange }: FormulaViewProps) {
  const [isOpen, setOpen] = useState(false)
  const element = useRef<HTMLSpanElement>(null)
  // In a read-only text no ancestor is editable, so nothing gets the focus. preventScroll keeps
  // the page from jumping.
  const focusText = () =>
    element.current?.closest<HTMLElement>('[contenteditable="true"]')?.focus({ preventScroll: true })
  const handleClick = (event: MouseEvent) => {
    event.preventDefault()
    setOpen(true)
  }
  // Without an editorState the LaTeX is dropped. The true is the force flag, with which an editor
  // from createEditor reports at once, even while changes wait for the blur.
  const handleInsert = (latex: string) => editorState && onChange?.(insertMath(editorState, latex, entityKey), true)
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keyboard selects it and uses the formula tool */}
      <span
        ref={element}
        role="presentation"
        className={clsx('ov-formula-view', allowClick && 'mod-clickable')}
        onMouseDown={allowClick ? (event) => event.preventDefault() : undefined}
        onClick={allowClick ? handleClick : undefined}
      >
        <MathTypesetView math={math} />
      </span>
      {isOpen && (
        <FormulaDialog content={math} onClose={() => setOpen(false)} onClosed={focusText} onInsert={handleInsert} />
      )}
    </>
  )
}
