/*
 * Collects recipients, a comment and a tick for a copy to oneself, and posts them so that a link
 * to an item or a product goes out by mail. Typed text lands in the fields through `set`, a getter
 * splits the address text anew whenever it is read, and sending validates before it posts. A full
 * success closes the form. If some addresses were not reached, it stays open with just those
 * addresses and the reasons, ready for another try.
 */
import type { ReactNode } from 'react'
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { post } from '#foundation/rest/post.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'
import { FormPanel } from '../FormPanel.ts'
import { showSuccess } from '../notices.ts'
import { PanelFrame } from '../PanelFrame.tsx'
import type { DriveResource } from '../services/DriveResource.ts'
import { isEmailAddress, MOST_RECIPIENTS, splitAddresses } from './emailAddresses.ts'

/** Mails a link to an item. */
export class ShareByEmailForm extends FormPanel {
  declare item: Pick<DriveResource, 'id' | 'name'>
  declare onSent?: () => unknown
  /** The item is this product, whose page everybody can open. */
  declare productId?: string
  declare emailAddresses: string
  declare comment: string
  declare shouldSendToSelf: boolean
  declare error?: string

  /**
   * The defaults stand before `options`, so a caller may prefill a field, while an unfilled one is
   * still a string that can be split and trimmed.
   */
  override init(options: object): void {
    super.init({ emailAddresses: '', comment: '', shouldSendToSelf: false, ...options })
  }

  get sendToEmails(): string[] {
    return splitAddresses(this.emailAddresses)
  }

  override isDirty(): boolean {
    return Boolean(this.emailAddresses || this.comment || this.shouldSendToSelf)
  }

  protected override get draftSubject(): string {
    return `mail about ${this.item.id}`
  }

  protected override get draft() {
    const { emailAddresses, comment, shouldSendToSelf } = this
    return { emailAddresses, comment, shouldSendToSelf }
  }

  /**
   * Takes an object of the shape that `draft` gives; its fields overwrite what the form holds now.
   */
  protected override takeDraft(draft: object): void {
    Object.assign(this, draft)
  }

  /**
   * An empty list passes here, so it is the panel's `canSubmit` that keeps the form from being
   * sent without recipients.
   */
  validateEmails(): boolean {
    const { externalSharingEmailInvalidMsg, tooManyRecipients } = this.lang.drive.details.share
    const { sendToEmails } = this
    const faulty = sendToEmails.filter((address) => !isEmailAddress(address))
    this.error = faulty.length > 0 ? stringFormat(externalSharingEmailInvalidMsg, faulty.join(', ')) : undefined
    // Comes second, so that too many recipients replace the message on faulty addresses. Exactly
    // MOST_RECIPIENTS still passes.
    if (sendToEmails.length > MOST_RECIPIENTS) this.error = stringFormat(tooManyRecipients, MOST_RECIPIENTS)
    return !this.error
  }

  async sendEmail(): Promise<void> {
    const texts = this.lang.drive.details.share
    if (!this.validateEmails()) return
    const { item, productId, sendToEmails: emailIds, shouldSendToSelf } = this
    // A product is named by `productId` and an item by `categoryObjectId`, never both, and the
    // path of the request follows the same choice. A comment of blanks gives way to the text that
    // the field shows as its placeholder.
    const share = {
      ...(productId ? { productId } : { categoryObjectId: item.id }),
      emailIds,
      shouldSendToSelf,
      comment: this.comment.trim() || texts.shareLesson,
    }
    await this.submit(async () => {
      const { unreached, strangers = [] } = await post<{ unreached: string[]; strangers?: string[] }>(
        productId ? '/store/product/share/email' : '/drive/item/share/email',
        share,
        LocaleStore.locale ? { 'Accept-Language': LocaleStore.locale } : undefined,
      )
      // Runs before the leftovers are looked at, so the opener also hears of a mail that reached
      // only some.
      this.onSent?.()
      const left = [...strangers, ...unreached]
      if (left.length > 0) {
        // Those who have got it are not sent it again.
        this.set('emailAddresses', left.join(', '))
        // With three recipients and one stranger, 1 < 3 clears the tick, so another try asks for
        // no further copy. If all three are strangers, the tick stays.
        if (strangers.length < emailIds.length) this.set('shouldSendToSelf', false)
        const reasons = [
          strangers.length > 0 && stringFormat(texts.strangers, strangers.join(', ')),
          unreached.length > 0 && stringFormat(texts.unreached, unreached.join(', ')),
        ]
        this.set('error', reasons.filter(Boolean).join(' '))
        return
      }
      showSuccess(stringFormat(texts.emailSuccessMessage, item.name))
      this.close()
    }, texts.emailError)
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.drive.details.share
    return (
      <PanelFrame
        title={texts.emailBtn}
        focusesField
        submitText={texts.sendBtn}
        canSubmit={this.sendToEmails.length > 0}
        isBusy={this.isBusy}
        onSubmit={() => this.sendEmail()}
        onCancel={() => this.close()}
      >
        {!this.productId && <p className="help-block">{texts.emailHint}</p>}
        <MailNote />
        <TextField
          name="emailAddresses"
          inputMode="email"
          label={texts.recipientsLbl}
          value={this.emailAddresses}
          error={this.error}
          onChange={(text) => this.set('emailAddresses', text)}
        />
        <TextField
          isMultiline
          maxLength={2000}
          label={texts.messageLbl}
          placeholder={texts.shareLesson}
          value={this.comment}
          onChange={(text) => this.set('comment', text)}
        />
        <Tick checked={this.shouldSendToSelf} onChange={(isOn) => this.set('shouldSendToSelf', isOn)}>
          {texts.copyLbl}
        </Tick>
      </PanelFrame>
    )
  }
}
