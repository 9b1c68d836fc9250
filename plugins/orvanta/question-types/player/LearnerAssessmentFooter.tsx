/*
 * Lays out the player's buttons in two groups, tools on the left and steps through the assessment
 * on the right. It keeps no state: the caller says which buttons show, which are busy and what
 * each one does.
 */
import { PageMark } from '#foundation/components/PageMark.tsx'
import '#classes/learner/questions.css'
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { Button, type ButtonProps } from '#ui-kit/elements/buttons/Button.tsx'

/**
 * Each name builds its prop keys and its class: 'Skip' reads `showSkip` and `onSkip`, and gets
 * `assessment-player__button-skip`.
 */
type Name = 'Navigate' | 'Flag' | 'Skip' | 'Submit' | 'Next' | 'Finish'

export interface LearnerAssessmentFooterProps
  extends Partial<Record<`show${Name}`, boolean>>,
    Partial<Record<`on${Name}`, () => unknown>> {
  isFlagged?: boolean
  /**
   * Changes only the label of the Next button; a click still calls `onNext`.
   */
  nextFinishes?: boolean
  disableSubmit?: boolean
  disableAll?: boolean
  /**
   * Marks only the Submit button as loading; blocking the others meanwhile is up to `disableAll`.
   */
  isSending?: boolean
  isSkipping?: boolean
}

export function LearnerAssessmentFooter(props: LearnerAssessmentFooterProps) {
  const { isFlagged, disableSubmit, disableAll, isSending, isSkipping } = props
  const texts = lang.learnerFooter
  // A button whose `show` prop is missing isn't drawn. `disabled` comes after the spread look, so
  // `disableAll` wins over a button's own setting.
  const button = (name: Name, text: string, look: ButtonProps) =>
    props[`show${name}`] && (
      <Button
        {...look}
        text={text}
        disabled={disableAll || look.disabled}
        wrapperCls={clsx(`assessment-player__button-${name.toLowerCase()} mod-large`, look.wrapperCls)}
        action={() => props[`on${name}`]?.()}
      />
    )
  return (
    <footer className="learner-footer ov-question-toolbar ov-buttons">
      <PageMark name="has-question-tools" />
      <div className="ov-question-toolbar__group ov-buttons">
        {button('Navigate', lang.assessmentlearner.buttons.navigate, { icon: 'p-icon-list-ol' })}
        {button('Flag', isFlagged ? texts.bookmarked : texts.bookmark, {
          icon: 'p-icon-bookmark',
          wrapperCls: clsx(isFlagged && 'flagged'),
        })}
      </div>
      <div className="ov-question-toolbar__group ov-buttons">
        {button('Skip', texts.skip, { buttonType: 4, isLoading: isSkipping })}
        {button('Submit', texts.submit, { buttonType: 1, disabled: disableSubmit, isLoading: isSending })}
        {button('Next', props.nextFinishes ? texts.finish : texts.nextQuestion, {
          icon: 'p-icon-caret-right',
          buttonType: props.showSubmit ? 2 : 1,
        })}
        {button('Finish', texts.finish, { buttonType: 1 })}
      </div>
    </footer>
  )
}
