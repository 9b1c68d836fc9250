/*
 * Edits and prints a question whose slots are markers on a picture. Without a picture the editor
 * offers only a drop zone and an attach button; with one it shows the markers, their actions and
 * an editor for the selected slot. Each handler derives a changed question from the current props
 * and passes it to onChange, so the question itself isn't kept here. The selection is an index
 * into the row list and has to be moved along whenever markers are added or deleted.
 */
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import { AttachPictureButton } from '#assessment/views/AttachPictureButton.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { FaultNote, QuestionArea } from '../../registry/builder/fields.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { shownQuestion } from '../../registry/read-only/onPaper.ts'
import { AnswerSpace } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { addMarker, imageOf, moveMarker, type Spot, withImage } from '../../rules/markers.ts'
import { without } from '../../rules/options.ts'
import { rowsOf } from '../../rules/rows.ts'
import { slotKindOf, withSlots } from '../../rules/slots.ts'
import { ReadOnlySlots } from '../slots/ReadOnlySlots.tsx'
import { SlotEditor, SlotKindItem } from '../slots/SlotEditor.tsx'
import { useSelectedSlot } from '../slots/useSelectedSlot.ts'
import { LabelImageMarker } from './LabelImageMarker.tsx'
import { PictureDrop } from './PictureDrop.tsx'

export * from '../../registry/builder/usualParts.tsx'

export const BuilderHeader = createABQuestionHeader(SlotKindItem)

/**
 * Attachments in the question text are allowed only if the record already has a resourceUrl; an
 * empty one counts as none.
 */
export const BuilderText = (props: BuilderProps) => (
  <QuestionArea {...props} allowAttachments={Boolean(props.questionData.metadata?.resourceUrl)} />
)

export function BuilderBody(props: BuilderProps) {
  const { questionData, faults, isLocalApp, onChange } = props
  const { isProtected, metadata } = questionData
  const texts = lang.assessmentQuestionLabelImage
  const slots = rowsOf(questionData)
  // With no selection the first slot counts as selected. SlotEditor takes this index as its key,
  // so choosing another marker mounts a fresh editor and local state of the former slot isn't
  // carried over.
  const { selected = 0, select, faulty } = useSelectedSlot(props)
  const hasImage = Boolean(imageOf(questionData))
  // Serves dropped, first and replacing pictures alike. A question without slots gets its first
  // marker in the same change, so that there is something to edit at once; one that has slots gets
  // the new picture alone. Both steps go into a single onChange, as a second call would start
  // again from the old questionData.
  const handleImage = (url: string) => {
    const changed = withImage(questionData, url)
    onChange(slots.length > 0 ? changed : addMarker(changed))
  }
  const handleAdd = () => {
    onChange(addMarker(questionData))
    // `slots` still is the list from before the change, so its length is the place after the last
    // old marker: with three slots, index 3 is selected.
    select(slots.length)
  }
  const handleDelete = () => {
    onChange(withSlots(questionData, without(slots, selected)))
    // Steps back to the marker before the deleted one: deleting index 2 selects 1, and deleting
    // index 0 stays at 0. The delete button is disabled at one slot, so an index to select
    // remains.
    select(Math.max(0, selected - 1))
  }
  // Dragging a marker also selects it, so the slot editor below follows the marker that was just
  // moved.
  const handleMove = (index: number, spot: Spot) => {
    onChange(moveMarker(questionData, index, spot))
    select(index)
  }
  // Shared by the attach and the replace button. It unwraps the url from what the button reports,
  // so that both end in the same handler as a drop.
  const attaching = { isLocalApp, tooltip: '', onAttach: ({ url }: { url: string }) => handleImage(url) }
  return (
    <>
      <PictureDrop disabled={isProtected} isLocalApp={isLocalApp} onAttach={handleImage}>
        {hasImage ? (
          <LabelImageMarker
            backgroundImage={metadata?.styles?.backgroundImage}
            activities={slots}
            selectedMarkerIdx={selected}
            faulty={faulty}
            markersCanDrag={!isProtected}
            onMarkerSelect={select}
            onMarkerDrop={handleMove}
          />
        ) : (
          <div className="ov-label-image mod-empty">
            <span className="p-icon-photo" aria-hidden="true" />
            <AttachPictureButton
              {...attaching}
              buttonType={1}
              icon=""
              text={texts.attachImageButtonLabel}
              disabled={isProtected}
            />
            <span className="ov-muted">{texts.dragImageToAttach}</span>
          </div>
        )}
      </PictureDrop>
      <FaultNote faults={faults} codes={['noImage', 'noMarker']} />
      {hasImage && !isProtected && (
        <>
          <p className="ov-muted ov-small">{texts.moveHint}</p>
          <div className="ovab-label-image-actions ov-buttons">
            <Button
              buttonType={1}
              icon="p-icon-plus"
              text={texts.actions.addMarker}
              disabled={slots.length >= MAX_OPTIONS}
              repeats
              action={handleAdd}
            />
            <Button
              icon="p-icon-times"
              text={texts.actions.deleteMarker}
              disabled={slots.length <= 1}
              action={handleDelete}
            />
            <AttachPictureButton
              {...attaching}
              buttonType={2}
              icon="p-icon-refresh"
              text={texts.actions.replaceImage}
            />
          </div>
        </>
      )}
      {hasImage && (
        <SlotEditor key={selected} of={props} index={selected} name={stringFormat(texts.marker, selected + 1)} />
      )}
    </>
  )
}

/**
 * Prints the numbered picture and, under it, the slots with the same numbers, counted from 1.
 */
export function ReadOnlyBody(props: ReadOnlyProps) {
  const question = shownQuestion(props)
  const { answerPlaceholder, emptyDropdownOptionTxt } = lang.assessmentQuestionLabelImage
  const placeholders = { SHORT_TEXT: answerPlaceholder, DROPDOWN: emptyDropdownOptionTxt, DRAG_AND_DROP: '' }
  // The filler inside an empty slot depends on the slot kind and appears only if
  // showAnswerPlaceholder is set; for drag and drop it is an empty string, so the space stays
  // blank either way.
  const space = <AnswerSpace>{props.showAnswerPlaceholder && placeholders[slotKindOf(question)]}</AnswerSpace>
  return (
    <>
      <LabelImageMarker
        readOnly
        backgroundImage={question.metadata?.styles?.backgroundImage}
        activities={rowsOf(question)}
      />
      <ReadOnlySlots question={question} flags={props} labelOf={(index) => String(index + 1)} space={space} />
    </>
  )
}
