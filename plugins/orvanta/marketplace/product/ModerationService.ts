/*
 * Reads the two lists of flagged products page by page, and posts new flags and the decisions on
 * them.
 */
import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { FlaggedProduct } from '#tenant-server/contract/marketplace.ts'

export type { FlaggedProduct }

/**
 * Takes the list's name first and returns the function that reads it. Pages count from 0, and a
 * call without arguments asks for the first ten entries.
 */
const listFlagged =
  (list: 'pending' | 'reviewed') =>
  (pageNumber = 0, pageSize = 10) =>
    RestClient.get<FlaggedProduct[]>({ url: `/store/flagged/${list}`, data: { pageNumber, pageSize } }, true)

/** Staff flag products, and an administrator decides what becomes of them. */
export const ModerationService = {
  flagProduct: (productId: string, reason: string) => post(`/store/product/${productId}/flag`, { reason }),
  findPendingFlaggedProducts: listFlagged('pending'),
  findReviewedFlaggedProducts: listFlagged('reviewed'),
  dismissFlags: (productId: string) => post(`/store/product/${productId}/dismissFlags`, {}),
  revokeProduct: (productId: string) => post(`/store/product/${productId}/revoke`, {}),
}
