/*
 * Builds the form for sentences whose words can be turned into gaps. The dataset has one text
 * column, and its cell shows a text area with the sentence's words as toggle buttons below. Typing
 * and toggling both end in the same change, which writes the text and its selectedWords in one go,
 * so the stored gaps have been worked out against the very sentence they are stored with.
 */
import './missingWordsForm.css'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import { DatasetTextArea } from '../../builder/fields/DatasetTextArea.tsx'
import { toTextProps } from '../../builder/fields/textCells.tsx'
import type { CellProps, DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'
import { followGaps, gapsAt, listGaps, type MissingWord, wordsOf } from './gaps.ts'

const LONGEST = ACTIVITY_CONSTANTS.GAMES.MISSING_WORDS.TEXT.CHARACTER_LIMIT.MAX

export default function MissingWordsForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const title = lang.activity.builder.templates.missingWords.sentenceColHeader
  return { columns: [{ title, type: 'text', characterLimit: LONGEST, Cell: SentenceCell }] }
}

/** The sentence, and below it its words as buttons: one that is pressed is a gap. */
function SentenceCell(cell: CellProps) {
  const { templates } = lang.activity.builder
  const { value, label, onChange } = cell
  const sentence = value.text ?? ''
  // Read through listGaps, so a stored position beyond the last word or on an empty one presses no
  // button, and drops out of the row with the next change.
  const gaps = listGaps(sentence, value.selectedWords)
  const positions = gaps.map(({ position }) => position)
  // Positions are taken before empty words are dropped, so they still agree with wordsOf: "a  sea"
  // with two blanks gives buttons for positions 0 and 2.
  const words = wordsOf(sentence).flatMap((word, position) => (word ? [{ word, position }] : []))
  // An empty list would keep an emptied row in the table.
  const change = (text: string, selected: MissingWord[]) =>
    onChange({ ...value, text, selectedWords: selected.length > 0 ? selected : undefined })
  const toggle = (position: number) => {
    // The list gets shorter only if the position was a gap, which tells a release from a press.
    // With gaps at 1 and 3, toggling 3 leaves [1], while toggling 2 gives [1, 3, 2], which gapsAt
    // brings back into the sentence's order.
    const others = positions.filter((other) => other !== position)
    change(sentence, gapsAt(sentence, others.length < positions.length ? others : [...others, position]))
  }
  return (
    <>
      <DatasetTextArea {...toTextProps(cell)} onChange={(text) => change(text, followGaps(sentence, text, gaps))} />
      {sentence.trim() && (
        <fieldset className="ov-gap-words" dir="auto" aria-label={stringFormat(templates.missingWords.gaps, label)}>
          {words.map(({ word, position }) => (
            <button
              key={position}
              type="button"
              aria-pressed={positions.includes(position)}
              onClick={() => toggle(position)}
            >
              {word}
            </button>
          ))}
        </fieldset>
      )}
    </>
  )
}
