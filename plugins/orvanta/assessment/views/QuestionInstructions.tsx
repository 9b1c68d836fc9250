/*
 * Shows a question's text either as sanitized HTML or in an editor, and below it the picture, if
 * there is one. It keeps no state: text and picture come from the props, and changes go out
 * through the callbacks, so a new picture appears once the parent passes its address back in.
 */
import './views.css'
import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { Question } from '../model/Question.ts'
import { AttachedPicture } from './AttachedPicture.tsx'
import { AttachPictureButton } from './AttachPictureButton.tsx'
import { InstructionEditor } from './InstructionEditor.tsx'

export interface QuestionInstructionsProps {
  /** Gives the text and the picture where those aren't given themselves. */
  questionData?: Pick<Question, 'instructions' | 'metadata'>
  /**
   * Wins over `questionData` even when it is an empty string, since the fallback applies only to
   * undefined. The same holds for `resourceUrl`, where an empty string hides the picture.
   */
  instructions?: string
  resourceUrl?: string
  readOnly?: boolean
  isLocalApp?: boolean
  placeholder?: string
  toolbarRows?: number
  allowAttachments?: boolean
  /** Told of every change at once. */
  onInstructionsChange?: (html: string) => unknown
  onResourceAttached?: (picture: { url: string }) => unknown
  onResourceRemoved?: () => unknown
}

/** The text of a question or sub-question, with its picture. */
export function QuestionInstructions({
  questionData,
  instructions = questionData?.instructions ?? '',
  resourceUrl = questionData?.metadata?.resourceUrl,
  readOnly = false,
  isLocalApp,
  placeholder = lang.assessmentQuestionInstructions.placeholder,
  toolbarRows,
  allowAttachments = true,
  onInstructionsChange,
  onResourceAttached,
  onResourceRemoved,
}: QuestionInstructionsProps) {
  // Decides on both attaching and removing. When false, `AttachedPicture` gets no `onRemove` and
  // so shows the picture without its button.
  const mayAttach = allowAttachments && !readOnly
  return (
    <div className="ov-question-instructions">
      <div className="ov-question-instructions__text">
        {readOnly ? (
          <SanitizedHtml isBlock text={instructions} />
        ) : (
          <InstructionEditor
            alwaysShowToolbar
            fireChangeOnBlur={false}
            content={instructions}
            placeholder={placeholder}
            toolbarRows={toolbarRows}
            onChange={onInstructionsChange}
          />
        )}
        {mayAttach && <AttachPictureButton isLocalApp={isLocalApp} onAttach={(one) => onResourceAttached?.(one)} />}
      </div>
      {resourceUrl && <AttachedPicture url={resourceUrl} onRemove={mayAttach ? onResourceRemoved : undefined} />}
    </div>
  )
}
