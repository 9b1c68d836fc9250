/*
 * Shows a small form for the payout address of a vendor, with the postal address above it as plain
 * text. Once rendered, it asks VendorService for the stored record, and setData spreads that over
 * the field, the address lines and _origin, the stored value that edits are measured against.
 * Comparing the field with _origin decides both whether saving is possible and whether a late
 * answer may overwrite the field. Saving sends the address alone, then closes the form, while a
 * failure is turned into text by explainVendorFailure.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { clearNotices, showError, showNotice } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { explainVendorFailure } from './explainVendorFailure.ts'
import { type Vendor, VendorService } from './VendorService.ts'

/** Where a vendor says to which address their earnings go. */
export class VendorAccountForm extends FormPanel {
  declare payPalEmail: string
  /** The lines of the vendor's postal address, which can't be changed here. */
  declare address: string[]
  /**
   * The value as last loaded. isDirty compares the field with it, so it has to be replaced
   * whenever a stored value arrives.
   */
  declare _origin: { payPalEmail: string }

  override init(options: object): void {
    super.init({ payPalEmail: '', address: [], _origin: { payPalEmail: '' }, ...options })
  }

  /**
   * The form is on screen before the record has come. If loading fails, that is only logged, and
   * the field stays empty but usable.
   */
  override afterRender(): void {
    super.afterRender()
    VendorService.getVendorInfo().then(
      (vendor) => this.setData(vendor),
      (error: unknown) => ErrorLog.warn('VendorAccountForm -> getVendorInfo', error),
    )
  }

  setData({ payPalEmail = '', address1, address2, postalCode, city, state, region }: Vendor): void {
    // What was typed meanwhile stays.
    if (!this.isDirty()) this.payPalEmail = payPalEmail
    // This must follow the isDirty check above. Set earlier, it would make an untouched empty
    // field differ from the loaded value, and the stored address would never be shown.
    this._origin = { payPalEmail }
    // Missing parts leave no stray space: '1010' without a city gives '1010', and neither gives
    // '', which the filter below drops.
    const town = [postalCode, city].filter(Boolean).join(' ')
    this.address = [address1, address2, town, state?.name, builtInName(region?.name)].filter(
      (line): line is string => !!line,
    )
  }

  get _isValidToSave(): boolean {
    return this.isDirty()
  }

  getFormValue(): Vendor {
    return { payPalEmail: this.payPalEmail }
  }

  override isDirty(): boolean {
    return this.payPalEmail !== this._origin.payPalEmail
  }

  override onBlur(): boolean {
    return false
  }

  async _onSaveVendorInfoClick(): Promise<void> {
    clearNotices()
    await this.submit(
      async () => {
        // A rejected save skips the notice and the closing below, and its error goes to the second
        // callback.
        await VendorService.saveVendorInfo(this.getFormValue())
        showNotice({ type: 'success', text: this.lang.drive.details.publish.updatedSuccessMsg })
        this.close()
      },
      (error) => showError(explainVendorFailure(error)),
    )
  }

  override _tplContent(): ReactNode {
    const { publish: texts, form } = this.lang.drive.details
    return (
      <PanelFrame
        title={texts.vendorTitle}
        focusesField
        submitText={form.saveBtn}
        canSubmit={this._isValidToSave}
        isBusy={this.isBusy}
        onSubmit={() => this._onSaveVendorInfoClick()}
        onCancel={() => this.close()}
      >
        {this.address.length > 0 && <address>{this.address.join(', ')}</address>}
        <TextField
          name="payPalEmail"
          inputMode="email"
          autoComplete="email"
          maxLength={254}
          label={texts.payPalEmailLbl}
          value={this.payPalEmail}
          onChange={(text) => this.set('payPalEmail', text)}
        />
        <p className="help-block">{texts.vendorHint}</p>
      </PanelFrame>
    )
  }
}
