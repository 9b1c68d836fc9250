/*
 * Shows a seller's name and lets her edit the payout address, which is saved when the page calls
 * the save that is registered here. The address shown is the typed one, else the one saved last,
 * else the loaded one.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { VendorService } from '#marketplace/publishing/VendorService.ts'
import { MARKET_KEYS } from '#tenant-server/contract/marketplace.ts'
import { AccountTextField, ReadOnlyField } from '../fields/textFields.tsx'
import { type SectionProps, useOwnSave } from './section.ts'

/** Where a seller's earnings go. It sends whatever is typed: the server's answer decides. */
export const VendorAccountSection = observer(function VendorAccountSection({ store }: SectionProps) {
  const { fieldLabels: labels, vendorAccount: texts } = lang.user.editAccount
  const { value: vendor } = useLoaded('own', VendorService.getVendorInfo)
  const [saved, setSaved] = useState<string>()
  const [typed, setTyped] = useState<string>()
  // A saved address goes before the loaded one, which isn't read again. After a save the field
  // therefore equals its original value.
  const originalEmailValue = saved ?? vendor?.payPalEmail ?? ''
  // An emptied field is '' and not undefined, so it stays empty instead of falling back to the
  // original.
  const emailValue = typed ?? originalEmailValue
  useOwnSave(store, async () => {
    try {
      await VendorService.saveVendorInfo({ payPalEmail: emailValue })
    } catch (failure) {
      // A rejected address gets a message of its own; any other failure gets the general one.
      const isInvalid = errorKeysOf(failure).includes(MARKET_KEYS.invalidPayoutAddress)
      showError(isInvalid ? texts.toasters.invalidEmail : texts.toasters.generalFailure)
      // Tells the caller that nothing was stored; the typed address stays in the field.
      return false
    }
    setSaved(emailValue)
    showNotice({ type: 'success', text: texts.toasters.success })
    return true
  })
  return (
    <>
      <div className="ov-section-form__pairs">
        <ReadOnlyField label={labels.firstNameLabel} value={store.profile?.firstName} />
        <ReadOnlyField label={labels.lastNameLabel} value={store.profile?.lastName} />
      </div>
      <AccountTextField
        name="emailAddress"
        type="email"
        required
        label={texts.emailLabel}
        hint={texts.emailHint}
        value={emailValue}
        originalValue={originalEmailValue}
        onChange={setTyped}
      />
    </>
  )
})
