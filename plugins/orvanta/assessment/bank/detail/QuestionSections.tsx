/*
 * Lays out the parts of a question as an accordion: passage, text, answers, scoring, feedback and
 * categorization, with the answer editor passed in as `children`. Which sections are open is kept
 * in the shared `PanelCollapseState` and not per question, so it carries over from one question to
 * the next. Edits from the sections all reach the owner through `onEdit`. The rich text editor of
 * the question is built only after a short delay.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useContext } from 'react'
import { joinMeta } from '#foundation/locale/joinMeta.ts'
import { lang } from '#foundation/locale/lang.ts'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import { textContent, toHtml } from '#question-types/rules/plainText.ts'
import { SectionAccordion } from '#ui-kit/elements/accordions/Accordion.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { RichTextField } from '#ui-kit/rich-text/html-editor/RichTextField.tsx'
import { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import type { Question } from '../../model/Question.ts'
import { AttachedPicture } from '../../views/AttachedPicture.tsx'
import { useLater } from '../answers/useLater.ts'
import { PanelCollapseState, type SectionKey } from '../older/PanelCollapseState.ts'
import { answerTexts, passageTexts, sharedTexts } from '../texts.ts'
import { CategorizationForm } from './CategorizationForm.tsx'
import { PassageSection } from './PassageSection.tsx'
import { PromptContext } from './PromptContext.ts'
import type { FormProps } from './QuestionFormBase.tsx'
import { ScoringSection } from './ScoringSection.tsx'

/**
 * In milliseconds. A teacher who leaves the question sooner unmounts the section, which clears the
 * timer, and the editor is never built.
 */
const EDITOR_DELAY = 600

/** All that every type of question has, around the editor of its answers. */
export const QuestionSections = observer(function QuestionSections({
  children,
  ...form
}: FormProps & { children: ReactNode }) {
  const { item, onEdit } = form
  // `collapseObj` is read during rendering, which is how `observer` learns to draw this again when
  // a section is toggled.
  const { collapseObj, setItemState } = PanelCollapseState
  const texts = sharedTexts()
  // A plain function and not a component, so that the accordion finds the `Section` elements
  // themselves among its children and can read their props. The key is also what it reports in
  // `onItemToggled`, so it has to be the `SectionKey`.
  const section = (key: SectionKey, title: string, content: ReactNode) => (
    <Section key={key} title={title} toggled={collapseObj[key]}>
      {content}
    </Section>
  )
  const hasFeedback = !ASSESSMENT_CONSTANTS.FEEDBACK_IGNORE.includes(typeNameOf(item) ?? '')
  // Lays the given fields over the question as it is by then. The categorization form relies on
  // this, as it reports only what changed.
  const change = (fields: Partial<Question>) => onEdit((question) => ({ ...question, ...fields }))
  const passageTitle = joinMeta(passageTexts().headerTxt, item.passage?.title)
  // A protected question can't be given a passage, so that section appears only if it already has
  // one. Toggling writes the opposite of the current state.
  return (
    <SectionAccordion onItemToggled={(key) => setItemState(key as SectionKey, !collapseObj[key as SectionKey])}>
      {(!item.isProtected || item.passage?.id) && section('passages', passageTitle, <PassageSection {...form} />)}
      {section('questionText', texts.questionTextLbl, <QuestionTextSection {...form} />)}
      {section('answerOps', answerTexts().headerTxt, children)}
      {section('scoring', texts.scoringLbl, <ScoringSection {...form} />)}
      {hasFeedback && section('feedback', texts.feedbackLbl, <QuestionFeedbackSection {...form} />)}
      {section(
        'categorization',
        texts.categorizationLbl,
        <CategorizationForm item={item} onCategorizationDidChange={change} />,
      )}
    </SectionAccordion>
  )
})

/** The accordion reads its title and its state. */
function Section({ children }: { title: string; toggled: boolean; children: ReactNode }) {
  return <div className="ov-bank-fields">{children}</div>
}

/**
 * Shows the text and, below it, an attached picture. Until the delay is over, a hidden element
 * marked `data-unfinished` takes the editor's place; the picture doesn't wait.
 */
function QuestionTextSection({ item, onEdit }: FormProps) {
  const prompt = useContext(PromptContext)
  const showEditor = useLater(EDITOR_DELAY)
  const type = typeNameOf(item)
  // A creative question shows its picture with its answers.
  const picture = type !== 'CREATIVE_RESPONSE' && item.metadata?.resourceUrl
  // Only the address of the picture is cleared. The rest of `metadata` is copied, since other
  // settings of the question may be kept there.
  const removePicture = () =>
    onEdit((question) => ({ ...question, metadata: { ...question.metadata, resourceUrl: undefined } }))
  return (
    <>
      <div className="ov-bank-text question-text">
        {!showEditor ? (
          <span hidden data-unfinished />
        ) : (
          <RichTextField
            name="instructions"
            editor="assessmentEditor"
            aria-label={sharedTexts().questionTextLbl}
            value={item.instructions}
            readOnly={item.isProtected}
            disableAddResources={item.isProtected || type === 'LABEL_AN_IMAGE'}
            onChange={({ getData }) => onEdit((question) => ({ ...question, instructions: getData() }))}
            onPrompt={prompt}
          />
        )}
      </div>
      {picture && <AttachedPicture url={picture} onRemove={item.isProtected ? undefined : removePicture} />}
    </>
  )
}

/**
 * The feedback is stored as HTML but edited as plain text: `textContent` unwraps it for the field
 * and `toHtml` wraps it again on each change. Markup in the stored feedback is therefore not
 * visible here, and an edit writes back only what the field shows.
 */
function QuestionFeedbackSection({ item, onEdit }: FormProps) {
  return (
    <TextField
      name="incorrectFeedback"
      autoComplete="off"
      label={sharedTexts().incorrectAnswerLbl}
      placeholder={lang.assessment.builder.forms.questionProperties.feedbackPlaceholderLbl}
      readOnly={item.isProtected}
      value={textContent(item.incorrectFeedback)}
      onChange={(text) => onEdit((question) => ({ ...question, incorrectFeedback: toHtml(text) }))}
    />
  )
}
