/*
 * Picks the component that edits a question's answers, found either by the type's name or by its
 * id. An id is first turned into a name through `ACTIVITY_TYPE_MAPS` and then takes the same path
 * as a name. What comes back is a component that takes `AnswerEditorProps` or a class built on
 * `LegacyQuestionPanel`, so a caller asks `isOlderPanel` before it renders it.
 */
import type { ComponentType } from 'react'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { QuestionTypeName } from '../../model/Constants.ts'
import { LegacyQuestionPanel, WordSeedAnswerPanel } from '../older/LegacyQuestionPanel.tsx'
import type { AnswerEditorProps } from './AnswerEditorProps.ts'
import { ClozeAnswerEditor } from './ClozeAnswerEditor.tsx'
import { MathFormulaAnswerEditor, NumberAnswerEditor, ShortTextAnswerEditor } from './correctAnswerEditors.tsx'
import { LabelImageAnswerEditor } from './LabelImageAnswerEditor.tsx'
import { ChoiceListsAnswerEditor, ChoiceMatrixAnswerEditor } from './matchEditors.tsx'
import { CreativeAnswerEditor, MaxLengthWordsField } from './openAnswerEditors.tsx'
import { LikertAnswerEditor, OptionsAnswerEditor, TrueFalseAnswerEditor } from './optionEditors.tsx'

type Editor = ComponentType<AnswerEditorProps> | typeof LegacyQuestionPanel

/**
 * Being a full Record, it stops compiling when a type is added to `QuestionTypeName` without an
 * editor here.
 */
const EDITORS: Record<QuestionTypeName, Editor> = {
  CREATIVE_RESPONSE: CreativeAnswerEditor,
  LIKERT_SCALE: LikertAnswerEditor,
  LONG_TEXT: MaxLengthWordsField,
  MATH_FORMULA: MathFormulaAnswerEditor,
  MULTIPLE_CHOICE: OptionsAnswerEditor,
  NUMBER: NumberAnswerEditor,
  SHORT_TEXT: ShortTextAnswerEditor,
  SORT: OptionsAnswerEditor,
  TRUE_FALSE: TrueFalseAnswerEditor,
  WORD_SEED: WordSeedAnswerPanel,
  LABEL_AN_IMAGE: LabelImageAnswerEditor,
  CHOICE_LISTS: ChoiceListsAnswerEditor,
  CHOICE_MATRIX: ChoiceMatrixAnswerEditor,
  CLOZE: ClozeAnswerEditor,
}

/** The editor of each type's answers. */
export const QuestionEditorRegistry = {
  retrieve: (name?: QuestionTypeName): Editor | undefined => name && EDITORS[name],
  // An id that the map doesn't know ends as undefined, since `retrieve` passes a missing name
  // through.
  fromTypeId: (id = ''): Editor | undefined =>
    QuestionEditorRegistry.retrieve(ASSESSMENT_CONSTANTS.ACTIVITY_TYPE_MAPS[id]),
}

/**
 * True for subclasses alone: the base class's own prototype is no instance of it, and an arrow
 * function has no prototype at all.
 */
export function isOlderPanel(editor: Editor): editor is typeof LegacyQuestionPanel {
  return editor.prototype instanceof LegacyQuestionPanel
}
