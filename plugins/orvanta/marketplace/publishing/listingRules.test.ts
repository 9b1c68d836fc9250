/*
 * Checks the listing rules from typed price to reported fault, and the order in which faults come.
 */
import { expect, test } from 'vitest'
import { findListingFaults, type Listing, readPrice } from './listingRules.ts'

/**
 * The description is a single space and still passes, since its rule doesn't trim as those for
 * name and subject do.
 */
const COMPLETE: Listing = {
  ...{ name: 'Rain', description: ' ', subject: 's', language: 'l', gradeLevels: ['5'], regions: ['r'] },
  ...{ priceType: 'PAID', isVendorSetup: true },
}

// The limits themselves are allowed: '0.9' is 90 cents and passes, '0.89' is 89 and fails.
// Unreadable text gives priceRequired alone, because the limit rule lets a missing price through.
test.each([
  ['0.89', ['minPriceError']],
  ['0.9', []],
  [' 5 ', []],
  ['2,50', []],
  ['100000.00', []],
  ['100000.01', ['minPriceError']],
  ['-3', ['minPriceError']],
  ['1,000', []],
  ['1,00.0', ['priceRequired']],
  ['abc', ['priceRequired']],
])('the price "%s"', (text, faults) => {
  expect(findListingFaults({ ...COMPLETE, cents: readPrice(text) }).map(({ text }) => text)).toEqual(faults)
})

test('a free listing needs neither a price nor a vendor account, but everything else', () => {
  const faults = findListingFaults({ name: ' ', priceType: 'FREE', isVendorSetup: false })
  expect(faults.map(({ field }) => field)).toEqual([
    'name',
    'description',
    'subject',
    'gradeLevels',
    'language',
    'regions',
  ])
})
