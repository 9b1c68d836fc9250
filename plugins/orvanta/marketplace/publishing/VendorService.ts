import { post, postForEnvelope } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { PriceType } from './listingRules.ts'

export interface Vendor {
  /** Where the payouts go. */
  payPalEmail?: string
  address1?: string
  address2?: string
  city?: string
  postalCode?: string
  state?: { name?: string }
  region?: { name?: string }
}

export interface ProductInfo {
  price: number
  priceType: PriceType
  publishedOn: number
  protectedItem?: boolean
}

/** What the store keeps of a user who sells, and of what they have published. */
export const VendorService = {
  getVendorInfo: () => RestClient.get<Vendor>({ url: '/storeservice/vendor/find' }),
  getProductInfo: (productId: number | string) =>
    RestClient.get<ProductInfo>({ url: `/storeservice/product/${productId}` }),
  isVendorSetupComplete: () => RestClient.get<boolean>({ url: '/storeservice/vendor/paid/account/complete' }),
  saveVendorInfo: ({ payPalEmail }: Vendor) => postForEnvelope<Vendor>('/storeservice/vendor/save', { payPalEmail }),

  /** For the first time, and anew with a `comment`. The server goes on in the background. */
  publishItemDetail: (listing: object) => post<{ publishTrackerId: string }>('/drive/publish', listing),
  unPublishItem: (driveEntryId: string) => post('/drive/unpublish', { driveEntryId }),
}
