/*
 * Takes purchases, free copies and subscriptions through the marketplace by the routes that a
 * browser would call, and checks who pays, who gets a copy and what may be done with it. openShop
 * starts a market with a signed-in buyer and one paid product. A purchase goes from checkOut,
 * which yields an order id, to settle, which takes the money and starts a job that makes the copy.
 * Tests that look for copies therefore wait until the jobs are idle. The payment side keeps its
 * orders in memory, where tests can change them between the two steps or count the charges.
 */
import { createPublicKey, verify } from 'node:crypto'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import { type Ask, startTestServer, temporaryFolder } from '../../testServer.ts'
import FREE_COPIES from '../drive/202701012155-free-copies.sql?raw'
import { changeMembers } from '../drive/changeMembers.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { addSharedFolder, setMembers } from '../drive/core/members.ts'
import { moveEntry } from '../drive/core/moveEntry.ts'
import { rootOf } from '../drive/core/rootOf.ts'
import { invite } from '../drive/invitations.ts'
import { actorFor } from '../drive/testDrive.ts'
import { readLesson } from '../lessons/records.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import type { StandInOrder } from './payment/standInPayments.ts'
import { findProduct } from './products.ts'
import { LISTING, marketOf, openMarket, settle } from './testMarket.ts'

const DAY = 24 * 60 * 60_000
/**
 * The server's present has to lie within this range, or the sales made in a test would be missing
 * from the report.
 */
const dateRange = { startDate: '2026-01-01T00:00:00.000Z', endDate: '2026-12-31T23:59:59.999Z' }
const salesOf = async (ask: Ask) =>
  (await ask('POST /storeservice/reporting/vendor/salesAndEarnings', { dateRange })).data

/**
 * With a file the database outlives its server, which the restart test needs.
 */
async function openShop(file?: string) {
  const market = await openMarket({ file })
  const { signIn, db } = market.server
  const unpublish = async (productId: string) => {
    // Callers know the product, but the route wants the drive entry that it was published from.
    const id = db.value<string>('SELECT source_id FROM product WHERE id = ?', productId)!
    await (await signIn('publisher'))('POST /drive/unpublish', { driveEntryId: id })
  }
  // Counts only completed orders, so those that were opened and never paid, cancelled or left
  // pending don't add up as charges.
  const charges = () => [...market.payments.orders.values()].filter(({ status }) => status === 'COMPLETED').length
  return { ...market, buyer: await signIn('teacher'), slope: market.productOf('How steep'), unpublish, charges }
}

test('a purchase charges and copies once, and its receipt and its sale go to their owners', async () => {
  const { server, buyer, slope, returns, checkOut, copiesOf, charges, unpublish } = await openShop()
  const [vendor, other] = [await server.signIn('publisher'), await server.signIn('teacher2')]
  // Both orders are made before either is paid, as from two open tabs. Refusing only new orders
  // would let the second one through.
  const [orderId, secondTab] = [await checkOut(buyer, slope), await checkOut(buyer, slope)]
  expect((await settle(other, orderId)).status).toBe(403)
  // Settles the same order twice at once. Both answers must name the same job, as a second job
  // would mean a second copy.
  const answers = await Promise.all([settle(buyer, orderId), settle(buyer, orderId)])
  const [{ jobId }] = answers[0].data as [{ jobId: string }]
  expect(answers[1].data).toMatchObject([{ paymentStatus: 'PAID', jobId }])
  expect((await settle(buyer, secondTab)).errorMsgKeys).toEqual([MARKET_KEYS.alreadyBought])
  const again = await buyer('POST /storeservice/order/create', { productIds: [slope], ...returns })
  expect(again.errorMsgKeys).toEqual([MARKET_KEYS.alreadyBought])
  // The copy is made by a job after the answer, so it can't be counted before the jobs are idle.
  await server.jobs.whenIdle()
  expect([charges(), copiesOf(slope)]).toMatchObject([1, [{ protected: 1 }]])
  expect((await buyer(`GET /job/${jobId}`)).data).toMatchObject({ categoryObjectId: copiesOf(slope)[0]!.id })

  expect((await other(`GET /storeservice/order/${orderId}/receipt`)).status).toBe(403)
  expect(await salesOf(other)).toEqual({ items: [], totalSales: 0, totalEarnings: 0 })
  // Of the price of 2.5 the seller gets 2.1. The 0.4 appears both as fee and as commission but is
  // taken off once, or only 1.7 would be left.
  expect(await salesOf(vendor)).toMatchObject({
    items: [{ price: 2.5, extraFee: 0.4, commission: 0.4, earnings: 2.1 }],
    totalSales: 2.5,
    totalEarnings: 2.1,
  })
  expect((await vendor('GET /storeservice/reporting/vendor/payoutInformation')).data).toMatchObject({
    mtdSalesEarnings: { sales: 2.5, earnings: 2.1 },
  })

  await unpublish(slope)
  const published = await vendor('POST /storeservice/reporting/vendor/publishedItems', { pageSize: 1 })
  // An unpublished product stays in its seller's report with its one download, marked as deleted.
  expect(published.data).toMatchObject([{ productId: slope, deleted: true, downloadCount: 1 }])
  const id = server.db.value<string>("SELECT id FROM account WHERE login = 'publisher'")
  // Goes one step further and deletes the seller's account. The buyer's download, receipt and list
  // of purchases mustn't depend on it.
  expect((await (await server.signIn('admin'))('POST /staff/delete', { id })).status).toBe(200)
  await buyer(`POST /storeservice/order/${orderId}/download`)
  await server.jobs.whenIdle()
  // Downloading again makes a further copy beside the first, hence two.
  expect(copiesOf(slope)).toHaveLength(2)
  const receipt = { items: [{ title: 'How steep is the line?', price: 2.5 }], totalPrice: 2.5, paymentStatus: 'PAID' }
  expect((await buyer(`GET /storeservice/order/${orderId}/receipt`)).data).toMatchObject(receipt)
  expect((await buyer('POST /storeservice/order/purchases', {})).data).toMatchObject([receipt])
  expect((await buyer('POST /store/list', { filter: { publisherType: 'PUBLISHERS' } })).data).toEqual([])
})

type Shop = Awaited<ReturnType<typeof openShop>>
/**
 * Takes the first order there is, so it fits only tests that have made a single one. It hands out
 * the object itself, and a change to it is what the server gets to see when it settles.
 */
const unitOf = ({ payments }: Shop): StandInOrder['purchase_units'][0] =>
  [...payments.orders.values()][0]!.purchase_units[0]

// Each row has a name, the button that the buyer presses, and what happens between that and the
// settling. The third part gets the whole shop, so it can change the order, the outcome or the
// product.
test.each<[string, 'approve' | 'cancel', (shop: Shop) => unknown]>([
  ['was cancelled', 'cancel', () => {}],
  ['is declined', 'approve', ({ payments }) => Object.assign(payments, { outcome: 'DECLINED' })],
  ['has another amount', 'approve', (shop) => Object.assign(unitOf(shop).amount, { value: '0.25' })],
  ['has another currency', 'approve', (shop) => Object.assign(unitOf(shop).amount, { currency_code: 'MXN' })],
  ['has another payee', 'approve', (shop) => Object.assign(unitOf(shop).payee, { email_address: 'me@example.org' })],
  ['is for what has gone meanwhile', 'approve', ({ unpublish, slope }) => unpublish(slope)],
])('a payment that %s gives nothing, whatever the page says', async (_, button, meanwhile) => {
  const shop = await openShop()
  const { server, buyer, slope } = shop
  const orderId = await shop.checkOut(buyer, slope, button)
  // Some rows return a plain value and the last one a promise. Awaiting suits both, and makes sure
  // that the product is gone before the order is settled.
  await meanwhile(shop)
  // All rows expect the same key, so the buyer isn't told which of the checks has failed.
  expect((await settle(buyer, orderId)).errorMsgKeys).toEqual([MARKET_KEYS.paymentRefused])
  expect((await buyer(`POST /storeservice/order/${orderId}/download`)).status).not.toBe(200)
  await server.jobs.whenIdle()
  // Waiting for the jobs comes first, because a copy started by mistake would otherwise turn up
  // only after this check.
  expect([shop.charges(), shop.copiesOf(slope)]).toEqual([0, []])
  expect((await buyer('POST /storeservice/order/purchases', {})).data).toEqual([])
})

test('nobody is charged for what has become free while they approved', async () => {
  const { server, buyer, slope, checkOut, publish, charges } = await openShop()
  const orderId = await checkOut(buyer, slope)
  // Publishes the same source again at no price. The order still names the old price, so settling
  // has to look at the product as it is now.
  await publish(await server.signIn('publisher'), findProduct(server.db, slope)!.sourceId!, { priceType: 'FREE' })
  await settle(buyer, orderId)
  expect(charges()).toBe(0)
})

test('what was bought gets into nothing that colleagues open, and its cards into no other lesson', async () => {
  const { server, buyer, slope, checkOut, copiesOf } = await openShop()
  const { db, jobs } = server
  const actor = actorFor(db, 'teacher')
  await settle(buyer, await checkOut(buyer, slope))
  await jobs.whenIdle()
  const { id, objectId } = copiesOf(slope)[0]!
  const add = (objectType: string, folderId?: string) => addEntry(actor, { objectType, name: 'Week 1', folderId })
  // Three places that colleagues reach in different ways: a folder shared with everyone, one with
  // an invitation by mail, and a pack that is linked from elsewhere.
  const [shared, mailed, pack] = [add('CATEGORY'), add('CATEGORY'), add('LEARNINGPACK')]
  await buyer('POST /drive/share', { idList: [shared.id], sharing: 'EVERYONE' })
  invite(db, mailed, 'teacher2@demo-school.example')
  // The pack itself lies in no shared folder. It is linked into another pack inside the team's
  // folder, so looking only at the folders above it would miss this.
  linkEntry(actor, pack, add('LEARNINGPACK', addSharedFolder(actor, 'Team').id).id)

  // The first target is a new folder inside the shared one, so the sharing has to be found further
  // up. The route is passed to `expect` to show which of the three has failed.
  for (const [route, body] of [
    ['POST /drive/move', [{ id, categoryId: add('CATEGORY', shared.id).id }]],
    ['POST /drive/copy', { idList: [id], categoryId: mailed.id }],
    ['POST /learningpack/attach/learningobject', { sourceCategoryObjectId: id, destinationCategoryObjectId: pack.id }],
  ] as const) {
    expect((await buyer(route, body)).errorMsgKeys, route).toEqual(['error.drive.item.bought.shared'])
  }
  // The same entry may move to a folder that nobody else opens, so the refusals above come from
  // the target and not from moving as such.
  expect((await buyer('POST /drive/move', [{ id, categoryId: add('CATEGORY').id }])).status).toBe(200)

  // Tries a single card instead of the whole lesson: the last one of the bought lesson, to go into
  // a lesson that the teacher made.
  const card = {
    cardId: readLesson(db, objectId)!.cards.at(-1)!.id,
    lessonId: storeLesson(actor, { name: 'Mine' }).objectId,
  }
  expect((await buyer('POST /card/copyToLesson', card)).status).toBe(403)
})

test('what is free for all goes where colleagues open it, unless something bought lies beside it', async () => {
  const { server, buyer, slope, checkOut, copiesOf, productOf } = await openShop()
  const actor = actorFor(server.db, 'teacher')
  const water = productOf('water cycle')
  await buyer(`POST /store/product/${water}/add`)
  await settle(buyer, await checkOut(buyer, slope))
  await server.jobs.whenIdle()
  const [free, bought] = [copiesOf(water)[0]!, copiesOf(slope)[0]!]
  const team = addSharedFolder(actor, 'Team')
  // The author of what is free may be a colleague, who has the original.
  setMembers(server.db, team, [actor.user.id, findProduct(server.db, water)!.authorId!])
  // A private folder at first. It is shared and made private again below, to test the contents
  // when sharing and the target when moving.
  const unit = addEntry(actor, { objectType: 'CATEGORY', name: 'Unit water' })
  const move = async (id: string, categoryId: string) =>
    (await buyer('POST /drive/move', [{ id, categoryId }])).errorMsgKeys
  const share = async (sharing: string) =>
    (await buyer('POST /drive/share', { idList: [unit.id], sharing })).errorMsgKeys

  // The calls run from left to right: the free copy goes into the team's folder, then on into the
  // unit, which is then shared with what it holds.
  expect([await move(free.id, team.id), await move(free.id, unit.id), await share('EVERYONE')]).toEqual([[], [], []])
  // The unit must be private again before the bought copy goes in, or that move would be refused
  // already.
  expect((await share('PRIVATE')).concat(await move(bought.id, unit.id))).toEqual([])
  const refused = ['error.drive.item.bought.shared']
  // The unit now holds both copies. Sharing it and moving it into the team's folder are refused
  // alike, as either would show the bought one to colleagues.
  expect([await share('EVERYONE'), await move(unit.id, team.id)]).toEqual([refused, refused])
})

test('what a teacher has taken for free and adapted stays theirs in a colleague’s folder', async () => {
  const { server, buyer, copiesOf, productOf } = await openShop()
  const { db, jobs } = server
  const [actor, maker, colleague] = [actorFor(db, 'teacher'), actorFor(db, 'teacher2'), await server.signIn('teacher2')]
  const water = productOf('water cycle')
  await buyer(`POST /store/product/${water}/add`)
  await jobs.whenIdle()
  const { id } = copiesOf(water)[0]!
  const team = addSharedFolder(maker, 'Team')
  // The author of what is free may be a member, who has the original.
  setMembers(db, team, [actor.user.id, findProduct(db, water)!.authorId!])
  // Both folders belong to the colleague's team, so the copy lies in somebody else's folder from
  // the first move on.
  const [unit, later] = ['Unit water', 'Later'].map((name) =>
    addEntry(maker, { objectType: 'CATEGORY', name, folderId: team.id }),
  )
  const move = async (ask: Ask, categoryId?: string) =>
    (await ask('POST /drive/move', [{ id, categoryId }])).errorMsgKeys
  expect(await move(buyer, later!.id)).toEqual([])
  // Being able to open the folder doesn't let the colleague carry the copy off into their own
  // drive.
  expect(await move(colleague, rootOf(maker).id)).toEqual(['error.drive.item.move.colleague'])

  await buyer('POST /drive/protect', { idList: [id], protectedState: true })
  expect(await move(buyer, unit!.id)).toEqual([])
  // The taker can lift the protection, which shows that the copy counts as theirs even while it
  // lies in the colleague's folder.
  expect((await buyer('PUT /drive/item/set/unprotected', { id })).status).toBe(200)
  const publishing = await buyer('POST /drive/publish', { ...LISTING, driveEntryId: id })
  // Owning the copy isn't enough to publish it, and its details still name the product's author.
  expect(publishing.errorMsgKeys).toEqual([MARKET_KEYS.notOwnWork])
  const { data } = await buyer('POST /drive/item/details', { categoryObjectId: id })
  expect(data).toMatchObject({ authorProfile: { globalId: findProduct(db, water)!.authorId } })

  expect((await colleague('POST /drive/delete', [{ id: unit!.id }])).errorMsgKeys).toEqual([])
  // Deleting the folder doesn't take the copy with it. The copy goes back to the drive of its
  // owner, who had no part in the deletion.
  expect(findEntry(db, id)).toMatchObject({ deleted: false, place: 'user_drive', ownerId: actor.user.id })
})

test('who leaves a shared folder takes along what they have taken for free, and the others keep a copy', async () => {
  const { server, buyer, copiesOf, productOf } = await openShop()
  const { db, jobs } = server
  const [actor, maker] = [actorFor(db, 'teacher'), actorFor(db, 'teacher2')]
  const water = productOf('water cycle')
  await buyer(`POST /store/product/${water}/add`)
  await jobs.whenIdle()
  const team = addSharedFolder(maker, 'Team')
  setMembers(db, team, [actor.user.id])
  // Goes on with the id that the move returns, as the checks below need the entry as it is in the
  // team's folder.
  const { id } = moveEntry(actor, copiesOf(water)[0]!.id, team.id)
  // An empty list takes out the only member that was added, while the folder's maker stays.
  await changeMembers(maker, team, [])
  expect(findEntry(db, id)?.ownerId).toBe(actor.user.id)
  // The folder still has one entry from the same product, now in the maker's name, so those who
  // stay lose nothing.
  expect(listChildren(db, team)).toMatchObject([{ fromProduct: water, authorId: maker.user.id }])
})

test('what was taken for free before belongs to its taker, and what was bought stays its seller’s', async () => {
  const { server, buyer, slope, checkOut, copiesOf, productOf } = await openShop()
  const { db, jobs } = server
  const water = productOf('water cycle')
  await buyer(`POST /store/product/${water}/add`)
  await settle(buyer, await checkOut(buyer, slope))
  await jobs.whenIdle()
  // Gives two authors for a product: that of the taker's copy, and that of the entry which the
  // product itself is made from. The second shows whether the SQL touches more than copies.
  const authorsOf = (id: string) =>
    [copiesOf(id)[0]!.id, findProduct(db, id)!.entryId].map((id) => findEntry(db, id)?.authorId)
  const [author, seller] = [water, slope].map((id) => findProduct(db, id)!.authorId)
  // Gives the free copy the product's author, which is the state that the SQL has to find and
  // change. The bought copy has its seller as author already.
  db.run('UPDATE drive_entry SET author_id = ? WHERE from_product = ?', author!, water)
  db.run(FREE_COPIES)
  // Only the first of the four changes: the free copy now belongs to the teacher. The product's
  // own entry and both entries of the bought one keep their authors.
  expect([authorsOf(water), authorsOf(slope)]).toEqual([
    [actorFor(db, 'teacher').user.id, author],
    [seller, seller],
  ])
})

test('a pending payment gives the product once the money has come', async () => {
  const shop = await openShop()
  const { buyer, slope, payments } = shop
  payments.outcome = 'PENDING'
  const orderId = await shop.checkOut(buyer, slope)
  // The comparison is exact, so the answer has no job id, and no copy is on its way while the
  // money is pending.
  expect((await settle(buyer, orderId)).data).toEqual([
    { orderId, orderCode: expect.any(String), paymentStatus: 'PENDING' },
  ])
  // The route by which free products are taken mustn't be a way round the pending payment.
  expect((await buyer(`POST /store/product/${slope}/add`)).status).toBe(403)
  // The money arrives on the payment side only. The server learns of it when the same order is
  // settled again.
  unitOf(shop).payments!.captures[0]!.status = 'COMPLETED'
  expect((await settle(buyer, orderId)).data).toMatchObject([{ paymentStatus: 'PAID' }])
})

test('money that was taken just before a restart is not taken again', async () => {
  // The second server has to open the same database, so it lies in a file.
  const file = join(temporaryFolder(), 'school.sqlite')
  const { server, payments, buyer, slope, checkOut, charges } = await openShop(file)
  // The charge goes through but its answer gets lost, so the server can't tell the buyer whether
  // money was taken.
  payments.outcome = 'LOST'
  expect((await settle(buyer, await checkOut(buyer, slope))).errorMsgKeys).toEqual([MARKET_KEYS.paymentUnreachable])
  await server.close()

  // Uses the same payment side as before, which still has the completed order. `charges` therefore
  // counts across both servers.
  const restarted = await startTestServer({ file, payments: payments.settings })
  const { returns, copiesOf } = marketOf(restarted)
  const again = await (await restarted.signIn('teacher'))('POST /storeservice/order/create', {
    productIds: [slope],
    ...returns,
  })
  await restarted.jobs.whenIdle()
  // The new order is refused because the first one was paid after all. There is one charge and one
  // copy, so the buyer has what the lost answer was about.
  expect([again.errorMsgKeys, charges(), copiesOf(slope).length]).toEqual([[MARKET_KEYS.alreadyBought], 1, 1])
})

test('an order is for a paid product of somebody else, and leads back to this school', async () => {
  const { server, buyer, slope, returns, productOf, payments } = await openShop()
  // Each row changes one thing about a valid order. A return address that doesn't lead to this
  // school gives 400, and a product or person that doesn't fit gives 403.
  for (const [ask, changes, status] of [
    [buyer, { successUrl: 'https://elsewhere.example/orvanta/' }, 400],
    [buyer, { cancelUrl: 'javascript:alert(1)' }, 400],
    [buyer, { productIds: [productOf('water cycle')] }, 403],
    [await server.signIn('publisher'), {}, 403],
    [await server.signIn('student1'), {}, 403],
  ] as const) {
    expect((await ask('POST /storeservice/order/create', { productIds: [slope], ...returns, ...changes })).status).toBe(
      status,
    )
  }
  // The refusals come before the payment side is asked, so no order is left open there.
  expect(payments.orders.size).toBe(0)
})

test('only a running subscription gets a token, which the public key proves', async () => {
  const { server, productOf, copiesOf, unpublish } = await openShop()
  const productId = productOf('Weather lab')
  // Signed in anew after the clock has moved. The functions below read the variable at each call
  // and so go on with the new session.
  let teacher = await server.signIn('teacher')
  const token = () => teacher(`GET /storeservice/subscription/token/${productId}`)
  const subscribe = () => teacher('POST /storeservice/subscription/subscribe', { productId })
  // Pairs the status that the drive shows with the answer to a request for a token, as the two
  // must change together.
  const standing = async () => {
    const { data } = await teacher('POST /drive/item/details', { categoryObjectId: copiesOf(productId)[0]!.id })
    const { status } = (data as { subscriptionInfo: { status: string } }).subscriptionInfo
    return [status, (await token()).status]
  }
  expect((await token()).status).toBe(403)
  await subscribe()
  await server.jobs.whenIdle()
  expect(await standing()).toEqual(['ACTIVE', 200])

  const [head, claims = '', signature = ''] = ((await token()).data as { jwtToken: string }).jwtToken.split('.')
  const { pem } = (await server.visitor()('GET /storeservice/subscription/publicKey')).data as { pem: string }
  // The signature covers the first two parts with the dot between them, just as they were sent.
  // The null leaves the choice of the digest to the type of the key, and a visitor without an
  // account has fetched that key.
  expect(
    verify(null, Buffer.from(`${head}.${claims}`), createPublicKey(pem), Buffer.from(signature, 'base64url')),
  ).toBe(true)
  const { aud, iat, exp } = JSON.parse(Buffer.from(claims, 'base64url').toString())
  // A token names its product as audience and runs for 900 seconds, a quarter of an hour, so an
  // old one can't stand in for a subscription for long.
  expect([aud, exp - iat]).toEqual([productId, 900])
  // Looks through all columns of the stored keys for the heading of a private key in plain PEM
  // form.
  expect(JSON.stringify(server.db.all('SELECT * FROM subscription_key'))).not.toContain('PRIVATE KEY')
  expect((await (await server.signIn('publisher'))('POST /drive/activeSubscribers', { productId })).data).toBe(1)

  // After exactly 365 days the subscription has ended, so its last moment doesn't count as running
  // any more.
  server.wait(365 * DAY)
  teacher = await server.signIn('teacher')
  expect(await standing()).toEqual(['EXPIRED', 403])
  await subscribe()
  // Subscribing again revives the entry that is there already, and no job has to be awaited for
  // it.
  expect(await standing()).toEqual(['ACTIVE', 200])
  await unpublish(productId)
  // The renewed subscription would still run for a year, but without its product it gives no
  // token.
  expect(await standing()).toEqual(['DELETED', 403])
})

// Both send the same mark, and only the publisher's is kept. For the teacher `undefined` means
// that the field is missing from the answer, as JSON can't carry that value.
test.each([
  ['publisher', true],
  ['teacher', undefined],
] as const)('a link that the %s marks as needing a token: %s', async (login, hasAuthenticatedContent) => {
  const ask = await (await startTestServer()).signIn(login)
  const { data } = await ask('POST /drive/addLink', { name: 'Lab', url: 'example.org', hasAuthenticatedContent: true })
  expect((data as { driveEntry: Record<string, unknown> }).driveEntry.hasAuthenticatedContent).toBe(
    hasAuthenticatedContent,
  )
})
