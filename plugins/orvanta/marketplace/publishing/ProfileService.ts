/*
 * Gathers the requests for a user's profile, sales, purchases and connect code. Most methods
 * simply pass on what the server answers. Two do more: the profile goes through a schema that is
 * loaded on demand, and the sales are given ids. The lists requested by POST keep their envelope,
 * so callers find the rows under its data.
 */
import { postForEnvelope } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { OrderRecord, PublishedItem, Sale, SalesAndEarnings } from '#tenant-server/contract/marketplace.ts'

export interface PageRequest {
  pageNumber?: number
  pageSize?: number
  sortField?: string
  sortDirection?: string
}

export interface SalesFilter extends PageRequest {
  /** As ISO 8601 times. */
  dateRange: { startDate: string; endDate: string }
}

/**
 * All of it is optional, which is why the rows are defaulted before they are used.
 */
interface SalesReport {
  items?: Sale[]
  totalSales?: number
  totalEarnings?: number
}

const REPORTS = '/storeservice/reporting/vendor'
/**
 * Reading, generating and removing the code share this address and differ only in the HTTP method.
 */
const CONNECT_CODE = '/profile/connect/code'

/** A user's profile, what they have bought, and what they have sold. */
export const ProfileService = {
  /** Without an id, the user's own. */
  async getBasicProfile(globalId = '') {
    // "Edge" is found in the user agent of the old Edge only, as the Chromium one writes "Edg",
    // and documentMode exists only in Internet Explorer. Caching is switched off for both.
    const isOldBrowser = navigator.userAgent.includes('Edge') || 'documentMode' in document
    // The schema's code and the profile are fetched side by side, so neither waits for the other.
    // If either fails, the whole call does.
    const [{ UserProfileSchema }, profile] = await Promise.all([
      import('#accounts/profile/UserProfileSchema.ts'),
      RestClient.get({ url: `/profile/${globalId}`, cache: !isOldBrowser }),
    ])
    return UserProfileSchema.optimize(UserProfileSchema(profile))
  },

  async getSalesAndEarnings(filter: SalesFilter) {
    const answer = await postForEnvelope<SalesReport>(`${REPORTS}/salesAndEarnings`, filter)
    // The order code doubles as the row's id. An answer without data or items gives an empty list.
    const items = (answer.data?.items ?? []).map((sale) => ({ ...sale, id: sale.orderCode }))
    // The totals and the rest of the envelope stay as they came; only the items are replaced.
    return { ...answer, data: { ...answer.data, items } }
  },

  getPayoutInformation: () =>
    RestClient.get<Record<'mtdSalesEarnings' | 'ytdSalesEarnings', SalesAndEarnings>>({
      url: `${REPORTS}/payoutInformation`,
    }),

  /** Sorted by "publishedOn" or "productTitle". */
  getPublishedItems: (page: PageRequest) => postForEnvelope<PublishedItem[]>(`${REPORTS}/publishedItems`, page),

  /** Sorted by "purchaseDate" or "title". */
  getPurchases: (page: PageRequest) => postForEnvelope<OrderRecord[]>('/storeservice/order/purchases', page),

  // Encoded so that an id with a slash or a question mark remains one part of the path.
  getReceipt: (orderId: string) =>
    RestClient.get<OrderRecord>({ url: `/storeservice/order/${encodeURIComponent(orderId)}/receipt` }),

  getStockAvatarList: () => RestClient.get<string[]>({ url: '/profile/avatar/stock' }),

  setLogo: (logo: string) => RestClient.handle({ url: '/profile/logo', method: 'PUT', data: JSON.stringify({ logo }) }),
  deleteLogo: (globalId: string) => RestClient.handle({ url: `/profile/logo/${globalId}`, method: 'DELETE' }),

  /** An answer that is no text means that the user has none. */
  getConnectCode: () => RestClient.get<string | object>({ url: CONNECT_CODE }),
  generateConnectCode: () => RestClient.post<string>({ url: CONNECT_CODE }, true),
  removeConnectCode: () => RestClient.handle<boolean>({ url: CONNECT_CODE, method: 'DELETE' }, true),
}
