/*
 * Draws the bar under an open question and hands each action back to its owner through the
 * callbacks in `FooterProps`. The feedback switch holds no state of its own: it shows
 * `showFeedback` and reports the wanted value.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ButtonDropdown } from '#ui-kit/elements/buttons/ButtonDropdown.tsx'
import type { FooterProps } from '../parts.ts'
import { Switch } from './headerItems.tsx'

/** The footer of the open question: its passage, its feedback switch and its menu. */
export function GenericQuestionFooter({
  questionData,
  showFeedback,
  feedbackEnabled = true,
  actions,
  renderAction,
  onAddPassage,
  onToggleFeedBack,
}: FooterProps) {
  const texts = lang.assessmentQuestion
  // An empty passage title also falls back to the add label, because of `||`. Protection disables
  // the passage button but not the feedback switch.
  return (
    <div className="ovab-question-footer">
      <Button
        buttonType={4}
        icon="p-icon-PassagesIcon"
        wrapperCls="ovab-question-footer__passage"
        text={questionData?.passage?.title || texts.addPassageLabel}
        disabled={questionData?.isProtected}
        action={() => onAddPassage?.()}
      />
      {actions}
      {feedbackEnabled && (
        <Switch
          label={texts.feedbackLabel}
          checked={showFeedback}
          onChange={(isOn) => onToggleFeedBack?.({ showFeedback: isOn })}
        />
      )}
      <QuestionMenu renderAction={renderAction} />
    </div>
  )
}

/**
 * `feedbackEnabled` stands after the spread, so it wins over a value in `props`.
 */
export function NoFeedBackFooter(props: FooterProps) {
  return <GenericQuestionFooter {...props} feedbackEnabled={false} />
}

/**
 * The items are built by `renderAction` at each render, not when the menu opens.
 */
export function QuestionMenu({ renderAction }: FooterProps) {
  return (
    <ButtonDropdown
      buttonType={4}
      icon="p-icon-ellipsis-v"
      wrapperCls="question-options"
      tooltip={lang.assessmentQuestion.moreActions}
      alignRight
      menuItems={renderAction?.()}
    />
  )
}
