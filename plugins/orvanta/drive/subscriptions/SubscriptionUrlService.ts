import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { ItemService, type TokenInfo } from '../services/ItemService.ts'

type ProductId = number | string | undefined

/** Opens a publisher's addresses with the token of the user's subscription. */
export class SubscriptionUrls {
  readonly tokenCache = new Map<string, TokenInfo>()

  /** The address, if its page lets itself be shown in a frame. */
  static async validateURL(address?: string): Promise<string> {
    if (!address) throw new Error('The subscription has no usable address.')
    const { isEmbeddable } = await import('#lesson/model/EmbeddableService.ts')
    await isEmbeddable(address)
    return address
  }

  async getSubscriptionURL(productId: ProductId, address: string): Promise<string> {
    return SubscriptionUrls.validateURL(await this.getOwnAddress(productId, address))
  }

  /** For a window of its own, in which every page can be shown. */
  async getOwnAddress(productId: ProductId, address: string): Promise<string | undefined> {
    const held = this.tokenCache.get(String(productId))
    const { jwtToken } =
      held && held.tokenExpiration > schoolNow() ? held : await this.getNewSubScriptionToken(productId)
    return this.constructURL(address, jwtToken)
  }

  async getNewSubScriptionToken(productId: ProductId): Promise<TokenInfo> {
    const token = await ItemService.getSubscriptionTokenInfo(productId)
    this.addToCache(productId, token)
    return token
  }

  addToCache(productId: ProductId, token: TokenInfo): void {
    this.tokenCache.set(String(productId), { ...token })
  }

  /** The address with this token in its query. Nothing for one that is empty or has two question marks. */
  constructURL(address: string, token: string): string | undefined {
    const [, page = '', fragment = ''] = /^([^#]*)(.*)$/s.exec(address) ?? []
    const [path, query, ...more] = page.split('?')
    if (!path || more.length > 0) return undefined
    const own = `token=${encodeURIComponent(token)}`
    const parameters = (query?.split('&') ?? []).map((one) => (one.split('=')[0] === 'token' ? own : one))
    return `${path}?${(parameters.includes(own) ? parameters : [...parameters, own]).join('&')}${fragment}`
  }
}

export const SubscriptionUrlService = new SubscriptionUrls()
