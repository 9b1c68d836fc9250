import { isOfKind } from '#drive/services/componentTypes.ts'
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { readStoredNumber, toStoredNumber } from '#foundation/locale/readNumber.ts'

export type PriceType = 'FREE' | 'PAID' | 'SUBSCRIPTION'

export const CURRENCY = 'USD'
export const PRICE_LIMITS = { least: 90, most: 100_000_00 }
export const LONGEST_REASON = 500

/** What a product is offered with. Records of lists are their ids. */
export interface Listing {
  name?: string
  description?: string
  subject?: string
  language?: string
  gradeLevels?: readonly string[]
  regions?: readonly string[]
  priceType: PriceType
  cents?: number
  isVendorSetup: boolean
}

/** By field, the name of the text in `drive.details.errors` that says what is wrong. The form and the server ask alike. */
export function findListingFaults(listing: Listing) {
  const { name, description, subject, language, gradeLevels, regions, priceType, cents, isVendorSetup } = listing
  const isPaid = priceType === 'PAID'
  const rules = [
    ['name', 'titleRequired', name?.trim()],
    ['description', 'descriptionRequired', description],
    ['subject', 'subjectRequired', subject?.trim()],
    ['gradeLevels', 'gradeRequired', gradeLevels?.length],
    ['language', 'languageRequired', language],
    ['regions', 'countryRequired', regions?.length],
    ['price', 'priceRequired', !isPaid || cents !== undefined],
    ['price', 'minPriceError', !isPaid || cents === undefined || isWithinLimits(cents)],
    ['vendorSetup', 'vendorSetupRequired', !isPaid || isVendorSetup],
  ] as const
  return rules.filter(([, , passes]) => !passes).map(([field, text]) => ({ field, text }))
}

export interface Offer {
  objectType: string
  hasAuthenticatedContent: boolean
  /** Whoever has a free product in their drive must not be asked to pay for it later. */
  isFreeAndPublished: boolean
  canPublishPaidProducts: boolean
  allowSubscriptionPublish: boolean
}

/** How an item may be offered. A form begins with the first. */
export function offeredPriceTypes(offer: Offer): PriceType[] {
  if (offer.hasAuthenticatedContent) return offer.allowSubscriptionPublish ? ['SUBSCRIPTION'] : []
  const isSellable = offer.canPublishPaidProducts && !DRIVE_CONSTANTS.UNPAID_OBJECT_TYPES.includes(offer.objectType)
  return isSellable && !offer.isFreeAndPublished ? ['FREE', 'PAID'] : ['FREE']
}

/** What could be edited here, and so can be kept from it. */
export const isProtectableType = (objectType: string): boolean =>
  isOfKind(objectType, 'ORVANTA', 'LEARNING_PACK', 'LEARNINGPACK', 'COURSE')

/** Dollars in the form in which numbers are kept, in whole cents; nothing for what is no number. */
export function toCents(dollars: string | number = ''): number | undefined {
  const amount = readStoredNumber(String(dollars))
  return amount === undefined ? undefined : Math.round(amount * 100)
}

/** A price as it is typed. */
export const readPrice = (typed: string): number | undefined => toCents(toStoredNumber(typed))

export const formatCents = (cents: number): string => formatNumber(cents / 100, 2)

const isWithinLimits = (cents: number) => cents >= PRICE_LIMITS.least && cents <= PRICE_LIMITS.most
