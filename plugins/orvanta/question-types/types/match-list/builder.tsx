/*
 * Edits a matching question in three parts: the list of responses, the rows with a match for each,
 * and the switches for repeating and random order. The matches live in the question record, and
 * changes to it leave through onChange as a new question built by the row rules. Whether a
 * response may serve several rows is worked out from local state and the record together, then
 * handed to each MatchRow, which uses it when a match is set.
 */
import './match-list.css'
import { useState } from 'react'
import { MAX_OPTIONS } from '#assessment/model/Constants.ts'
import type { QuestionMetadata } from '#assessment/model/Question.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'
import { AddButton, DeleteButton, FaultNote } from '../../registry/builder/fields.tsx'
import { Switch } from '../../registry/builder/headerItems.tsx'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import { RowField } from '../../registry/builder/RowField.tsx'
import { rowLetter } from '../../registry/labels.ts'
import type { BuilderProps } from '../../registry/parts.ts'
import { OptionItem } from '../../registry/QuestionText.tsx'
import { onOneLine } from '../../rules/formulas/onOneLine.ts'
import { wantsRandomOptions } from '../../rules/kinds/choices.ts'
import {
  addRow,
  dropRepeatedMatches,
  mapRows,
  matchOf,
  removeRow,
  repeatsMatches,
  responsesOf,
  rowsOf,
  setMatch,
} from '../../rules/rows.ts'

export * from '../../registry/builder/usualParts.tsx'
export { ReadOnlyBody } from './ReadOnlyBody.tsx'

/**
 * Lower limit for responses and for rows alike: OptionList gets it as `least`, and MatchRow shows
 * its delete button only above it.
 */
const LEAST = 2

export function BuilderBody(props: BuilderProps) {
  const { questionData, onChange } = props
  const { isProtected, metadata } = questionData
  const {
    choiceListsOptions: texts,
    matchListBuilder,
    addRow: addRowText,
    addResponse,
  } = lang.assessmentQuestionMatchList
  // The response list shown belongs to the first row, but its edits go through mapRows and not
  // into that row alone, because each row's match points into the common responses by place.
  const rows = rowsOf(questionData)
  // No field of the record says so: it shows in the matches themselves.
  const [mayRepeat, setMayRepeat] = useState(repeatsMatches(questionData))
  const [isAsking, setAsking] = useState(false)
  // Matches that repeat keep the switch on whatever the state says, so the switch can't read off
  // while the record still holds repeats.
  const isRepeating = mayRepeat || repeatsMatches(questionData)
  // If matches repeat, the switch is on and pressing it can only mean turning it off, which would
  // cost matches, so the teacher is asked first and nothing changes yet. Without repeats the state
  // just flips.
  const handleRepeat = (isOn: boolean) => (repeatsMatches(questionData) ? setAsking(true) : setMayRepeat(isOn))
  // Both steps are needed: clearing only the state would leave the switch on through the repeated
  // matches, and dropping only the matches would leave it on through the state.
  const handleConfirm = () => {
    setMayRepeat(false)
    onChange(dropRepeatedMatches(questionData))
  }
  const handleRandom = (change: QuestionMetadata) => {
    // The present wish for random responses is read first and written into the metadata, because
    // the line below sets randomizeOptions to false and would otherwise lose a wish that is held
    // there. `change` is spread last so that it wins: switching the random rows keeps
    // randomOptions as it was, while switching the random responses replaces it.
    const flags = { randomOptions: wantsRandomOptions(questionData), ...change }
    onChange({ ...questionData, randomizeOptions: false, metadata: { ...metadata, ...flags } })
  }
  return (
    <>
      <fieldset className="ovab-field">
        <legend className="ovab-legend">{texts.possibleResponsesLbl}</legend>
        <OptionList
          of={props}
          owner={rows[0]}
          onEdit={(edit) => onChange(mapRows(questionData, edit))}
          least={LEAST}
          isMovable
          labelOf={(index) => String(index + 1)}
          namePattern={lang.assessmentAnswerOption.response}
          placeholder={matchListBuilder.enterChoice}
          addText={addResponse}
        />
      </fieldset>
      <fieldset className="ovab-field">
        <legend className="ovab-legend">{texts.assignResponsesLbl}</legend>
        <ol className="ovab-options">
          {rows.map((_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: ids change on saving, while the teacher may be typing
            <MatchRow key={index} of={props} index={index} isRepeating={isRepeating} />
          ))}
        </ol>
        {!isProtected && rows.length < MAX_OPTIONS && (
          <AddButton text={addRowText} onAdd={() => onChange(addRow(questionData))} />
        )}
      </fieldset>
      <fieldset className="ovab-switches">
        <legend className="ovab-legend">{texts.customizeQuestionLbl}</legend>
        <Switch label={texts.multipleMatchesLbl} checked={isRepeating} disabled={isProtected} onChange={handleRepeat} />
        <Switch
          label={texts.randomizeQuestionsLbl}
          checked={metadata?.randomActivities}
          disabled={isProtected}
          onChange={(randomActivities) => handleRandom({ randomActivities })}
        />
        <Switch
          label={texts.randomizeResponsesLbl}
          checked={wantsRandomOptions(questionData)}
          disabled={isProtected}
          onChange={(randomOptions) => handleRandom({ randomOptions })}
        />
      </fieldset>
      <ConfirmationModal
        isActive={isAsking}
        titleText={texts.oneToOneWarningTitle}
        bodyText={texts.oneToOneWarningMsg}
        onModalConfirm={handleConfirm}
        onModalExit={() => setAsking(false)}
      />
    </>
  )
}

/**
 * One row with its text field and the dropdown for its match. When responses may not repeat, a
 * missing match gets its own fault text in place of the usual one.
 */
function MatchRow({ of, index, isRepeating }: { of: BuilderProps; index: number; isRepeating: boolean }) {
  const { questionData, faults, onChange } = of
  const texts = lang.assessmentQuestionMatchList
  const rows = rowsOf(questionData)
  const name = stringFormat(lang.assessmentAnswerOption.row, rowLetter(index))
  // The id is the response's place as a string, not its record id. The first response, "Paris",
  // becomes id "0" and text "1. Paris". `text` is brought onto one line, while `optionText` keeps
  // the full content for OptionItem to draw.
  const choices = responsesOf(questionData).map(({ optionText = '' }, at) => ({
    id: String(at),
    text: `${at + 1}. ${onOneLine(optionText)}`,
    optionText: `${at + 1}. ${optionText}`,
  }))
  // Turns the id back into a place. `exclusive` is set while responses may not repeat, so that
  // setMatch knows a response may serve one row only. The dropdown's value is read from the record
  // again, and a place without a response becomes null, which leaves the placeholder.
  const handleMatch = (choice: unknown) =>
    onChange(setMatch(questionData, index, Number((choice as { id: string }).id), { exclusive: !isRepeating }))
  return (
    <li className="ovab-match-row">
      <b>{rowLetter(index)}</b>
      <RowField of={of} index={index} name={name} />
      <div className="ovab-field">
        <DropdownList
          aria-label={stringFormat(texts.matchFor, name)}
          data={choices}
          valueField="id"
          textField="text"
          itemComponent={OptionItem}
          valueComponent={OptionItem}
          placeholder={texts.matchListReadOnly.selectChoice}
          value={choices[matchOf(rows[index]!)] ?? null}
          disabled={questionData.isProtected}
          onChange={handleMatch}
        />
        <FaultNote
          faults={faults}
          codes={['noMatch']}
          row={index}
          text={isRepeating ? undefined : texts.choiceListsOptions.errors.mustChooseMatch}
        />
      </div>
      {rows.length > LEAST && !questionData.isProtected && (
        <DeleteButton name={name} onDelete={() => onChange(removeRow(questionData, index))} />
      )}
    </li>
  )
}
