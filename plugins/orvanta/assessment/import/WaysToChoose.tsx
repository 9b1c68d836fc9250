/*
 * Offers three ways to choose many questions, with number fields for the way that is active. It
 * keeps no state: the parent passes the current choice in, and each press or changed number hands
 * back a complete new one. All and range work on the questions shown, while random needs only a
 * count.
 */
import { lang } from '#foundation/locale/lang.ts'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import type { Question } from '../model/Question.ts'
import { type Choice, chooseRange, NOTHING } from './Choice.ts'

interface WaysToChooseProps {
  /** What the filter leaves; a random draw is from all. */
  shown: Question[]
  /**
   * The upper limit of the random count, whatever the filter hides.
   */
  total: number
  choice: Choice
  onChoose: (choice: Choice) => void
}

/** Chooses many questions at once. A second press on a way gives it up. */
export function WaysToChoose({ shown, total, choice, onChoose }: WaysToChooseProps) {
  const texts = lang.assessmentImport.modal
  // What each way starts with. A range begins as the whole list, so 12 shown questions give 1 to
  // 12, and an empty list gives 1 to 1.
  const ways: [string, Choice][] = [
    [texts.allQuestions, { way: 'all', questions: shown }],
    [texts.questionRange, chooseRange(shown, 1, Math.max(1, shown.length))],
    [texts.randomizeQuestions, { way: 'random', count: 1 }],
  ]
  // The maximum is held at 1 or more, so that it can't fall below the minimum when there are no
  // questions.
  const field = (label: string, value: number, max: number, toChoice: (value: number) => Choice) => (
    <div className="ab-import__number ov-row mod-tight">
      <span aria-hidden>{label}</span>
      <NumberInput
        aria-label={label}
        min={1}
        max={Math.max(1, max)}
        value={value}
        onChange={(next) => onChoose(toChoice(next))}
      />
    </div>
  )
  // Either end of the range pushes the other along, so that it never runs backwards: from 3 to 5,
  // a new start of 8 asks for 8 to 8, and a new end of 2 asks for 2 to 2. Buttons compare only the
  // way, so one stays pressed while its numbers change.
  return (
    <div className="ab-import__ways">
      <div className="ov-segmented">
        {ways.map(([text, start]) => (
          <button
            key={start.way}
            type="button"
            aria-pressed={start.way === choice.way}
            onClick={() => onChoose(start.way === choice.way ? NOTHING : start)}
          >
            {text}
          </button>
        ))}
      </div>
      {choice.way === 'range' && (
        <>
          {field(texts.from, choice.from, shown.length, (from) => chooseRange(shown, from, Math.max(from, choice.to)))}
          {field(texts.to, choice.to, shown.length, (to) => chooseRange(shown, Math.min(choice.from, to), to))}
        </>
      )}
      {choice.way === 'random' && field(texts.count, choice.count, total, (count) => ({ ...choice, count }))}
    </div>
  )
}
