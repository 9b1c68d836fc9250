/*
 * Draws a tick box with a link to the terms, and an error once the user has tried to go on without
 * ticking it. It keeps no state: the parent holds both flags and must answer onChange with a new
 * checked.
 */
import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { HelpBlock } from '#ui-kit/elements/form/messages.tsx'

interface TermsFieldProps {
  checked: boolean
  /** The user has tried to go on. */
  isAsked: boolean
  onChange: (isAccepted: boolean) => void
}

/** The box by which buyers and authors accept the marketplace's terms. */
export function TermsField({ checked, isAsked, onChange }: TermsFieldProps) {
  const texts = lang.productPage
  const label = (
    <>
      {texts.acceptTermsMessage1}{' '}
      <a href={EXTERNAL_URLS.MARKETPLACE_TERMS} target="_blank" rel="noreferrer">
        {texts.acceptTermsLinkText}
      </a>
    </>
  )
  // The alert element is there even while empty, so that screen readers notice the message when it
  // appears inside.
  return (
    <div className="terms-conditions">
      <Tick name="acceptTerms" checked={checked} onChange={onChange}>
        {label}
      </Tick>
      <div role="alert">
        {isAsked && !checked && <HelpBlock type="error" description={texts.validateTermsMessage} />}
      </div>
    </div>
  )
}
