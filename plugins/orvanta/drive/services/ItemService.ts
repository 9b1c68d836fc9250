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

/** A copy whose files are fetched from the server that it lives on, wherever in it their addresses stand. */
function withItsServer<Item extends { serverDomain?: string }>(item: Item): Item {
  if (!item.serverDomain || !URL.canParse(item.serverDomain)) return item
  const { origin } = new URL(item.serverDomain)
  return JSON.parse(JSON.stringify(item).replace(/["'(](?=\/fundara\/)/g, (before) => before + origin))
}
