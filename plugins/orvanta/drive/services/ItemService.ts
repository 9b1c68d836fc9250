import { RestClient } from '#foundation/rest/RestClient.ts'

export interface TokenInfo {
  jwtToken: string
  /** Milliseconds since 1970. */
  tokenExpiration: number
}

/** What items need whose content lies elsewhere: with a publisher, or on another school's server. */
export const ItemService = {
  getSubscriptionTokenInfo: (productId?: number | string): TokenInfo | Promise<TokenInfo> =>
    RestClient.get<TokenInfo>({ url: `/storeservice/subscription/token/${productId}` }),
  updateExternalLessonComponents: withItsServer,
  updateExternalAssessmentAssets: withItsServer,
}

/** A copy whose files are fetched by way of its `serverDomain`, wherever in it their addresses stand. */
export function withItsServer<Item extends { serverDomain?: string }>(item: Item): Item {
  const { serverDomain } = item
  if (!serverDomain) return item
  return JSON.parse(JSON.stringify(item).replace(/["'(](?=\/fundara\/)/g, (before) => before + serverDomain))
}
