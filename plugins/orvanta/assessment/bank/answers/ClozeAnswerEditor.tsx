/*
 * Edits a text with blanks together with the question's rows, which are matched to the blanks by
 * id. Typing leads from the editor through withClozeText to new rows; a new order of rows goes
 * back to the editor as an event on the document. SlotGroups below the text edits the answers in
 * those same rows. The edits made here are functions handed to onEdit, so they start from the
 * question they are given and not from the one last drawn.
 */
import { useContext, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Switch } from '#question-types/registry/builder/headerItems.tsx'
import { clozeIdOf, withClozeText } from '#question-types/rules/blankInputs.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import { markSlot, slotKindOf, slotType } from '#question-types/rules/slots.ts'
import type { HtmlEditor } from '#ui-kit/rich-text/html-editor/HtmlEditor.ts'
import { newPrompt, PROMPT_ANSWER_CHANGE, readPrompts } from '#ui-kit/rich-text/html-editor/plugins/cloze.ts'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import type { Question } from '../../model/Question.ts'
import { PromptContext } from '../detail/PromptContext.ts'
import type { AnswerEditorProps } from './AnswerEditorProps.ts'
import { SlotGroups, SlotKindField } from './slotEditors.tsx'

/** The text with its blanks, and what is right in each. */
export function ClozeAnswerEditor(props: AnswerEditorProps) {
  const { item, onEdit } = props
  const prompt = useContext(PromptContext)
  const { cloze, choiceListsOptions } = lang.assessment.activityPanel
  /** Undoing or pasting brings a blank back with its answers. */
  const [known] = useState(() => new Map<string, Question>())
  // The ids are joined to a string so that the effect compares them by value. Fresh rows in the
  // same order leave it alone, while a change from 'a,b' to 'b,a' runs it.
  const order = rowsOf(item).map(clozeIdOf).join()

  // The text numbers its blanks as the list below it does.
  useEffect(() => {
    // One entry for each id, in the order of the rows, each with an empty text.
    const detail = Object.fromEntries(order.split(',').map((id) => [id, newPrompt(id, '')]))
    document.dispatchEvent(new CustomEvent(PROMPT_ANSWER_CHANGE, { detail }))
  }, [order])

  const handleClozeTextChange = (editor: HtmlEditor) => {
    const promptMap = readPrompts(editor)
    onEdit((question) => {
      const kind = slotKindOf(question)
      // Has to come before the new rows are made: a blank that this edit removes is still among
      // the old ones, and this is the last chance to keep its answers.
      for (const slot of rowsOf(question)) known.set(clozeIdOf(slot), slot)
      return withClozeText(question, editor.getData(), (id) => {
        const slot = known.get(id)
        // The kind may have been switched since the blank was remembered, so the row keeps its
        // answers but takes the kind that the question has now.
        if (slot) return { ...markSlot(slot, kind), activityType: slotType(kind) }
        // A blank not met before starts with the text of its first option in the editor, or with
        // an empty one.
        return promptMap[id]?.activityOptions[0]?.optionText ?? ''
      })
    })
  }

  // The key makes a new SlotKindField for each question, so nothing it holds passes from one to
  // the next. The switch for shuffling is offered only while the blanks are filled by drag and
  // drop.
  return (
    <>
      <SlotKindField key={item.id} item={item} onEdit={onEdit} />
      <div className="ov-bank-options ov-bank-text">
        <p className="help-block">{stringFormat(cloze.answerOptionsHelperLbl, lang.elementEditor.htmlTools.Cloze)}</p>
        <RichTextField
          forceUpdate
          name="clozeEditor"
          editor="clozeEditor"
          aria-label={lang.bank.clozeText}
          value={item.metadata?.clozeText}
          readOnly={item.isProtected}
          onChange={(_, editor) => handleClozeTextChange(editor)}
          onPrompt={prompt}
        />
      </div>
      {slotKindOf(item) === 'DRAG_AND_DROP' && (
        <div className="ov-bank-options">
          <h3>{choiceListsOptions.customizeQuestionLbl}</h3>
          <Switch
            label={choiceListsOptions.randomizeResponsesLbl}
            checked={item.randomizeOptions}
            disabled={item.isProtected}
            onChange={(randomizeOptions) => onEdit((question) => ({ ...question, randomizeOptions }))}
          />
        </div>
      )}
      <SlotGroups {...props} namePattern={lang.bank.prompt} />
    </>
  )
}
