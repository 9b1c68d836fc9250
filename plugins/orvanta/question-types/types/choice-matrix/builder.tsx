/*
 * Supplies the builder's body and the read-only body of the matrix question, both drawn by
 * MatrixTable. A change to a heading, a pick or the number of rows makes a new question out of
 * questionData through the row helpers and hands it to onChange, so nothing is stored here. A
 * protected question has read-only headings and no means to pick, delete or add.
 */
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AddButton, DeleteButton, FaultNote } from '../../registry/builder/fields.tsx'
import { RowField } from '../../registry/builder/RowField.tsx'
import { OptionEditor } from '../../registry/editors.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { OptionText } from '../../registry/QuestionText.tsx'
import { shownQuestion, tellsKey } from '../../registry/read-only/onPaper.ts'
import { changeOption } from '../../rules/options.ts'
import { addRow, mapRows, removeRow, rowsOf, setMatch } from '../../rules/rows.ts'
import { MatrixTable } from './MatrixTable.tsx'

export * from '../../registry/builder/usualParts.tsx'

/**
 * Compared with a row's place, not with how many rows there are: of three rows only the third, at
 * index 2, has a delete button.
 */
const KEPT_ROWS = 2

export function BuilderBody(props: BuilderProps) {
  const { questionData, faults, onChange } = props
  const { isProtected } = questionData
  const texts = lang.assessmentQuestionChoiceMatrix
  const nameOf = (index: number) => stringFormat(lang.assessmentAnswerOption.row, index + 1)
  // Gives false for the first rows, which React draws as nothing, so their last cell is there but
  // empty.
  const renderEnd = (index: number) =>
    index >= KEPT_ROWS && (
      <DeleteButton name={nameOf(index)} onDelete={() => onChange(removeRow(questionData, index))} />
    )
  // A column's text belongs to an option of each row, so typing in a heading changes the option at
  // that column in the rows together; changing one row alone would leave them at odds. Faults
  // follow the same split: a missing text is looked up by column, a missing key by row.
  return (
    <>
      <MatrixTable
        question={questionData}
        className="mod-edit"
        renderHeading={(heading, column) => (
          <div className="ovab-field">
            <OptionEditor
              aria-label={stringFormat(lang.assessmentAnswerOption.column, column + 1)}
              placeholder={texts.enterChoice}
              readOnly={isProtected}
              content={heading.optionText}
              onChange={(optionText) =>
                onChange(mapRows(questionData, (row) => changeOption(row, column, { optionText })))
              }
            />
            <FaultNote faults={faults} codes={['noText']} option={column} />
          </div>
        )}
        renderStatement={(_, index) => (
          <RowField of={props} index={index} name={nameOf(index)}>
            <FaultNote faults={faults} codes={['noKey']} row={index} />
          </RowField>
        )}
        renderEnd={isProtected ? undefined : renderEnd}
        isPicked={({ correct }) => Boolean(correct)}
        onPick={isProtected ? undefined : (row, column) => onChange(setMatch(questionData, row, column))}
      />
      {!isProtected && (
        <AddButton
          text={texts.addOption}
          disabled={rowsOf(questionData).length >= MAX_OPTIONS}
          onAdd={() => onChange(addRow(questionData))}
        />
      )}
    </>
  )
}

/**
 * Without onPick the radio buttons are disabled, and the key is marked only when tellsKey allows
 * it. OptionText takes an option, so a statement is handed over in that shape, with its
 * instructions as the optionText.
 */
export function ReadOnlyBody(props: ReadOnlyProps) {
  const { enterOption } = lang.assessmentQuestionChoiceMatrix
  return (
    <MatrixTable
      question={shownQuestion(props)}
      className="mod-key"
      renderStatement={({ id, instructions }) => (
        <OptionText option={{ id, optionText: instructions }} placeholder={enterOption} />
      )}
      isPicked={({ correct }) => tellsKey(props) && Boolean(correct)}
    />
  )
}
