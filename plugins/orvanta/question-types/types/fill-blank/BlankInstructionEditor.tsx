/*
 * Wraps the rich-text editor so that a teacher can edit a question's text and turn selected words
 * into a blank. The editor draws the blanks through EditedBlank and gives it only the entity, so
 * the selection, the faults and the press handler reach it through BlanksContext. A new blank is
 * applied to the editor's latest state and handed to the editor's own change handler.
 */
import { createContext, useContext, useRef } from 'react'
import { INSTRUCTION_TOOLS } from '#assessment/views/InstructionEditor.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { EditorPlugin, EntityViewProps } from '#ui-kit/rich-text/core/EditorPlugin.ts'
import { applyEntity, getSelectedText } from '#ui-kit/rich-text/core/entities.ts'
import { Editor } from '#ui-kit/rich-text/editor/Editor.ts'
import { BlankView } from './BlankView.tsx'

/**
 * Blanks go by their index from zero, the same number that an entity carries in its data.
 */
interface Blanks {
  selected?: number
  faulty: readonly number[]
  onBlankSelect: (index: number) => void
}

interface BlankInstructionEditorProps extends Blanks {
  content?: string
  blankCount: number
  readOnly?: boolean
  onChange: (html: string) => void
}

/**
 * EditedBlank reads this without a check, so it may only be drawn inside a BlankInstructionEditor.
 */
const BlanksContext = createContext<Blanks | undefined>(undefined)

/** The editor itself reads and writes blanks; this draws them. */
const PLUGINS: EditorPlugin[] = [{ views: { BLANK: EditedBlank } }]

/** Edits the text of a question, and turns its selected words into a blank. */
export function BlankInstructionEditor({
  content,
  blankCount,
  readOnly,
  onChange,
  ...blanks
}: BlankInstructionEditorProps) {
  const editor = useRef<Editor>(null)
  const texts = lang.assessmentQuestionFillBlank
  const handleCreate = () => {
    // The selection is part of the editor's state and not of the content prop, so it is read from
    // the editor at the moment of the press.
    const { editorState } = editor.current!.latest
    const selectedText = getSelectedText(editorState).trim()
    // Selected spaces count as nothing after the trim, so the text stays as it is and the teacher
    // gets a notice.
    if (!selectedText) return showNotice({ text: texts.selectFirst })
    // The count of blanks is the next number as long as they run from 0 without gaps: after 0, 1
    // and 2 the new one gets 3, even if it stands before them in the text.
    const blank = { type: 'BLANK', data: { selectedText, index: blankCount } }
    editor.current!.handleContentChange(applyEntity(editorState, blank), true)
  }
  return (
    <BlanksContext value={blanks}>
      {/* Blanks are numbered anew while the teacher types, so the editor takes each new text. */}
      <Editor
        ref={editor}
        updateWithForce
        alwaysShowToolbar
        plugins={PLUGINS}
        tools={INSTRUCTION_TOOLS}
        toolbarCls="instruction-editor-toolbar"
        className="ov-text-with-blanks"
        placeholder={lang.assessmentQuestionInstructions.placeholder}
        readOnly={readOnly}
        content={content}
        onChange={onChange}
      />
      {!readOnly && (
        <Button
          buttonType={1}
          wrapperCls="ovab-create-blank"
          text={texts.createBlankButtonLabel}
          action={handleCreate}
        />
      )}
    </BlanksContext>
  )
}

function EditedBlank({ entity }: EntityViewProps) {
  const { selected, faulty, onBlankSelect } = useContext(BlanksContext)!
  // The comparisons below are strict, so an index held as the text "2" would match neither the
  // selected 2 nor a faulty 2 without this.
  const index = Number(entity.data.index)
  return (
    <BlankView
      index={index}
      text={entity.text ?? ''}
      isSelected={index === selected}
      isFaulty={faulty.includes(index)}
      onBlankSelect={onBlankSelect}
    />
  )
}
