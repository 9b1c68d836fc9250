/*
 * Edits a question about places on a picture. The same rows appear twice, as markers on the
 * picture and as groups of answers below it, and the selected index ties the two together. The
 * markers show only once the question has a picture. A protected question offers no choice of
 * picture, no dragging and no new markers.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AddButton } from '#question-types/registry/builder/fields.tsx'
import { imageOf, moveMarker, withImage } from '#question-types/rules/markers.ts'
import { rowsOf } from '#question-types/rules/rows.ts'
import { LabelImageMarker } from '#question-types/types/label-image/LabelImageMarker.tsx'
import { MAX_OPTIONS } from '../../model/Constants.ts'
import { answerTexts } from '../texts.ts'
import type { AnswerEditorProps } from './AnswerEditorProps.ts'
import { ChooseImageButton } from './ChooseImageButton.tsx'
import { useFeedbackSwitch } from './optionEditors.tsx'
import { SlotGroups, SlotKindField } from './slotEditors.tsx'
import { addSlot } from './slotEdits.ts'

/** The picture, its markers, and what is right at each. */
export function LabelImageAnswerEditor(props: AnswerEditorProps) {
  const { item, invalidOptions, onEdit } = props
  const slots = rowsOf(item)
  // An index into slots, not an id. It stays undefined until a marker is selected.
  const [selected, select] = useState<number>()
  // The hook is told whether a slot already has feedback for wrong answers, and its result decides
  // whether the groups show their feedback fields.
  const [showFeedback, feedbackSwitch] = useFeedbackSwitch(
    slots.some(({ incorrectFeedback }) => incorrectFeedback),
    answerTexts().showHideOptionFeedbackPerAnswer,
  )
  const { marker, moveHint } = lang.assessmentQuestionLabelImage
  // For the faulty markers, marks without a row are left out but row 0 is kept: rows 0, undefined
  // and 2 become 0 and 2. The button for adding goes away once there are MAX_OPTIONS slots.
  return (
    <>
      <SlotKindField key={item.id} item={item} onEdit={onEdit} />
      {!item.isProtected && <ChooseImageButton onChoose={(url) => onEdit((question) => withImage(question, url))} />}
      {imageOf(item) && (
        <div className="ov-bank-options image-container">
          <LabelImageMarker
            backgroundImage={item.metadata?.styles?.backgroundImage}
            activities={slots}
            selectedMarkerIdx={selected}
            faulty={invalidOptions.flatMap(({ row }) => row ?? [])}
            markersCanDrag={!item.isProtected}
            onMarkerSelect={select}
            onMarkerDrop={(index, spot) => onEdit((question) => moveMarker(question, index, spot))}
          />
          {!item.isProtected && <p className="help-block">{moveHint}</p>}
        </div>
      )}
      {feedbackSwitch}
      <SlotGroups {...props} namePattern={marker} showFeedback={showFeedback} selected={selected} />
      {slots.length < MAX_OPTIONS && !item.isProtected && (
        <AddButton text={lang.assessment.activityPanel.labelAnImage.addMarker} onAdd={() => onEdit(addSlot)} />
      )}
    </>
  )
}
