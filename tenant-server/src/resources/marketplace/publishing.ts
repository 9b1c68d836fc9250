/*
 * Answers the requests with which staff offer drive entries on the marketplace, follow that work,
 * take products back and set their payout address. Publishing takes two requests: the first checks
 * and changes the entry in one transaction, starts a job and hands out the job's id, and
 * publishStatus then reads the job by that id. Requests that act on an existing product pass
 * through requireOwnProduct, so that only its author gets further. The product lookup is open to
 * any signed-in user and follows the looser rule of requireProduct.
 */
import { z } from 'zod'
import { isEmailAddress } from '#drive/details/emailAddresses.ts'
import { isOfKind } from '#drive/services/componentTypes.ts'
import { findListingFaults, LONGEST_REASON, offeredPriceTypes, toCents } from '#marketplace/publishing/listingRules.ts'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { cleanName } from '../../http/cleanName.ts'
import { id } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { PROPERTY_FIELDS, readProperties } from '../drive/core/properties.ts'
import { requireRight } from '../drive/core/rightsOf.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { findJob } from '../jobs/jobStatus.ts'
import { describePublishing } from './describePublishing.ts'
import { publishJob } from './jobs.ts'
import { findProduct, frozenEntryOf } from './products.ts'
import { requirePublishable, withdrawProduct } from './publishProduct.ts'
import { isAuthor, requireProduct } from './rights.ts'
import { countSubscribers } from './subscriptions.ts'
import { findPayoutAddress, savePayoutAddress } from './vendors.ts'

/**
 * The name is cleaned and trimmed before its length is checked, so the limit of 255 applies to
 * what would be stored, not to what was typed. A listing without a price type is a free one.
 */
const LISTING = {
  ...PROPERTY_FIELDS,
  driveEntryId: id,
  /** The product that the page renews. */
  productId: z.coerce.string().optional(),
  name: z.string().overwrite(cleanName).trim().max(255).optional(),
  priceType: z.enum(['FREE', 'PAID', 'SUBSCRIPTION']).default('FREE'),
  price: z.number().optional(),
  protectItem: z.boolean().optional(),
  comment: z.string().max(LONGEST_REASON).optional(),
}

/**
 * A job that ended with errors counts as published too; only a failed one is reported as such.
 */
const PUBLISH_STATUS = {
  running: 'PENDING',
  completed: 'PUBLISHED',
  completed_with_errors: 'PUBLISHED',
  failed: 'FAILED',
}

/** An author's side of the marketplace. */
export const publishing = resource({
  /** For the first time, and anew. */
  'POST /drive/publish': {
    access: 'staff',
    body: LISTING,
    answer: (call) => call.db.together(() => ({ publishTrackerId: startPublishing(call, call.body) })),
  },
  'POST /drive/publishStatus': {
    access: 'staff',
    body: { publishTrackerId: id },
    answer: ({ db, user, body }) => {
      const job = findJob(db, body.publishTrackerId)
      // A missing job has no owner and so differs from the user as well. Unknown ids, jobs of
      // others and jobs of another kind thus get the same refusal.
      if (job?.ownerId !== user.id || job.kind !== publishJob.name) throw refusal(403, MESSAGE_KEYS.accessDenied)
      return { status: PUBLISH_STATUS[job.status], productId: job.result.productId }
    },
  },
  'POST /drive/unpublish': {
    access: 'staff',
    body: { driveEntryId: id },
    answer: (call) => {
      const entry = requireRight(call, call.body.driveEntryId, 'read')
      // Taking back one's own entry that has no product succeeds without doing anything. Another
      // author's entry goes on to the ownership check, since the right to read it isn't enough to
      // withdraw it.
      if (!entry.productId && entry.authorId === call.user.id) return
      const product = requireOwnProduct(call, entry.productId ?? '')
      // This has to come before the withdrawal, which would otherwise be asked to turn a revoked
      // product into an unpublished one.
      if (product.status === 'REVOKED') throw refusal(403, MARKET_KEYS.revoked)
      withdrawProduct(call, product, 'UNPUBLISHED')
    },
  },
  'POST /drive/activeSubscribers': {
    access: 'staff',
    body: { productId: id },
    answer: (call) => countSubscribers(call.db, requireOwnProduct(call, call.body.productId), call.now),
  },
  /** Whoever sees the author's entry sees how it is offered, also once it has been revoked. */
  'GET /storeservice/product/:id': {
    access: 'signed-in',
    answer: (call) => {
      const found = findProduct(call.db, call.params.id)
      // Everything that isn't revoked goes through requireProduct, which also refuses when nothing
      // was found.
      const product = found?.status === 'REVOKED' ? found : requireProduct(call, found)
      const { cents, priceType, publishedAt } = product
      // Protection is read from the frozen copy, not from the entry that the author goes on
      // editing.
      const protectedItem = frozenEntryOf(call.db, product).protected
      return { price: cents / 100, priceType, publishedOn: publishedAt, protectedItem }
    },
  },
  'GET /storeservice/vendor/find': {
    access: 'staff',
    answer: ({ db, user }) => ({ payPalEmail: findPayoutAddress(db, user.id) ?? '' }),
  },
  'GET /storeservice/vendor/paid/account/complete': {
    access: 'staff',
    // Tells only whether there is an address, not which.
    answer: ({ db, user }) => !!findPayoutAddress(db, user.id),
  },
  'POST /storeservice/vendor/save': {
    access: 'staff',
    body: { payPalEmail: z.string().trim().max(254).default('') },
    answer: ({ db, user, body: { payPalEmail } }) => {
      const invalid = MARKET_KEYS.invalidPayoutAddress
      if (!isEmailAddress(payPalEmail)) throw refusal(400, invalid).at(invalid)
      savePayoutAddress(db, user.id, payPalEmail)
      return { payPalEmail }
    },
  },
})

/** The listing becomes the entry's own name and properties. Call it in a transaction: a refusal takes them back. */
function startPublishing(call: Call & Actor, sent: Read<typeof LISTING>): string {
  const { db, user, settings } = call
  const { priceType, protectItem: protect, comment } = sent
  const own = requirePublishable(call, sent.driveEntryId)
  // Another window has taken it back meanwhile.
  if (sent.productId && sent.productId !== own.productId) throw refusal(409, MARKET_KEYS.notFound)
  // The entry is changed before the remaining checks because they judge the name and properties it
  // has afterwards, including those that this request didn't send.
  const entry = updateEntry(call, own, { name: sent.name, properties: readProperties(sent) })
  // On a first publication nothing is found, and both conditions below that look at the earlier
  // price type are false.
  const published = findProduct(db, entry.productId)
  const offered = offeredPriceTypes({
    objectType: entry.objectType,
    hasAuthenticatedContent: describePublishing(db, entry).hasAuthenticatedContent,
    isFreeAndPublished: published?.priceType === 'FREE',
    // What is on sale can be renewed when the school has stopped selling.
    canPublishPaidProducts: !!settings.payments || published?.priceType === 'PAID',
    allowSubscriptionPublish: user.userIsPublisher,
  })
  if (!offered.includes(priceType)) throw refusal(400, MARKET_KEYS.priceType).at('priceType')
  // Only a paid listing keeps its price: a price of 5 sent with FREE or SUBSCRIPTION becomes 0
  // cents.
  const cents = priceType === 'PAID' ? toCents(sent.price) : 0
  const isVendorSetup = !!findPayoutAddress(db, user.id)
  // Several faults may be found, but the refusal names the first alone, with the field it belongs
  // to.
  const [fault] = findListingFaults({ ...entry.properties, name: entry.name, priceType, cents, isVendorSetup })
  if (fault) throw refusal(400, 'error.invalid.request').at(fault.field, `drive.details.errors.${fault.text}`)
  // A flipchart has pages only once it is a lesson.
  if (isOfKind(entry.objectType, 'FLIPCHART') && !entry.properties.thumbnailResource) {
    throw refusal(400, MARKET_KEYS.flipchartWithoutPictures)
  }
  const input = { entryId: entry.id, priceType, cents: cents ?? 0, protect, comment }
  // The owner given here is the one that publishStatus compares with the caller, and the returned
  // id is its publishTrackerId.
  return call.jobs.start(publishJob, { ownerId: user.id, input })
}

/**
 * A product that doesn't exist and one by another author are refused alike, so the answer doesn't
 * reveal which ids are in use. Administrators get no exception here, unlike in accessTo.
 */
function requireOwnProduct({ db, user }: Actor, id: string) {
  const product = findProduct(db, id)
  if (!product || !isAuthor(user, product)) throw refusal(403, MESSAGE_KEYS.accessDenied)
  return product
}
