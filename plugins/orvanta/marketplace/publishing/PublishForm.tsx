/*
 * Publishes a drive item to the marketplace, publishes it again with a reason, or takes it back.
 * The base form holds the item's properties, and this one adds pricing, terms and a check of the
 * vendor account. For a published item the stored product is fetched after rendering and resets
 * the pricing; until it comes, the form can't be sent. Sending waits for the vendor check,
 * validates and asks for confirmation or a reason. Requests go through one helper that shows the
 * success and closes the form, while other parts of the program learn of the result through
 * events.
 */
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import './publishing.css'
import { type ReactNode, Suspense } from 'react'
import { DriveItemForm } from '#drive/details/DriveItemForm.tsx'
import type { FieldName } from '#drive/details/formValues.ts'
import { confirm } from '#drive/details/questions.tsx'
import { loadItemDetails } from '#drive/list/loadItemDetails.ts'
import { inBold, showSuccess } from '#drive/notices.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { plain } from '#drive/plain.ts'
import type { DriveResource } from '#drive/services/DriveResource.ts'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { MARKET_KEYS } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TermsField } from '../TermsField.tsx'
import {
  findListingFaults,
  formatCents,
  isProtectableType,
  LONGEST_REASON,
  offeredPriceTypes,
  PRICE_LIMITS,
  type PriceType,
  readPrice,
  toCents,
} from './listingRules.ts'
import { PriceFields, type Pricing } from './PriceFields.tsx'
import { VendorAccountForm } from './VendorAccountForm.tsx'
import { type ProductInfo, VendorService } from './VendorService.ts'

/**
 * lazyPart expects a default export, but the module exports the modal by name. Its code is fetched
 * only when the question about the reason is first drawn.
 */
const EditAccountConfirmModal = lazyPart(async () => ({
  default: (await import('#accounts/passwords/EditAccountConfirmModal.tsx')).EditAccountConfirmModal,
}))

const FIELDS: readonly FieldName[] = [
  'name',
  'description',
  'subject',
  'gradeLevels',
  'language',
  'regions',
  'tags',
  'learningStandardItems',
  'thumbnailResource',
]

/** Puts an item of the drive into the marketplace, renews it there, or takes it back. */
export class PublishForm extends DriveItemForm {
  /**
   * These members are declared only, which produces no code. Real class fields would be set after
   * the base constructor and could wipe out what was stored while it ran.
   */
  declare item: DriveResource
  declare errors: Partial<Record<FieldName | 'price' | 'vendorSetup', string>>
  /** Of a published item, once it has come. */
  declare product?: ProductInfo
  declare pricing: Pricing
  /**
   * The pricing as it was last loaded, against which changes are measured.
   */
  declare firstPricing: Pricing
  /**
   * False until a check has said otherwise, so an unchecked vendor counts as not set up.
   */
  declare _isVendorSetup: boolean
  declare isTermsAccepted: boolean
  /** The user has tried to send the form: from then on it says what is wrong as they type. */
  declare isAsked: boolean
  declare isAskingReason: boolean
  /**
   * The latest check of the vendor account, kept so that sending can wait for it.
   */
  declare private vendorCheck?: Promise<void>

  override get EVENTS() {
    return {
      ...super.EVENTS,
      POLL_RESOURCE_STATUS: 'publish:poll',
      ITEM_UNPUBLISHED: 'item:unpublished',
    }
  }

  /**
   * Options come after the flags and can override them. The pricing is set last because it is
   * worked out from the item that the base class stores.
   */
  override init(options: object): void {
    const flags = { _isVendorSetup: false, isTermsAccepted: false, isAsked: false, isAskingReason: false }
    super.init({ product: undefined, ...flags, ...options })
    this._setPublishType()
  }

  override afterRender(): void {
    super.afterRender()
    if (this._isPublished) void this._getProductInfo()
  }

  /** What an administrator has revoked is in the marketplace no more. */
  get _isPublished(): boolean {
    // Without the test for revocation, such an item would get the form for publishing again and
    // send its old product id.
    return Boolean(this.item.productId) && !this.item.revoked
  }

  override get fields(): FieldName[] {
    return FIELDS.filter((field) => field !== 'learningStandardItems' || AppConfig.hasStandards())
  }

  /**
   * Until the product has come, a published item counts as free. The answer may therefore change
   * with its arrival, and the pricing has to be set again then.
   */
  get offered(): PriceType[] {
    const { item } = this
    const isMarked = item.objectType === 'URL' ? this.origin.hasAuthenticatedContent : item.holdsAuthenticatedContent
    return offeredPriceTypes({
      objectType: item.objectType,
      hasAuthenticatedContent: Boolean(isMarked),
      isFreeAndPublished: this._isPublished && (this.product?.priceType ?? 'FREE') === 'FREE',
      // What is on sale stays so when the school stops selling: only its author gives it away.
      canPublishPaidProducts: AppConfig.canPublishPaidProducts() || this.product?.priceType === 'PAID',
      allowSubscriptionPublish: AppConfig.allowSubscriptionPublish(),
    })
  }

  /** What the marketplace is to say isn't meant for the item's own properties. */
  protected override get draftSubject(): string {
    return `publishing ${this.item.id}`
  }

  override isDirty(): boolean {
    // Comparing JSON works because changes are spread over the earlier pricing, which keeps the
    // keys in the same order.
    return super.isDirty() || JSON.stringify(this.pricing) !== JSON.stringify(this.firstPricing)
  }

  override getFormValue(): Record<string, unknown> {
    const { priceType, price, isFreeProtected } = this.pricing
    // Only a free product follows the tick. A paid one is protected whenever its type can be, and
    // a subscription sends no value.
    const protection = { FREE: isFreeProtected, PAID: isProtectableType(this.item.objectType), SUBSCRIPTION: undefined }
    // The price is turned from whole cents into units, so 250 cents go out as 2.5. Types other
    // than paid send 0, whatever is still in the price field.
    return {
      // What another window has changed meanwhile is offered as it is now.
      ...super.getFormValue(this.touchedFields),
      driveEntryId: this.item.id,
      productId: this._isPublished ? this.item.productId : undefined,
      priceType,
      price: priceType === 'PAID' ? (readPrice(price) ?? 0) / 100 : 0,
      protectItem: protection[priceType],
    }
  }

  /**
   * The result is exact from the start, but messages appear only once the user has tried to send.
   * Callers can thus run this after any change without scolding somebody who has just begun.
   */
  override validate(): boolean {
    const { priceType, price } = this.pricing
    const listing = { ...this.values, priceType, cents: readPrice(price), isVendorSetup: this._isVendorSetup }
    const faults = findListingFaults(listing)
    // Both limits are passed along with every sentence, least first, so the texts must refer to
    // them in that order.
    const limits = [PRICE_LIMITS.least, PRICE_LIMITS.most].map(formatCents)
    const sentences = faults.map(({ field, text }) => [
      field,
      stringFormat(this.lang.drive.details.errors[text], ...limits),
    ])
    // Replaces the whole set, so a message goes when its fault is mended. Of two faults in one
    // field, the later one is shown.
    if (this.isAsked) this.errors = Object.fromEntries(sentences)
    return faults.length === 0
  }

  /** Shows what is wrong, and brings the first of it into view. */
  isFormValid(): boolean {
    // Must come before the validation, which otherwise finds the faults but shows none.
    this.isAsked = true
    // Sending with the Enter key doesn't leave the price field, so the price is tidied here too.
    this._onPriceBlur()
    if (this.validate() && this.isTermsAccepted) return true
    // The messages have to be drawn before they can be found, hence the wait for the next frame.
    // If no field has an error, the terms are what is missing.
    requestAnimationFrame(() => {
      const find = (selector: string) => this.element?.querySelector(selector)
      const place = find('.form-row:has(.help-block.error)') ?? find('.terms-conditions')
      // The focus mustn't scroll by itself, or the page would jump before the smooth scrolling
      // begins.
      place?.querySelector<HTMLElement>('input, textarea, button')?.focus({ preventScroll: true })
      place?.scrollIntoView({ block: 'center', behavior: 'smooth' })
    })
    return false
  }

  _onPublishTypeChosen(priceType: PriceType): void {
    this._onPricingChanged({ priceType })
    if (priceType !== 'PAID') return
    this._isVendorSetupComplete()
    // The price field exists only once the paid type has been drawn. Its content is selected so
    // that typing replaces the suggested price.
    requestAnimationFrame(() => {
      const field = this.element?.querySelector<HTMLInputElement>('[name=price]')
      field?.focus()
      field?.select()
    })
  }

  _onPriceBlur(): void {
    const cents = readPrice(this.pricing.price)
    // A price that can't be read stays as typed, so the user can correct it.
    if (cents !== undefined) this._onPricingChanged({ price: formatCents(cents) })
  }

  override async _onPrimaryActionClick(): Promise<void> {
    // Without this, somebody quick to press the button would be refused for a missing vendor
    // account while the check is still running.
    await this.vendorCheck
    if (!this.isFormValid()) return
    // Publishing again ends here for now: the question about the reason is drawn, and its answer
    // calls publishItemDetail.
    if (this._isPublished) return this.set('isAskingReason', true)
    const { title, msg, yesTxt, noTxt } = this.lang.drive.details.publish.confirmation.publish
    const question = { title: stringFormat(title, this.values.name.trim()), msg, yesText: yesTxt, noText: noTxt }
    if (await confirm({ ...question, defaultAction: 'yes' })) await this.publishItemDetail()
  }

  async publishItemDetail(comment?: string): Promise<void> {
    // Closes the question before the request starts, so a failure leaves the form in view without
    // it.
    this.isAskingReason = false
    await this.send(async () => {
      const answer = await VendorService.publishItemDetail({ ...this.getFormValue(), comment })
      const item = { ...plain(this.item), name: this.values.name.trim() }
      // By now the item is published. A failure to load its details is logged and not thrown, as
      // it would otherwise be reported as a failed publication.
      const log = (error: unknown) => void ErrorLog.warn('PublishForm -> details', error)
      // If the details couldn't be loaded, undefined is spread, which adds nothing, and the item
      // remains as it was with its new name.
      const stored = { ...item, ...(await loadItemDetails(item, true).catch(log)) }
      // Set here so that listeners show the item as just published.
      const driveEntry = { ...stored.driveEntry, lastPublishedOn: schoolNow() }
      this.trigger(this.EVENTS.POLL_RESOURCE_STATUS, { ...answer, item: { ...stored, driveEntry } })
      return this.lang.drive.details.publish.publishSuccessMsg
    })
  }

  async _onUnPublishActionClick(): Promise<void> {
    const { publish } = this.lang.drive.details
    const { title, msg, unsavedChanges, activeSubscribersWarning, yesTxt, noTxt } = publish.confirmation.unPublish
    const item = plain(this.item)
    // The last two are false when they don't apply and are filtered out below. An unchanged form
    // without subscribers leaves just the first sentence.
    const sentences = [
      stringFormat(msg, inBold(item.name)),
      this.isDirty() && unsavedChanges,
      (await this.mayHaveSubscribers()) && activeSubscribersWarning,
    ]
    const question = { title: stringFormat(title, item.name), msg: sentences.filter(Boolean).join(' ') }
    if (!(await confirm({ ...question, yesText: yesTxt, noText: noTxt, isFinal: true }))) return
    await this.send(async () => {
      await VendorService.unPublishItem(item.id)
      // The product's id and price are cleared both on the item and on its drive entry, because
      // listeners get the two copies.
      const unlisted = { productId: undefined, price: undefined }
      this.trigger(this.EVENTS.ITEM_UNPUBLISHED, {
        item: { ...item, ...unlisted, driveEntry: { ...item.driveEntry, ...unlisted, lastPublishedOn: null } },
      })
      return publish.unPublishSuccessMsg
    })
  }

  override _tplContent(): ReactNode {
    const { item, _isPublished } = this
    const texts = this.lang.drive.details.publish
    // A blocked item shows a warning in place of the fields and can't be sent, yet if it is
    // published it can still be taken back.
    const isBlocked = Boolean(item.hasNonPublishableContent)
    // Who may publish no more still takes back what is published.
    const mayPublish = this.hasPermission('COMMUNITY_SHARE')
    const submitText = _isPublished ? texts.rePublishBtn : texts.publishBtn
    // A published item can be sent only when its product is there. Before that, the pricing is
    // merely a default and would be sent in place of the real one.
    return (
      <PanelFrame
        title={_isPublished ? texts.publishedTitle : texts.title}
        submitText={mayPublish ? submitText : undefined}
        canSubmit={!isBlocked && (!_isPublished || Boolean(this.product))}
        isBusy={this.isBusy}
        onSubmit={() => this._onPrimaryActionClick()}
        onCancel={() => this.cancelItemClick()}
      >
        {isBlocked ? (
          <p className="alert alert-warning">{this.lang.security.errorCodes[MARKET_KEYS.notOwnWork]}</p>
        ) : (
          mayPublish && <p className="help-block">{texts.hint}</p>
        )}
        {_isPublished && (
          <div className="ov-buttons">
            <a className="button button-secondary" href={`#!/product/itemId=${item.productId}`}>
              {texts.productLink}
            </a>
            <Button text={texts.unPublishBtn} wrapperCls="caution" action={() => this._onUnPublishActionClick()} />
          </div>
        )}
        {!isBlocked && mayPublish && this.renderFields()}
        {this.isAskingReason && this.renderReasonQuestion()}
      </PanelFrame>
    )
  }

  private renderFields(): ReactNode {
    return (
      <>
        {this.renderPropertyFields()}
        <PriceFields
          pricing={this.pricing}
          offered={this.offered}
          isProtectable={isProtectableType(this.item.objectType)}
          errors={this.errors}
          onTypeChosen={this.proxy(this._onPublishTypeChosen)}
          onChange={this.proxy(this._onPricingChanged)}
          onPriceBlur={this.proxy(this._onPriceBlur)}
          onVendorClick={this.proxy(this._showVendorForm)}
        />
        <TermsField
          checked={this.isTermsAccepted}
          isAsked={this.isAsked}
          onChange={(isAccepted) => this.set('isTermsAccepted', isAccepted)}
        />
      </>
    )
  }

  /**
   * Cancelling only hides the question and leaves the form as it is. The reason given travels with
   * the request as its comment.
   */
  private renderReasonQuestion(): ReactNode {
    const { title, msg, reasonLabel, noTxt, yesTxt } = this.lang.drive.details.publish.confirmation.rePublish
    return (
      <Suspense>
        <div className="confirm-republish">
          <EditAccountConfirmModal
            titleLabel={title}
            confirmPromptLabel={msg}
            reasonLabel={reasonLabel}
            cancelLabel={noTxt}
            confirmLabel={yesTxt}
            reasonMaxLength={LONGEST_REASON}
            onModalIgnoreClick={() => this.set('isAskingReason', false)}
            onModalSubmitClick={(reason) => this.publishItemDetail(reason)}
          />
        </div>
      </Suspense>
    )
  }

  private async _getProductInfo(): Promise<void> {
    try {
      // The product must be stored before the pricing is set, as the offered types depend on it: a
      // product already on sale keeps "paid" on offer even if the school sells no more.
      this.product = await VendorService.getProductInfo(this.item.productId ?? '')
      this._setPublishType(this.product)
    } catch (error) {
      // The product stays undefined, so sending remains disabled, while taking the item back still
      // works.
      showRefusal(error, this.lang.drive.details.errors.loadFailed)
    }
  }

  private _setPublishType(product?: ProductInfo): void {
    const { offered } = this
    // A stored type that is no longer offered gives way to the first one on offer, or to free if
    // there is none. A price of 0 or none at all becomes the least allowed, so a switch to paid
    // starts with a valid amount.
    this.pricing = {
      priceType: offered.find((type) => type === product?.priceType) ?? offered[0] ?? 'FREE',
      price: formatCents(toCents(product?.price) || PRICE_LIMITS.least),
      isFreeProtected: Boolean(product?.protectedItem ?? this.item.protectedItem),
    }
    // Both names may share one object because a change builds a new one and leaves this as the
    // starting point.
    this.firstPricing = this.pricing
    if (this.pricing.priceType === 'PAID') this._isVendorSetupComplete()
  }

  private _onPricingChanged(changes: Partial<Pricing>): void {
    this.pricing = { ...this.pricing, ...changes }
    this.validate()
  }

  private _isVendorSetupComplete(): void {
    // Both outcomes are handled, so waiting for this promise doesn't throw after a failed request.
    // A failure leaves the earlier result standing.
    this.vendorCheck = VendorService.isVendorSetupComplete().then(
      (isComplete) => {
        this._isVendorSetup = isComplete
        // Removes a complaint about the vendor account that may already be on show.
        this.validate()
      },
      (error: unknown) => showRefusal(error, this.lang.core.errors.serverError),
    )
  }

  private _showVendorForm(): void {
    const form = new VendorAccountForm()
    // Tied to the disposal and not to a save, so the account is checked again however that form is
    // closed.
    form.bind(form.EVENTS.DISPOSE, () => this._isVendorSetupComplete())
    this.prompt(form)
  }

  /** When the count can't be had, the author is warned. */
  private async mayHaveSubscribers(): Promise<boolean> {
    // A product known to be no subscription needs no request. One that hasn't loaded might be, so
    // the count is asked for.
    if (this.product && this.product.priceType !== 'SUBSCRIPTION') return false
    // A failed request counts as 1 subscriber, which is more than 0 and so brings the warning.
    return (await ResourceProviderService.getActiveSubscribersCount(this.item.productId ?? '').catch(() => 1)) > 0
  }

  /** The request answers with the text of its success. After a failure the form stays as it is. */
  private async send(request: () => Promise<string>): Promise<void> {
    // Messages of an earlier attempt would otherwise stand beside the outcome of this one.
    clearNotices()
    await this.submit(async () => {
      // If the request throws, neither this message nor the closing below is reached.
      showSuccess(await request())
      this.close()
    }, this.proxy(this._onPublishFailed))
  }

  /**
   * Failures with a known key get a text of their own, others the general one. After "not found"
   * the item loses its product id and no longer counts as published, so the next attempt asks for
   * confirmation and not for a reason, and goes out as a first publication.
   */
  private _onPublishFailed(failure: unknown): void {
    const { errors, addtomyresources } = this.lang.drive.details
    const known: Record<string, string> = {
      [MARKET_KEYS.revoked]: errors.publishAdminRevoked,
      [MARKET_KEYS.flipchartWithoutPictures]: addtomyresources.flipchartNoThumbError,
    }
    showRefusal(failure, addtomyresources.importError, known)
    // It was taken back in another window. It can be published again, but isn't by itself.
    if (hasError(failure, MARKET_KEYS.notFound))
      Object.assign(this, { item: { ...plain(this.item), productId: undefined }, product: undefined })
  }
}
