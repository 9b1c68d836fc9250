/*
 * Edits the two kinds of question that have no answer options: a long text has a limit in words,
 * and a creative response a picture to draw on. Both write straight into the question through
 * `onEdit`, the limit as `maxLength` and the picture's address into the metadata.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import { AttachedPicture } from '../../views/AttachedPicture.tsx'
import { answerTexts } from '../texts.ts'
import type { AnswerEditorProps } from './AnswerEditorProps.ts'
import { ChooseImageButton } from './ChooseImageButton.tsx'

const MOST_WORDS = 1000

export function MaxLengthWordsField({ item, onEdit }: AnswerEditorProps) {
  // A question without a limit shows 0, which the hint below the field explains.
  const { maxLength = 0 } = item
  return (
    <div className="ov-bank-kind">
      <Field label={answerTexts().maxLengthWordsLbl}>
        {(control) => (
          <NumberInput
            {...control}
            // The assessment builder allows more.
            max={Math.max(MOST_WORDS, maxLength)}
            disabled={item.isProtected}
            value={maxLength}
            onChange={(maxLength) => onEdit((question) => ({ ...question, maxLength }))}
          />
        )}
      </Field>
      <p className="help-block">{lang.bank.noLimit}</p>
    </div>
  )
}

/** The picture that students draw on. */
export function CreativeAnswerEditor({ item, onEdit }: AnswerEditorProps) {
  const picture = item.metadata?.resourceUrl
  // Called without an address it removes the picture, and the rest of the metadata stays.
  const setPicture = (resourceUrl?: string) =>
    onEdit((question) => ({ ...question, metadata: { ...question.metadata, resourceUrl } }))
  return (
    <>
      <p className="help-block">{lang.bank.creativeHint}</p>
      {picture && <AttachedPicture url={picture} onRemove={item.isProtected ? undefined : () => setPicture()} />}
      {!item.isProtected && <ChooseImageButton onChoose={setPicture} />}
    </>
  )
}
