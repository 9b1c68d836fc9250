import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { StoreItem } from './StoreItemSchema.ts'

export function priceText({ price, priceType }: Pick<StoreItem, 'price' | 'priceType'>): string {
  const { defaultPrice, listPriceSubscriptionLabel } = lang.storefront.productGridItem
  if (priceType === 'SUBSCRIPTION') return listPriceSubscriptionLabel
  return price?.amount ? `${price.currencySymbol}${formatNumber(price.amount, 2)}` : defaultPrice
}
