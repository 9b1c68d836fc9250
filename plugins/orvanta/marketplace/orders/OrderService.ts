import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { OrderOutcome } from '#tenant-server/contract/marketplace.ts'

/** What the user has of a product in the drive. */
export interface ProductCopy {
  categoryObjectId: string
  objectId: string
  objectType: string
}

/** The job that copies a product into the user's drive, and what it has made there. */
export interface CopyJob extends ProductCopy {
  status: string
}

/** The ways by which a product comes into the user's drive. */
export const OrderService = {
  addProduct: (productId: string) => post<{ jobId: string }>(`/store/product/${productId}/add`, {}),

  countDownload: (productId: string) => post(`/store/product/${productId}/downloaded`, {}),

  subscribe: (productId: string) => post<{ jobId: string }>('/storeservice/subscription/subscribe', { productId }),

  /** Where the buyer approves the payment. The server adds the order to the addresses that lead back. */
  getPayPalURL: (productIds: string[], successUrl: string, cancelUrl: string) =>
    post<string>('/storeservice/order/create', { productIds, successUrl, cancelUrl }),

  updateOrderStatus: (globalId: string | undefined, orderId: string, checkoutSuccess: boolean) =>
    post<[OrderOutcome]>('/storeservice/order/updateStatus', { globalId, orderId, checkoutSuccess }),

  downloadPurchasedItem: (orderId: string) => post<[{ jobId: string }]>(`/storeservice/order/${orderId}/download`, {}),

  findJobDetail: (jobId: string) => RestClient.get<CopyJob>({ url: `/job/${jobId}` }, true),
}
