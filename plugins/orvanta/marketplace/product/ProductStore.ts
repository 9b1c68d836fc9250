/*
 * Holds the state of one product page and carries out its actions. load fills data, from which
 * offer derives the controls, and the panel sends each click to onItemActionDidClick or handleBuy.
 * Work that must not overlap runs through perform, which keeps busy set meanwhile. Actions that
 * need the product in the user's drive start a job, wait for it in keep and remember the copy, so
 * that later ones can reuse it. Changes to data replace the whole object.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { downloadItem } from '#drive/details/download.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { ProductCopy } from '../orders/OrderService.ts'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { type ReviewsSummary, StorefrontService } from '../storefront/StorefrontService.ts'
import { productRoute, signInAndReturn } from './addresses.ts'
import { awaitCopy } from './awaitCopy.ts'
import { isPaidStatus } from './MARKETING_CONSTANTS.ts'
import { offerOf, type ProductOffer, toDriveItem, type Viewer } from './offerOf.ts'
import { PRODUCT_ACTIONS as ACTIONS, type ProductAction } from './PRODUCT_PAGE_CONSTANTS.ts'
import { shareTextOf } from './ProductShareBar.tsx'
import { SocialShare } from './SocialShare.ts'

/**
 * The summary of reviews is merged into the details, and is partial because the details are usable
 * without it.
 */
export type ShownProduct = ProductDetails & Partial<ReviewsSummary>

/** One product on its page, and all that can be done with it there. */
export class ProductStore {
  data: ShownProduct | undefined = undefined
  hasFailed = false
  fbAppID: string | undefined = undefined
  /** The action that is under way. */
  busy: ProductAction | 'buy' | undefined = undefined
  dialog: 'flag' | 'email' | undefined = undefined
  /** What this visit has put into the drive. */
  copy: ProductCopy | undefined = undefined
  readonly productId: string
  readonly viewer: Viewer
  private readonly reads = new NewestRead()
  /** The job that copies what was just bought. */
  private jobId: string | undefined = undefined

  /**
   * data is observed by reference, so changing a field in place would redraw nothing. autoBind
   * lets methods such as onItemActionDidClick be handed over as bare callbacks. State set after an
   * await needs runInAction or another action.
   */
  constructor(productId: string, viewer: Viewer) {
    this.productId = productId
    this.viewer = viewer
    makeAutoObservable<this, 'reads'>(this, { data: observableRef, viewer: false, reads: false }, { autoBind: true })
  }

  get offer(): ProductOffer {
    // Until data has arrived nothing is offered, so neither a purchase nor an action can be
    // started.
    return this.data ? offerOf(this.data, this.viewer) : { showsPurchase: false, actions: [] }
  }

  async load(): Promise<void> {
    try {
      // The two requests run one after the other as a single read, and a failure of either fails
      // both. When run gives back nothing, data stays as it is.
      const read = await this.reads.run(async () => {
        const details = await StorefrontService.getItemDetails(this.productId)
        return { ...details, ...(await StorefrontService.getReviewsSummary(this.productId)).data }
      })
      if (read) runInAction(() => (this.data = read.answer))
    } catch (error) {
      ErrorLog.warn('ProductStore -> load', error)
      // A failed reload keeps the product on screen and shows a message; only a failure with
      // nothing to show marks the page as failed. The error goes no further, so callers can await
      // load without a catch.
      if (this.data) showError(lang.productPage.badRequest)
      else runInAction(() => (this.hasFailed = true))
    }
  }

  async loadFacebookAppId(): Promise<void> {
    const log = (error: unknown) => void ErrorLog.warn('ProductStore -> getFacebookAppId', error)
    const answer = await SocialShare.getFacebookAppId().catch(log)
    // A failed request and a null key both end as undefined, which keeps the Facebook button off
    // the page.
    runInAction(() => (this.fbAppID = answer?.data?.providerKey ?? undefined))
  }

  /** The money of an earlier visit may have arrived since. */
  async checkPendingOrder(): Promise<void> {
    // Needs data, so it has an effect only after load; without a product, or with an order that is
    // not pending, it returns at once.
    const { orderId, paymentStatus } = this.data ?? {}
    if (!orderId || paymentStatus !== 'PENDING') return
    const log = (error: unknown) => ErrorLog.warn('ProductStore -> updateOrderStatus', error)
    // A failure here is only logged, and the reload below happens either way.
    await StorefrontService.updateOrderStatus(UserContext.user()?.globalId, orderId, true).catch(log)
    await this.load()
  }

  handleOrderSuccess({ jobId }: { jobId?: string }): void {
    // Kept so that provideCopy can wait for this job instead of starting another one. A success
    // without a job clears it.
    this.jobId = jobId
    void this.load()
  }

  async handleProductReviewDidChange(currentUserReview: ProductDetails['currentUserReview']): Promise<void> {
    // The user's own review shows at once, and the totals follow when the server has answered. If
    // they cannot be read, the review stays and a message appears.
    this.change({ currentUserReview })
    await StorefrontService.getReviewsSummary(this.productId).then(
      ({ data }) => this.change({ ...data }),
      (error: unknown) => showRefusal(error, lang.storefront.ratingList.loadingError),
    )
  }

  async handleBuy(): Promise<void> {
    const route = productRoute(this.productId)
    // Checked before perform, so leaving for the sign-in page never marks the store as busy.
    if (this.viewer.role === 'VISITOR') return signInAndReturn(route)
    // Only the hash of the current address is replaced, so the payment leads back to this same
    // page with /checkoutSuccess=true or /checkoutSuccess=false at the end of its route.
    const back = (isGood: boolean) => new URL(`#!${route}/checkoutSuccess=${isGood}`, location.href).href
    await this.perform('buy', lang.productPage.buyError, async () => {
      location.assign(await StorefrontService.getPayPalURL([this.productId], back(true), back(false)))
    })
  }

  async flag(reason: string): Promise<void> {
    // A refusal is passed on to the caller and skips the two lines below, so the dialog stays open
    // and the product is not marked as flagged.
    await StorefrontService.flagProduct(this.productId, reason)
    this.change({ currentUserFlagged: true })
    this.closeDialog()
  }

  closeDialog(): void {
    this.dialog = undefined
  }

  onItemActionDidClick(action: ProductAction): unknown {
    const { data: product, viewer } = this
    if (!product) return
    const texts = lang.productPage
    // A paid product is already the user's, so its failures are worded as a failed download, not
    // as a failed addition.
    const failed = isPaidStatus(product.paymentStatus) ? texts.downloadPurchasedItemError : texts.actions.addError
    const share = (socialName: string, encodedURI: string) => SocialShare.openSocialWindow({ encodedURI, socialName })
    switch (action) {
      case ACTIONS.LOGIN_TO_ADD:
      case ACTIONS.LOGIN_TO_DOWNLOAD:
        return signInAndReturn(productRoute(this.productId))
      case ACTIONS.ADD_TO_RESOURCES:
        return this.perform(action, failed, () => this.add(product))
      case ACTIONS.SUBSCRIBE:
        return this.perform(action, failed, () => this.subscribe(product))
      case ACTIONS.INSERT_TO_PPT:
        return this.perform(action, failed, async () => insertToPowerPointPlugin(await this.provideCopy(product)))
      case ACTIONS.PRESENT:
        return this.perform(action, failed, () => this.present(product))
      case ACTIONS.DOWNLOAD:
        // Runs outside perform, so it neither waits for another action nor shows as busy.
        return this.download(product)
      case ACTIONS.FLAG_INAPPROPRIATE:
        return viewer.role === 'VISITOR' ? signInAndReturn(productRoute(this.productId)) : this.openDialog('flag')
      case ACTIONS.SHARE_VIA_EMAIL:
        // The form for email opens only for staff, and only where the settings allow email;
        // everyone else gets their own mail program with a prepared message.
        return viewer.role === 'STAFF' && AppConfig.allowEmail() ? this.openDialog('email') : openMailProgram(product)
      case ACTIONS.SHARE_VIA_TWITTER:
        return share('twitter', SocialShare.handleTwitterLink(shareTextOf(product)))
      case ACTIONS.SHARE_VIA_FACEBOOK:
        return share('facebook', SocialShare.handleFacebookLink(shareTextOf(product), this.fbAppID ?? ''))
    }
  }

  private openDialog(dialog: 'flag' | 'email'): void {
    this.dialog = dialog
  }

  private async add(product: ProductDetails): Promise<void> {
    // Starts a new job each time, unlike provideCopy, since adding is an explicit wish for a copy.
    const copy = await this.keep(await startCopy(product))
    if (!isPaidStatus(product.paymentStatus)) return tellAdded(product, copy)
    insertToPowerPointPlugin(copy)
    tellAdded(product, copy, lang.productPage.downloadPurchasedItemSuccess)
  }

  private async subscribe(product: ProductDetails): Promise<void> {
    const { jobId } = await StorefrontService.subscribe(this.productId)
    // Reloading first shows the subscription while the copy is still being made. It also means
    // that keep marks the fresh data as downloaded, where a later reload would replace that mark.
    await this.load()
    tellAdded(product, await this.keep(jobId))
  }

  private async present(product: ProductDetails): Promise<void> {
    const { playInClass } = await import('#drive/details/actionHandlers.tsx')
    // The copy is handed over as a function, so it is looked up or made only if playInClass calls
    // for it.
    await playInClass(product, async () => (await this.provideCopy(product)).objectId)
  }

  private async download(product: ProductDetails): Promise<unknown> {
    // The count follows the download, so a failed download is not counted, and a failed count is
    // only logged.
    await downloadItem(toDriveItem(product))
    return StorefrontService.countDownload(this.productId).catch((error: unknown) =>
      ErrorLog.warn('ProductStore -> countDownload', error),
    )
  }

  private async provideCopy(product: ProductDetails): Promise<ProductCopy> {
    // Tries the cheapest source first: the copy of this visit, then one the product came with,
    // then the job of a fresh purchase, and a new job only when all three are absent.
    return this.copy ?? product.ownCopy ?? this.keep(this.jobId ?? (await startCopy(product)))
  }

  private async keep(jobId: string): Promise<ProductCopy> {
    // awaitCopy asks up to 200 times with 300 ms between, so about 60 seconds plus the requests
    // themselves. When it throws, neither the copy nor the downloaded mark is set.
    const copy = await awaitCopy(jobId)
    runInAction(() => (this.copy = copy))
    this.change({ currentUserDownloaded: true })
    return copy
  }

  private change(changes: Partial<ShownProduct>): void {
    // Does nothing while there is no product. Otherwise it builds a new object, which is what
    // observers of the reference notice.
    this.data &&= { ...this.data, ...changes }
  }

  /** One at a time: a second press must not make a second copy. */
  private async perform(action: ProductAction | 'buy', failureText: string, work: () => Promise<void>): Promise<void> {
    // No await stands between this check and the assignment, so two quick presses cannot both
    // pass.
    if (this.busy) return
    this.busy = action
    // The refusal is caught here so that busy is cleared in either case. work must return a
    // promise: an error thrown before that would skip both the message and the reset.
    await work().catch((error: unknown) => showRefusal(error, failureText))
    runInAction(() => (this.busy = undefined))
  }
}

async function startCopy({ productId = '', orderId, paymentStatus }: ProductDetails): Promise<string> {
  // A paid order is fetched by its order and yields a list, of which the first job is followed;
  // everything else is added by product.
  if (orderId && isPaidStatus(paymentStatus)) return (await StorefrontService.downloadPurchasedItem(orderId))[0].jobId
  return (await StorefrontService.addProduct(productId)).jobId
}

function tellAdded({ name }: ProductDetails, { categoryObjectId }: ProductCopy, text?: string): void {
  const { added, showInDrive } = lang.productPage.actions
  // The link leads to the item's place in the drive, by categoryObjectId and not by objectId.
  const action = { text: showInDrive, onClick: () => AppRouter.navigate(`/drive/itemId=${categoryObjectId}`) }
  showNotice({ type: 'success', text: text ?? stringFormat(added, name), timeout: 8000, action })
}

/** Outside the add-in it does nothing. */
function insertToPowerPointPlugin({ categoryObjectId: id, objectType }: ProductCopy): void {
  if (orVantaAppQuery.isPptPlugin()) orVantaAppQuery.insertObject?.(JSON.stringify({ id, objectType }))
}

function openMailProgram(product: ProductDetails): void {
  const [subject, body] = [product.name ?? '', `${shareTextOf(product)}\r\n\r\n${SocialShare.getPageUrl()}`]
  // Both parts are encoded with %20 for spaces and %0D%0A for line breaks, which mail links
  // require.
  location.assign(`mailto:?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`)
}
