/*
 * Puts a product's price into words or money, where a subscription goes before any amount.
 */
import { formatMoney } from '#foundation/locale/formatMoney.ts'
import { lang } from '#foundation/locale/lang.ts'
import { CURRENCY } from '../publishing/listingRules.ts'
import type { StoreItem } from './StoreItemSchema.ts'

export function priceText({ price, priceType }: Pick<StoreItem, 'price' | 'priceType'>): string {
  const { defaultPrice, listPriceSubscriptionLabel } = lang.storefront.productGridItem
  if (priceType === 'SUBSCRIPTION') return listPriceSubscriptionLabel
  // An amount of 0 counts as none and reads as the default price.
  return price?.amount ? formatMoney(price.amount, price.currencyCode ?? CURRENCY) : defaultPrice
}
