/*
 * Offers the sentence about the terms in two forms, both built from the pieces that `legalConsent`
 * returns. The static method joins them into an HTML string for views that take markup, while the
 * component renders them as elements inside a `SignUpInput`. A piece with a `url` becomes a link,
 * and one without stays plain text.
 */
import type { ReactElement, ReactNode } from 'react'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { SignUpInput, type SignUpInputProps } from '../passwords/SignUpInput.tsx'
import { legalConsent } from './legalConsent.ts'

export interface LegalConsentCheckboxProps extends SignUpInputProps {
  isTeacher?: boolean
}

/** The row of a sign-up form in which the terms are accepted. */
export class LegalConsentCheckbox extends BaseComponent<LegalConsentCheckboxProps> {
  /** The sentence as HTML. */
  static generateLegacyCopy(role: string): string {
    const { prelude } = lang.registration.LegalConsent
    // An unknown role fails loudly here, as the next step would otherwise quietly treat it as a
    // student. `Object.hasOwn` keeps inherited names such as "toString" from passing for roles.
    if (!Object.hasOwn(prelude, role)) {
      const known = Object.keys(prelude).join(', ')
      throw new Error(`There is no legal copy defined for role '${role}'. Known values: [${known}]`)
    }
    // Text and address are escaped piece by piece, so the only markup in the result is the links
    // made here.
    return legalConsent(role === 'teacher')
      .map(({ text, url }) =>
        url ? `<a href="${escapeHtml(url)}" target="_blank">${escapeHtml(text)}</a>` : escapeHtml(text),
      )
      .join('')
  }

  /**
   * An arrow function, because `SignUpInput` gets it as a bare function and it still needs
   * `this.props`.
   */
  renderLegalCheckbox = (input: ReactElement, message: ReactNode): ReactNode => (
    <div className="form-row">
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the input is handed in */}
      <label className="checkbox-column ov-check">
        {input}
        <i />
        <span>
          {legalConsent(Boolean(this.props.isTeacher)).map(({ text, url }) =>
            url ? (
              <a key={text} href={url} target="_blank" rel="noopener">
                {text}
              </a>
            ) : (
              text
            ),
          )}
        </span>
      </label>
      {message}
    </div>
  )

  override render(): ReactNode {
    // `isTeacher` is taken out, as it only picks the wording and is no property of `SignUpInput`.
    const { isTeacher: _, ...props } = this.props
    return <SignUpInput {...props} compose={this.renderLegalCheckbox} />
  }
}
