import { lang } from '#foundation/locale/lang.ts'
import type { StoreItem } from './StoreItemSchema.ts'

export function priceText({ price, priceType }: Pick<StoreItem, 'price' | 'priceType'>): string {
  const { defaultPrice, listPriceSubscriptionLabel } = lang.storefront.productGridItem
  if (priceType === 'SUBSCRIPTION') return listPriceSubscriptionLabel
  return price?.amount ? `${price.currencySymbol}${price.amount.toFixed(2)}` : defaultPrice
}
