/*
 * Joins the text editor and the slot editor for a question with blanks, and draws its read-only
 * view. A blank in the text and its slot, a row of the question, share an index. After a change of
 * text, withBlanksOf brings the rows in line, the selection is moved to fit, and only then does
 * the question go to onChange. Slots that drop out are remembered while the builder stays mounted.
 */
import { useRef } from 'react'
import type { Question } from '#assessment/model/Question.ts'
import { AttachedPicture } from '#assessment/views/AttachedPicture.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { FaultNote } from '../../registry/builder/fields.tsx'
import { getOptionPrefix } from '../../registry/labels.ts'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { shownQuestion, tellsKey } from '../../registry/read-only/onPaper.ts'
import { withBlankSpans, withBlanksOf } from '../../rules/blanks.ts'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { optionsOf } from '../../rules/options.ts'
import { rowsOf } from '../../rules/rows.ts'
import { slotKindOf } from '../../rules/slots.ts'
import { ReadOnlySlots } from '../slots/ReadOnlySlots.tsx'
import { SlotEditor, SlotKindItem } from '../slots/SlotEditor.tsx'
import { useSelectedSlot } from '../slots/useSelectedSlot.ts'
import { BlankInstructionEditor } from './BlankInstructionEditor.tsx'
import { BlankView } from './BlankView.tsx'
import { TextWithBlanks } from './TextWithBlanks.tsx'

export * from '../../registry/builder/usualParts.tsx'

export const BuilderHeader = createABQuestionHeader((props) => <SlotKindItem {...props} labelOnly />)

/**
 * The bodies draw the text themselves, so there is no separate text part. A local export also wins
 * over one of the same name from the "export *" above.
 */
export const BuilderText = null
export const ReadOnlyText = null

export function BuilderBody(props: BuilderProps) {
  const { questionData, faults, onChange } = props
  const { isProtected, metadata } = questionData
  const { selected, select, faulty } = useSelectedSlot(props)
  const slots = rowsOf(questionData)
  // Slots whose blanks have left the text, handed to withBlanksOf at the next change. A ref is
  // enough, as nothing drawn depends on them, but the list is lost when the component unmounts.
  const removed = useRef<Question[]>([])
  const handleTextDidChange = (html: string) => {
    const changed = withBlanksOf(questionData, html, removed.current)
    const ids = rowsOf(changed).map(({ id }) => id)
    // Puts the former slots with those removed earlier and drops the ones in the changed question.
    // From slots a, b and c, a text that keeps a and c leaves b in the list; once b is back among
    // the ids, it leaves the list again.
    removed.current = [...removed.current, ...slots].filter(({ id }) => !ids.includes(id))
    // Looks for an id that wasn't among the slots before this change. A slot that returns from the
    // removed ones counts as added too, and gets selected.
    const added = ids.findIndex((id) => slots.every((slot) => slot.id !== id))
    // With nothing added, the selection follows its slot by id and not by number. If b is selected
    // at 1 and a before it is deleted, b is now at 0 and so is the selection; if b itself is gone,
    // the selection is cleared.
    const place = added < 0 ? ids.indexOf(slots[selected ?? -1]?.id ?? '') : added
    select(place < 0 ? undefined : place)
    onChange(changed)
  }
  const handleRemovePicture = () => onChange({ ...questionData, metadata: { ...metadata, resourceUrl: undefined } })
  // The slot editor is keyed by the selected index, so choosing another blank mounts a fresh one
  // and no state carries over from the last.
  return (
    <>
      <div className="question-container ovab-field">
        <BlankInstructionEditor
          content={withBlankSpans(questionData).instructions}
          blankCount={slots.length}
          readOnly={isProtected}
          selected={selected}
          faulty={faulty}
          onBlankSelect={select}
          onChange={handleTextDidChange}
        />
        <FaultNote faults={faults} codes={['noText', 'noBlank']} />
      </div>
      {metadata?.resourceUrl && (
        <AttachedPicture url={metadata.resourceUrl} onRemove={isProtected ? undefined : handleRemovePicture} />
      )}
      {selected !== undefined && (
        <SlotEditor
          key={selected}
          of={props}
          index={selected}
          isBlank
          name={stringFormat(lang.assessmentQuestionFillBlank.blank, getOptionPrefix(selected))}
        />
      )}
    </>
  )
}

export function ReadOnlyBody(props: ReadOnlyProps) {
  // The text, the keys and the slots below must all come from this one question, since they are
  // matched by index.
  const question = withBlankSpans(shownQuestion(props))
  // The words of the first correct option, or undefined where a slot has none. They reach the
  // blank only when tellsKey allows it; otherwise it shows its letter alone.
  const keyOf = (index: number) => optionsOf(rowsOf(question)[index]).find(({ correct }) => correct)?.optionText
  const drawsLines = props.showAnswerable && slotKindOf(question) === 'DRAG_AND_DROP'
  return (
    <>
      <TextWithBlanks
        html={question.instructions}
        renderBlank={(index) => <BlankView index={index} text={tellsKey(props) ? onOneLine(keyOf(index)) : ''} />}
      />
      <QuestionText question={{ metadata: question.metadata }} />
      {drawsLines && <p className="ov-muted ov-small">{lang.assessmentQuestionFillBlank.dndPrintInstructions}</p>}
      <ReadOnlySlots question={question} flags={props} labelOf={getOptionPrefix} />
    </>
  )
}
