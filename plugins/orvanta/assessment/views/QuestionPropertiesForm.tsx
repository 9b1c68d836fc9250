/*
 * Lets the user set subject, grades, tags and two taxonomies of a question. The form takes its
 * starting values from the question once, then lives on its own state; each field hands its new
 * value to `change`, which merges it in and reports the whole result to the parent. The taxonomy
 * pickers come as pairs, each working on one slot of a two-part tuple.
 */
import { useId, useState } from 'react'
import { FormRow } from '#ui-kit/elements/form/FormRow.tsx'
import { SubjectAndGrades, TagsField } from '#ui-kit/pickers/properties/catalogueFields.tsx'
import {
  BloomsDropDown,
  BloomsSubCategoryMultiSelect,
  DepthOfKnowledgeDropDown,
  DepthOfKnowledgeSubCategoryMultiSelect,
} from '#ui-kit/pickers/properties/propertyPickers.ts'
import type { Question, RefCode } from '../model/Question.ts'
import { chooseCategory, type TaxonomySlot, type TaxonomySlots, toTaxonomySlots } from '../questions/taxonomySlots.ts'

export interface QuestionFormData {
  subject?: RefCode
  educationLevels: RefCode[]
  tags: string
  /**
   * The order carries meaning: depth of knowledge first, Bloom's second.
   */
  taxonomyCategories: TaxonomySlots
}

export interface QuestionPropertiesFormProps {
  /** Read only at first. */
  questionData: Question
  onDataChange: (data: QuestionFormData) => unknown
}

/** Classifies a question. It edits a copy, and reports all of that after each change. */
export function QuestionPropertiesForm({ questionData, onDataChange }: QuestionPropertiesFormProps) {
  // The initializer runs on the first render only. To show another question, the parent has to
  // mount the form anew, for instance with a different `key`.
  const [data, setData] = useState<QuestionFormData>(() => ({
    subject: questionData.subject,
    educationLevels: [...(questionData.gradeLevels ?? [])],
    tags: questionData.tags ?? '',
    taxonomyCategories: toTaxonomySlots(questionData.taxonomyCategories),
  }))
  const change = (fields: Partial<QuestionFormData>) => {
    setData({ ...data, ...fields })
    // The merge is repeated because `setData` leaves `data` as it is until the next render;
    // reporting `data` here would send the values from before the change.
    onDataChange({ ...data, ...fields })
  }
  // Bloom's is drawn first but stored second. A change to one slot must put the other back in its
  // own place: a new Bloom's slot gives `[depth, slot]`, a new depth slot `[slot, blooms]`.
  const [depth, blooms] = data.taxonomyCategories
  return (
    <div className="ov-catalogue-form">
      <SubjectAndGrades
        subject={data.subject}
        grades={data.educationLevels}
        onSubjectChange={(subject) => change({ subject })}
        onGradesChange={(educationLevels) => change({ educationLevels })}
      />
      <TagsField tags={data.tags} onChange={(tags) => change({ tags })} />
      {/* Last, as a chosen category adds a field. */}
      <FormRow flexRow>
        <SlotPickers
          Category={BloomsDropDown}
          SubCategories={BloomsSubCategoryMultiSelect}
          slot={blooms}
          onSlotChange={(slot) => change({ taxonomyCategories: [depth, slot] })}
        />
        <SlotPickers
          Category={DepthOfKnowledgeDropDown}
          SubCategories={DepthOfKnowledgeSubCategoryMultiSelect}
          slot={depth}
          onSlotChange={(slot) => change({ taxonomyCategories: [slot, blooms] })}
        />
      </FormRow>
    </div>
  )
}

interface SlotPickersProps {
  Category: typeof BloomsDropDown
  SubCategories: typeof BloomsSubCategoryMultiSelect
  slot: TaxonomySlot
  disabled?: boolean
  /**
   * Receives the complete slot, not just the part that changed, so the parent can put it in place
   * of the old one.
   */
  onSlotChange: (slot: TaxonomySlot) => void
}

/** A taxonomy's category and, once there is one, its sub-categories. */
export function SlotPickers({ Category, SubCategories, slot, disabled, onSlotChange }: SlotPickersProps) {
  // The form draws this component twice, so fixed ids would clash. The sub-category field adds
  // `sub` to the same id.
  const id = useId()
  return (
    <div className="ov-catalogue-form">
      <Category
        id={id}
        wrapperCls="question-properties__depth-of-knowledge"
        disabled={disabled}
        selectedItem={slot.taxonomyCategoryId}
        onChange={(category) => onSlotChange(chooseCategory(slot, (category as RefCode).id))}
      />
      {slot.taxonomyCategoryId && (
        <SubCategories
          id={`${id}sub`}
          disabled={disabled}
          taxonomyCategoryId={slot.taxonomyCategoryId}
          value={slot.taxonomyCategorySubCategories}
          onChange={(chosen) => onSlotChange({ ...slot, taxonomyCategorySubCategories: chosen as RefCode[] })}
        />
      )}
    </div>
  )
}
