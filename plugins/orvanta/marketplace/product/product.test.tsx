// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { OrderRecord } from '#tenant-server/contract/marketplace.ts'
import { detectPlatform, withTimeStamp } from '../downloads/platforms.ts'
import { OrderReceipt } from '../orders/OrderReceipt.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import type { Review } from '../storefront/StorefrontService.ts'
import { offerOf, type Viewer } from './offerOf.ts'
import { ProductSpecs } from './ProductSpecs.tsx'
import { ProductStore } from './ProductStore.ts'
import { RatingBreakdownDropdown } from './reviews/RatingBreakdownDropdown.tsx'
import { RatingList } from './reviews/RatingList.tsx'
import { SocialShare } from './SocialShare.ts'

/**
 * Cases spread these fields over a free, listed lesson, so a row names only what differs from
 * that.
 */
const paid = { priceType: 'PAID', price: { amount: 2.5 }, isProtected: true }
const bought = { ...paid, purchasedOn: 1, currentUserMayTake: true }
/**
 * Replaces the type as well as the price type, so the two subscription cases are about a link and
 * not a lesson.
 */
const subscription = { priceType: 'SUBSCRIPTION', objectType: 'URL' }

// A row holds the kind of product, the role, the changed fields, the expected actions and whether
// the purchase is shown. The actions are compared as an array, so their order counts too. The
// first two columns fill the title.
test.each<[string, Viewer['role'], object, string[], boolean]>([
  ['a free lesson', 'VISITOR', {}, ['login-to-download', 'login-to-add'], false],
  ['a free lesson', 'STUDENT', {}, [], false],
  ['a free lesson', 'STAFF', { currentUserMayTake: true }, ['download', 'present', 'add-to-resources'], false],
  ['a free pack', 'STAFF', { currentUserMayTake: true, objectType: 'LEARNINGPACK' }, ['add-to-resources'], false],
  ['a paid lesson', 'VISITOR', paid, [], true],
  ['a paid lesson', 'STUDENT', paid, [], false],
  ['their own paid lesson', 'STAFF', { ...paid, currentUserIsAuthor: true, currentUserMayTake: true }, [], false],
  ['a bought lesson that is gone', 'STAFF', { ...bought, isListed: false }, ['present', 'add-to-resources'], true],
  ['a bought PDF', 'STAFF', { ...bought, objectType: 'PDF' }, ['download', 'add-to-resources'], true],
  ['a subscription', 'STAFF', subscription, ['subscribe'], false],
  ['a subscription', 'VISITOR', subscription, ['login-to-add'], false],
])('%s is offered to a %s', (_, role, fields, actions, showsPurchase) => {
  // The role is set on the signed-in user as well as passed to offerOf, so both sources agree
  // whichever is read.
  UserStore.user = UserSchema({ userType: role, permissions: ['LESSON_ACCESS'] })
  // The row's fields come last and win: "a bought PDF" ends up as a listed PDF at 2.5 that was
  // purchased and may be taken.
  const product = { objectType: 'LESSON', priceType: 'FREE', isListed: true, ...fields } as ProductDetails
  expect(offerOf(product, { role, isKestrionBrowser: false })).toEqual({ actions, showsPurchase })
})

test('inside the add-in a product is copied once, however often and in how many visits it is inserted', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  const insertObject = vi.fn()
  vi.spyOn(orVantaAppQuery, 'isPptPlugin').mockReturnValue(true)
  // Assigned and not spied on, because a spy needs a method that is already there.
  Object.assign(orVantaAppQuery, { insertObject })
  const { id } = server.db.one<{ id: string }>("SELECT id FROM product WHERE name LIKE 'French verbs%'")!
  // A visit builds a new store and loads it, so nothing that an earlier store remembers can help
  // it.
  const visit = async () => {
    const store = new ProductStore(id, { role: 'STAFF', isKestrionBrowser: true })
    await store.load()
    expect(store.offer.actions.at(-1)).toBe('insert-to-ppt')
    return store
  }
  const first = await visit()
  // The first two rounds use one store again, the third opens a new one. That covers repeated
  // presses within a visit as well as a later visit.
  for (const open of [() => first, () => first, visit]) await (await open()).onItemActionDidClick('insert-to-ppt')
  // The column alias gives a row the same keys, in the same order, as the object that is inserted.
  // The comparison below is between JSON texts, so the order of the keys matters.
  const copies = server.db.all(
    'SELECT id, object_type AS objectType FROM drive_entry WHERE from_product = ? AND place IS NOT NULL',
    id,
  )
  // With one copy this expects three calls, each with a single argument: the JSON of that same
  // copy.
  expect(insertObject.mock.calls).toEqual(
    [copies, copies, copies].map((one) => one.map((copy) => JSON.stringify(copy))),
  )
  // Without this check, a second copy would merely lengthen the expected calls above.
  expect(copies).toHaveLength(1)
})

test('a lesson that brings an assessment says so before it is bought, too', async () => {
  await render(<ProductSpecs itemData={{ objectType: 'LESSON', hasAssessment: true } as ProductDetails} />)
  expect(document.querySelector('.product-specs dd')?.textContent).toBe('Lesson with assessment')
})

// An item without a product type reads "Lesson", and a refunded order shows dashes where a paid
// one shows amounts.
test.each([
  ['PAID', undefined, ['Lesson', '1', '$0.90', '$0.90', '', '$5.00']],
  ['REFUNDED', 'RUBRIC', ['Rubric', '1', '-', '-', '', '-']],
])('the receipt of a %s order', async (paymentStatus, productType, cells) => {
  const items = [
    { title: 'First', price: 0.9, productType },
    { title: 'Second', price: 4.1 },
  ]
  await render(<OrderReceipt order={{ paymentStatus, items, totalPrice: 5 } as OrderRecord} />)
  expect([...document.querySelectorAll('td')].map(({ textContent }) => textContent)).toEqual(['First', ...cells])
})

test('reviews stay until those of the next page have come', async () => {
  const pageOf = (review: string) => ({ data: [{ id: review, review }], totalPages: 2 }) as RestEnvelope<Review[]>
  // The test settles this promise itself, which holds the second page back long enough to look at
  // the list in between.
  const next = withResolvers<RestEnvelope<Review[]>>()
  // The first call answers at once and the second waits. Both pages report two in all, since the
  // list shows page buttons only for more than one.
  const dataService = vi.fn().mockResolvedValueOnce(pageOf('First')).mockReturnValueOnce(next.promise)
  await render(<RatingList dataService={dataService} />)
  const shown = () => [...document.querySelectorAll('.ov-commentbox-contnr')].map(({ textContent }) => textContent)
  await press('2')
  expect(shown()).toEqual(['First'])
  await act(async () => next.resolve(pageOf('Second')))
  expect(shown()).toEqual(['Second'])
  // Pages are requested from zero, so button 2 asks for page 1. Two calls in all also show that
  // rendering again doesn't fetch again.
  expect(dataService.mock.calls).toEqual([
    [0, 20],
    [1, 20],
  ])
})

test('a shared text is encoded whole', () => {
  // encodeURIComponent leaves ' ( ) * and ! as they are, so these are the characters worth
  // testing. The end anchor makes sure that nothing of the text is lost or follows it.
  expect(SocialShare.handleTwitterLink("it's (a) *&!")).toMatch(/&text=it%27s%20%28a%29%20%2A%26%21$/)
})

// The two Linux rows differ in what the user agent says of Android, and a browser that tells
// nothing yields undefined. Touch points stay at zero, so only the platform and the user agent
// vary.
test.each([
  ['MacIntel', 'Mozilla/5.0 (Macintosh)', 'MAC'],
  ['iPad', '', 'IOS'],
  ['Linux armv8l', 'Mozilla/5.0 (Linux; Android 14)', 'ANDROID'],
  ['Linux x86_64', '', 'LINUX'],
  ['', '', undefined],
])('the downloads take "%s" for what it is', (platform, userAgent, found) => {
  expect(detectPlatform({ platform, userAgent, maxTouchPoints: 0 })).toBe(found)
})

test('a press shows how many gave each star, and the next hides it, also where a press gives no focus', async () => {
  await render(<RatingBreakdownDropdown rating={4} />)
  const button = document.querySelector<HTMLElement>('.product-rating button')!
  for (const isOpen of ['true', 'false', 'true']) {
    // A scripted click moves no focus, so the handlers for focus and blur stay out of it and the
    // click alone must open, close and open again.
    await act(async () => button.click())
    expect(button.getAttribute('aria-expanded')).toBe(isOpen)
  }
})

// The time joins an existing query with "&" and goes before the fragment, as anything after "#"
// isn't sent to the server.
test.each([
  ['a.exe', 'a.exe?ts=7'],
  ['a.exe?bits=64#top', 'a.exe?bits=64&ts=7#top'],
])('the download %s gets its time', (link, address) => {
  expect(withTimeStamp(link, 7)).toBe(address)
})
