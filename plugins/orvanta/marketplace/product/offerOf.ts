/*
 * Decides which controls a viewer gets, without changing any state. offerOf lists candidate
 * actions with their conditions and keeps those that hold; toDriveItem recasts the product so that
 * the drive's own download rule can judge it.
 */
import { mayPresent } from '#drive/builderRoutes.ts'
import { canDownload } from '#drive/details/download.ts'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { getComponentType, isOfKind } from '#drive/services/componentTypes.ts'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { fileAddress } from '../storefront/resourceAddresses.ts'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import { PRODUCT_ACTIONS, type ProductAction } from './PRODUCT_PAGE_CONSTANTS.ts'

export interface Viewer {
  role: 'VISITOR' | 'STUDENT' | 'STAFF'
  isKestrionBrowser: boolean
}

export interface ProductOffer {
  /** The terms and the button that buys, or the note that it has been bought. */
  showsPurchase: boolean
  /** The last is the main one. */
  actions: ProductAction[]
}

const { ADD_TO_RESOURCES, DOWNLOAD, INSERT_TO_PPT, LOGIN_TO_ADD, LOGIN_TO_DOWNLOAD, PRESENT, SUBSCRIBE } =
  PRODUCT_ACTIONS

/** Which controls a product's page shows to whom. */
export function offerOf(product: ProductDetails, { role, isKestrionBrowser }: Viewer): ProductOffer {
  const { priceType, objectType = '', isListed, purchasedOn } = product
  if (role === 'STUDENT' || product.currentUserIsAuthor) return { showsPurchase: false, actions: [] }
  // A bought product keeps this even after it is no longer listed, so the buyer still sees the
  // note on the purchase.
  const showsPurchase = Boolean(purchasedOn || (isListed && priceType === 'PAID'))
  const isDownloadable = canDownload(toDriveItem(product)) && !isKestrionBrowser
  const isOpen = isListed && !StorefrontService.isItemPaid(product)
  const isSubscribable = isListed && priceType === 'SUBSCRIPTION'
  // Order matters, as the last survivor is the main action. Staff who may take a downloadable,
  // presentable lesson get DOWNLOAD, PRESENT and ADD_TO_RESOURCES; in the Kestrion browser only
  // ADD_TO_RESOURCES and INSERT_TO_PPT remain, so the main one changes.
  const offered: [ProductAction, unknown][] = product.currentUserMayTake
    ? [
        [DOWNLOAD, isDownloadable],
        [
          PRESENT,
          (objectType === 'LESSON' || objectType === 'ASSESSMENT') && mayPresent(objectType) && !isKestrionBrowser,
        ],
        [ADD_TO_RESOURCES, true],
        [INSERT_TO_PPT, isKestrionBrowser],
      ]
    : [
        [LOGIN_TO_DOWNLOAD, role === 'VISITOR' && isOpen && isDownloadable],
        [LOGIN_TO_ADD, role === 'VISITOR' && (isOpen || isSubscribable)],
        [SUBSCRIBE, role === 'STAFF' && isSubscribable],
      ]
  return { showsPurchase, actions: offered.filter(([, isOffered]) => isOffered).map(([action]) => action) }
}

export const isBundle = ({ objectType }: ProductDetails): boolean => isOfKind(objectType, 'LEARNINGPACK', 'COURSE')

/** A product as the drive's rule for downloads reads it. */
export function toDriveItem(product: ProductDetails): ListedItem {
  // Missing fields become empty strings, and a bundle is marked as not downloadable whatever its
  // other fields say.
  const { objectId = '', objectType = '', name = '', isProtected } = product
  return {
    ...{ id: objectId, objectId, objectType, name, sourceType: '', canDownload: !isBundle(product) },
    componentType: getComponentType(objectType),
    protectedItem: isProtected,
    url: fileAddress(objectId),
  }
}
