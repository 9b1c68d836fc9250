/*
 * Turns a failed save into one text, looking up the server's keys among the general security
 * messages and two payout messages, which win where keys coincide.
 */
import { lang } from '#foundation/locale/lang.ts'
import { envelopeOf } from '#foundation/rest/post.ts'
import { MARKET_KEYS } from '#tenant-server/contract/marketplace.ts'

/** Why a vendor account wasn't saved, as the text of a notice. */
export function explainVendorFailure(failure: unknown): string {
  const { errors, addtomyresources } = lang.drive.details
  const known: Record<string, string> = {
    ...lang.security.errorCodes,
    [MARKET_KEYS.invalidPayoutAddress]: errors.invalidPayPalEMail,
    [MARKET_KEYS.unconfirmedPayoutAddress]: errors.unconfirmedPayPalEMail,
  }
  const { fieldLevelErrorMsgKeys = [], errorMsgKeys = [] } = envelopeOf(failure) ?? {}
  // Takes a single record of fields as well as a list of them; the keys are what counts.
  const named = [fieldLevelErrorMsgKeys].flat().flatMap((fields) => Object.keys(fields))
  const texts =
    named.length > 0 ? named.flatMap((key) => known[key] ?? []) : errorMsgKeys.map((key) => known[key] ?? key)
  // Field keys without a text are dropped, so if none is known the general import error is shown,
  // even when errorMsgKeys holds something. Without field keys, an unknown general key appears as
  // it stands.
  return texts.join('<br/>') || addtomyresources.importError
}
