/*
 * Edits questions whose rows are each matched with one of a shared set of responses, as choice
 * lists or as a matrix. The rows are questions of their own, with the responses as their options,
 * so `QuestionRows` edits one row at a time while `ResponseRows` repeats each edit in all of them.
 * `AnswerMatchGrid` then marks the right response of each row. All three read the same `item` and
 * send functions to `onEdit`, which work on the question they are handed and not on the one last
 * rendered.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { translateOptionOrder } from '#foundation/locale/translateOptionOrder.ts'
import { Switch } from '#question-types/registry/builder/headerItems.tsx'
import { addOption, changeOption, removeOption, swap, swapOptions } from '#question-types/rules/options.ts'
import {
  addRow,
  changeRow,
  mapRows,
  removeRow,
  responsesOf,
  rowsOf,
  setMatch,
  withRows,
} from '#question-types/rules/rows.ts'
import { MatrixTable } from '#question-types/types/choice-matrix/MatrixTable.tsx'
import type { Question, QuestionOption } from '../../model/Question.ts'
import type { FormProps } from '../detail/QuestionFormBase.tsx'
import { answerTexts } from '../texts.ts'
import { type AnswerEditorProps, isMarked } from './AnswerEditorProps.ts'
import { OptionList, pleaseEnterText } from './OptionList.tsx'
import { useFeedbackSwitch } from './optionEditors.tsx'

/**
 * Holds for rows and for responses: with two left, neither can be deleted.
 */
const LEAST = 2

/**
 * A function, so that the texts are looked up at each render and not when the module loads, when
 * `lang` may not be filled yet.
 */
const texts = () => lang.assessment.activityPanel.choiceListsOptions

export function ChoiceListsAnswerEditor(props: AnswerEditorProps) {
  const { item, onEdit } = props
  // A switch for one key of the metadata; the other keys are copied over, so turning one flag
  // leaves the other as it was.
  const flag = (name: 'randomActivities' | 'randomOptions', label: string) => (
    <Switch
      label={label}
      checked={item.metadata?.[name]}
      disabled={item.isProtected}
      onChange={(isOn) => onEdit((question) => ({ ...question, metadata: { ...question.metadata, [name]: isOn } }))}
    />
  )
  return (
    <>
      <div className="ov-bank-options">
        <h3>{texts().customizeQuestionLbl}</h3>
        <div className="ovab-switches">
          {flag('randomActivities', texts().randomizeQuestionsLbl)}
          {flag('randomOptions', texts().randomizeResponsesLbl)}
        </div>
      </div>
      <QuestionRows {...props} />
      <ResponseRows {...props} isList />
      <AnswerMatchGrid {...props} />
    </>
  )
}

export function ChoiceMatrixAnswerEditor(props: AnswerEditorProps) {
  // Without `isList` the responses are plain fields that can be reworded but not added, deleted or
  // moved.
  return (
    <>
      <QuestionRows {...props} />
      <ResponseRows {...props} />
      <AnswerMatchGrid {...props} />
    </>
  )
}

function QuestionRows({ item, invalidOptions, onEdit }: AnswerEditorProps) {
  const rows = rowsOf(item)
  // The switch starts on if at least one row already has feedback.
  const [showFeedback, feedbackSwitch] = useFeedbackSwitch(
    rows.some(({ incorrectFeedback }) => incorrectFeedback),
    answerTexts().showHideOptionFeedbackPerQuestion,
  )
  // `OptionList` knows options only, so each row is dressed as one: its instructions become the
  // option's text and its incorrect feedback the option's feedback. `toRowChange` translates the
  // edits back.
  return (
    <OptionList
      item={item}
      title={
        <div className="ov-bank-options__title">
          <h3>{texts().questionsLbl}</h3>
          {feedbackSwitch}
        </div>
      }
      rows={rows.map(({ id, instructions, incorrectFeedback, metadata }, row) => ({
        option: { id, optionText: instructions, feedback: incorrectFeedback, metadata },
        name: stringFormat(lang.assessmentQuestion.number, translateOptionOrder(row)),
        label: translateOptionOrder(row),
        ckeType: 'optionEditor',
        showFeedback,
        canDelete: rows.length > LEAST,
        validationMessage: isMarked(invalidOptions, { row }) && pleaseEnterText(),
        // The row is found by its place, so the index must be that of the list as it was rendered.
        onOptionChange: (change) => onEdit((question) => changeRow(question, row, toRowChange(change))),
        onOptionDelete: () => onEdit((question) => removeRow(question, row)),
      }))}
      addText={answerTexts().addQuestion}
      onAddOption={() => onEdit(addRow)}
      onSwap={(a, b) => onEdit((question) => withRows(question, swap(rowsOf(question), a, b)))}
    />
  )
}

/**
 * Takes over only what the change contains. A key set to undefined would overwrite the row's value
 * when merged, so it is left out: `{ feedback: 'Try again' }` gives just `{ incorrectFeedback:
 * 'Try again' }`. Text and feedback are compared with undefined, not tested for truth, so that
 * clearing a field gets through.
 */
function toRowChange({ optionText, feedback, metadata }: Partial<QuestionOption>): Partial<Question> {
  return {
    ...(optionText !== undefined && { instructions: optionText }),
    ...(feedback !== undefined && { incorrectFeedback: feedback }),
    ...(metadata && { metadata }),
  }
}

/** Every row holds its own copy of the responses. Those of a matrix are its two columns, which stay. */
function ResponseRows({ item, isList = false, onEdit }: FormProps & { isList?: boolean }) {
  // One list stands for the copies in all rows.
  const responses = responsesOf(item)
  // Applies one change to every row within a single edit. Responses are addressed by index, so all
  // rows must keep them in the same order; adding, deleting or moving one in a single row would
  // make the same index mean different responses.
  const inAllRows = (change: (row: Question) => Question) => onEdit((question) => mapRows(question, change))
  return (
    <OptionList
      item={item}
      title={<h3>{texts().possibleResponsesLbl}</h3>}
      rows={responses.map((option, index) => ({
        option,
        name: stringFormat(lang.assessmentAnswerOption.response, index + 1),
        label: String(index + 1),
        ckeType: isList ? 'optionEditor' : undefined,
        canDelete: responses.length > LEAST,
        // Rewording response 2, for instance, changes the option at index 1 in each row.
        onOptionChange: (change) => inAllRows((row) => changeOption(row, index, change)),
        onOptionDelete: isList ? () => inAllRows((row) => removeOption(row, index)) : undefined,
      }))}
      addText={isList ? answerTexts().addResponse : undefined}
      onAddOption={() => inAllRows((row) => addOption(row))}
      onSwap={isList ? (a, b) => inAllRows((row) => swapOptions(row, a, b)) : undefined}
    />
  )
}

/** Each row's one match. A response may serve several rows. */
function AnswerMatchGrid({ item, onEdit }: FormProps) {
  // Here, unlike in the response list, only the one row changes: which response is correct is what
  // the rows' copies differ in.
  const onAnswerOptionMatchChange = (row: number, response: number) =>
    onEdit((question) => setMatch(question, row, response))
  // The grid shows no texts, only the labels of the lists above: responses count from 1, and rows
  // go through the same `translateOptionOrder`. A protected question gets no `onPick`, so its
  // matches can be seen but not changed.
  return (
    <div className="ov-bank-options">
      <h3>{lang.bank.matches}</h3>
      <div className="ov-bank-matches">
        <MatrixTable
          question={item}
          renderHeading={(_, column) => column + 1}
          renderStatement={(_, row) => translateOptionOrder(row)}
          isPicked={({ correct }) => Boolean(correct)}
          onPick={item.isProtected ? undefined : onAnswerOptionMatchChange}
        />
      </div>
    </div>
  )
}
