/*
 * Draws the buttons with which a learner acts on a question. The props decide which are there and
 * which can be pressed, and a click only hands the action's name to `onActionDidClick`, so all
 * that follows is up to the caller. The toolbar observes `comingEdits`, since an edit on its way
 * changes the submit button. `ACTIONS` is attached to the exported component, so callers can
 * compare names without a second import.
 */
import { PageMark } from '#foundation/components/PageMark.tsx'
import '../questions.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { comingEdits } from '#lesson/editing/comingEdits.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

const ACTIONS = namesOf('SUBMIT', 'NAVIGATE', 'FLAG', 'SKIP', 'NEXT', 'FINISH', 'EXIT')

export type QuestionAction = keyof typeof ACTIONS

/**
 * Gives the ending of the props' names: 'SUBMIT' becomes 'Submit', and so `showSubmit` and
 * `disableSubmit`. Another action would get its props this way, but not its button.
 */
type Name = Capitalize<Lowercase<QuestionAction>>

export interface LearnerQuestionToolbarProps
  extends Partial<Record<`show${Name}` | `disable${Exclude<Name, 'Finish' | 'Exit'>}`, boolean>> {
  /**
   * Picks the text and look of the flag button. A click doesn't turn it over here: the caller has
   * to pass the new value.
   */
  questionFlagged?: boolean
  /**
   * Changes only the text of the next button. Its click still reports 'NEXT', not 'FINISH'.
   */
  nextFinishes?: boolean
  modifierCls?: string
  onActionDidClick?: (action: QuestionAction) => unknown
}

const Toolbar = observer(function LearnerQuestionToolbar(props: LearnerQuestionToolbarProps) {
  // These defaults replace a missing value, so a caller has to pass `false` to make a button
  // usable.
  const { disableNavigate = true, disableFlag = true, disableSkip = true, disableNext = true } = props
  const { disableSubmit = true, questionFlagged, modifierCls, onActionDidClick } = props
  const { buttons } = lang.assessmentlearner
  // Outranks `disableSubmit`: while an edit is coming, the submit button stays disabled even if
  // that is false, or the answer could go without its photo.
  const { isComing } = comingEdits
  const { flagBtn1, flagBtn2, addingPhoto } = lang.learner.questions.toolbar
  // With nothing to submit, the way on is the main button.
  const others: unknown[] = [ACTIONS.NAVIGATE, ACTIONS.FLAG, ACTIONS.SKIP, props.showSubmit && ACTIONS.NEXT]
  // Type 1 is the main look. With `showSubmit`, SUBMIT gets 1 and NEXT gets 2; without it NEXT
  // gets 1. FINISH and EXIT are not among the others and get 1 as well.
  const button = (action: QuestionAction, text: string, disabled: boolean, icon?: string) => (
    <Button
      buttonType={others.includes(action) ? 2 : 1}
      wrapperCls="mod-large"
      {...{ text, disabled, icon }}
      action={() => onActionDidClick?.(action)}
    />
  )
  const flagLook = clsx('p-icon-bookmark', questionFlagged ? 'flagged' : 'flag')
  return (
    <div className={clsx('ov-question-toolbar ov-buttons', modifierCls)}>
      <PageMark name="has-question-tools" />
      {props.showNavigate && (
        <div className="ov-question-toolbar__group ov-buttons">
          {button(ACTIONS.NAVIGATE, buttons.navigate, disableNavigate, 'p-icon-list-ol')}
        </div>
      )}
      <div className="ov-question-toolbar__group ov-buttons">
        {props.showFlag && button(ACTIONS.FLAG, questionFlagged ? flagBtn2 : flagBtn1, disableFlag, flagLook)}
        {props.showSkip && button(ACTIONS.SKIP, buttons.skip, disableSkip)}
        {props.showNext &&
          button(ACTIONS.NEXT, props.nextFinishes ? buttons.finish : buttons.nextQuestion, disableNext)}
        {props.showSubmit &&
          (isComing
            ? button(ACTIONS.SUBMIT, addingPhoto, true, 'p-icon-clock-o')
            : button(ACTIONS.SUBMIT, buttons.submitAnswer, disableSubmit))}
        {props.showFinish && button(ACTIONS.FINISH, buttons.finish, false)}
        {props.showExit && button(ACTIONS.EXIT, buttons.exit, false)}
      </div>
    </div>
  )
})

/** What a learner can do with a question. A button is there on request, and all but the last two start disabled. */
export const LearnerQuestionToolbar = Object.assign(Toolbar, { ACTIONS })
