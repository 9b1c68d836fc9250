/*
 * Checks which expiry label prepareItem gives for a subscription's status and end date.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { DriveResource } from '../services/DriveResource.ts'
import { prepareItem } from './prepareItem.ts'

Object.assign(lang, root)

const DAY = 86_400_000

// The withdrawn case still has a day left, so its label can come only from the status; the pattern
// for a running one leaves the date open.
test.each([
  ['runs', 'ACTIVE', DAY, /^Expires \d/],
  ['has run out', 'EXPIRED', -DAY, /^Expired$/],
  ['was withdrawn before its end', 'DELETED', DAY, /^Removed from the marketplace$/],
])('a subscription that %s says so', (_, status, left, label) => {
  const subscriptionInfo = { status, expirationDate: Date.now() + left }
  const item = { id: 'e', name: 'Maps', objectType: 'URL', subscriptionInfo } as DriveResource
  expect(prepareItem(item).expirationDate).toMatch(label)
})
