/*
 * Draws the required checkbox beside a sentence of HTML, which goes through the sanitizer first,
 * and under it the error that the validator holds for it.
 */
import { observer } from 'mobx-react-lite'
import { useId } from 'react'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import type { FormValidator } from '../passwords/FormValidator.ts'

/** The box with which the terms are accepted; a form can't do without it. */
export const ConsentField = observer(function ConsentField({
  html,
  validator,
}: {
  html: string
  validator: FormValidator
}) {
  // Ties the message to its input through `aria-describedby`, with an id of its own for each box
  // on the page.
  const id = useId()
  // Undefined as long as nothing is wrong, and then neither the paragraph nor the ARIA attributes
  // are rendered.
  const error = validator.errors.legal
  return (
    <div className="form-row">
      <label className="ov-check">
        <input
          type="checkbox"
          name="legal"
          required
          aria-invalid={error ? true : undefined}
          aria-describedby={error && id}
        />
        <i />
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised */}
        <span dangerouslySetInnerHTML={{ __html: HtmlSanitizer.sanitize(html) }} />
      </label>
      {error && (
        <p id={id} className="help-block error error-message font-color-orange">
          {error}
        </p>
      )}
    </div>
  )
})
