import { EXTERNAL_URLS } from '#foundation/constants/EXTERNAL_URLS.ts'
import { lang } from '#foundation/locale/lang.ts'

export interface ConsentPiece {
  text: string
  /** The legal page that the text leads to. */
  url?: string
}

/** The sentence with which somebody accepts the terms. Students have it accepted by an adult. */
export function legalConsent(isTeacher: boolean): ConsentPiece[] {
  const { prelude, termsOfService, privacyPolicy, cookiesPolicy, accept } = lang.registration.LegalConsent
  return [
    { text: isTeacher ? prelude.teacher : prelude.student },
    { text: termsOfService, url: EXTERNAL_URLS.TERMS_OF_SERVICE },
    { text: `${accept.sep1} ` },
    { text: privacyPolicy, url: EXTERNAL_URLS.PRIVACY_POLICY },
    { text: ` ${accept.sep2} ` },
    { text: cookiesPolicy, url: EXTERNAL_URLS.COOKIE_POLICY },
    { text: accept.sep3 },
  ]
}
