/*
 * Walks the paid side of the marketplace: one scenario publishes a lesson, renews it and withdraws
 * it, and the other buys one and follows the money into the accounts of buyer and seller. Both use
 * a payment service that is started here and handed to the school through the override. Its
 * outcome can be changed while a scenario runs, which is how a payment goes missing on demand.
 * Results are checked on the page and, for listings, orders and copies, in the school's database.
 */
import type { Page } from 'playwright-core'
import { afterAll } from 'vitest'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { startStandInPayments } from '#tenant-server/src/resources/marketplace/payment/standInPayments.ts'
import { LISTING } from '#tenant-server/src/resources/marketplace/testMarket.ts'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { openProduct, press } from '../support/marketplace.ts'

/**
 * Awaited at the top level because the override below needs the settings of a service that is
 * already running.
 */
const payments = await startStandInPayments()
afterAll(payments.close)
scenario.override('moreOptions', { payments: payments.settings })

const acceptTerms = (page: Page) => page.getByRole('checkbox', { name: 'I accept' }).check()
/**
 * The selector ends in dialog, so it matches both dialog and alertdialog. Searching only inside
 * them keeps apart the buttons of the same name on the page behind, such as Publish and Delete.
 */
const answer = (page: Page, name: string) =>
  page.locator('[role$=dialog]').getByRole('button', { name, exact: true }).click()

scenario('a teacher sells a lesson, renews it and takes it back', async ({ visit, school }) => {
  // The grade levels are emptied so that the first attempt to publish has something to complain
  // about besides the price.
  storeLesson(actorFor(school.db, 'teacher'), { ...LISTING, gradeLevels: [], name: 'Rainy day' })
  // The pattern fits the old name and the new one, so a renewal that left the earlier listing in
  // place would show up as a second row.
  const listed = () =>
    school.db.all("SELECT name, cents, comment FROM product WHERE status = 'LISTED' AND name LIKE 'Rainy%'")
  const page = await visit({ as: 'teacher', route: 'drive' })
  const drive = driveOf(page)
  const form = page.getByRole('form', { name: /marketplace/ })
  const send = (name: string) => form.getByRole('button', { name, exact: true }).click()
  await drive.select('Rainy day')
  await drive.act('Publish')
  await form.getByRole('radio', { name: 'For a price' }).check()
  // One above the upper limit of 100000.00, so the form has to report the price and the missing
  // grade level together.
  await form.getByLabel('Price', { exact: true }).fill('100001')
  await acceptTerms(page)
  await send('Publish')
  await form.getByText('Select a grade level.', { exact: true }).waitFor()
  await form.getByText('Enter a price from 0.90 to 100000.00.').waitFor()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/publish')
  await form.getByRole('combobox', { name: 'Grade Level' }).click()
  await page.getByRole('option', { name: '5', exact: true }).click()
  await page.keyboard.press('Tab')
  // A comma as the decimal sign: 3,5 is read as 3.50 and stored as 350 cents, as the listing shows
  // further down.
  await form.getByLabel('Price', { exact: true }).fill('3,5')

  // A price needs a vendor account. The first entry has no @ and is refused, and the form drops
  // its request only after the second one is saved.
  await send('Vendor account')
  await page.getByLabel('PayPal email address').fill('maya')
  await press(page, 'Save')
  await page.getByText('This is not the address of a PayPal account.').waitFor()
  await page.getByLabel('PayPal email address').fill('maya@example.org')
  await press(page, 'Save')
  await form.getByText('Set up your vendor account').waitFor({ state: 'detached' })
  await takePicture(page, 'marketplace/publish-price')
  await send('Publish')
  await answer(page, 'Publish')
  await drive.row('Rainy day').getByText('Published').waitFor()
  expect(listed()).toEqual([{ name: 'Rainy day', cents: 350, comment: '' }])

  // A published lesson can't be deleted: the error appears and the row stays, so the same
  // selection serves the steps that follow.
  await drive.act('Delete')
  await answer(page, 'Delete')
  await page.locator('.ov-notice.error').waitFor()
  await drive.act('Your product in the marketplace')
  await form.getByLabel('Name').fill('Rainy days')
  await acceptTerms(page)
  await send('Republish')
  // This answer ends up in the listing's comment, while the price stays at 350 cents without being
  // typed again.
  await page.getByLabel('What has changed?').fill('More rain.')
  await takePicture(page, 'marketplace/republish')
  await answer(page, 'Republish')
  await drive.row('Rainy days').getByText('Published').waitFor()
  expect(listed()).toEqual([{ name: 'Rainy days', cents: 350, comment: 'More rain.' }])

  await drive.act('Your product in the marketplace')
  await send('Unpublish')
  await answer(page, 'Unpublish')
  await drive.row('Rainy days').getByText('Published').waitFor({ state: 'detached' })
  // The same deletion as before, which goes through now that the product is no longer published.
  await drive.act('Delete')
  await answer(page, 'Delete')
  await drive.row('Rainy days').waitFor({ state: 'detached' })
})

scenario('only an approved payment buys a lesson, once, and its receipt prints', async ({ visit, school }) => {
  const page = await openProduct(visit, school, 'How steep', { as: 'teacher2' })
  // Finds the lessons in the drive that came from a product, so an empty list means that nothing
  // has been delivered.
  const copies = () =>
    school.db.all(
      "SELECT 1 FROM drive_entry WHERE name LIKE 'How steep%' AND from_product IS NOT NULL AND place IS NOT NULL",
    )
  const failure = page.getByText("The payment wasn't completed.")
  // Takes the place of the print dialog in documents loaded from here on, frames included.
  // Whichever frame prints, its text lands in an attribute of the topmost body, where the scenario
  // can read it.
  await page.addInitScript(() => {
    window.print = () => top?.document.body.setAttribute('data-printed', document.body.textContent)
  })
  await page.getByText('The preview shows 5 of 12 cards.').waitFor()
  await press(page, 'Buy with PayPal')
  await page.getByText('Accept the terms and conditions to continue.').waitFor()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/paid')
  await acceptTerms(page)
  await press(page, 'Buy with PayPal')
  await press(page, 'Cancel')
  await failure.waitFor()

  // The cancelled attempt has left an order behind, and its id is what makes the address below
  // look genuine.
  const { id } = school.db.one<{ id: string }>('SELECT id FROM product_order')!
  // An address that merely claims success for an unpaid order must deliver nothing: no dialog
  // opens and no copy appears in the drive.
  const typed = await visit({ as: 'teacher2', address: `${page.url()}/checkoutSuccess=true/orderId=${id}` })
  await typed.getByText("The payment wasn't completed.").waitFor()
  expect([await typed.getByRole('dialog').count(), copies()]).toEqual([0, []])

  await acceptTerms(page)
  await press(page, 'Buy with PayPal')
  // Set before Approve is pressed, so that this approval is the one that goes unconfirmed. Try
  // again then completes the same purchase without a second approval.
  payments.outcome = 'LOST'
  await press(page, 'Approve')
  await page.getByRole('heading', { name: "Your payment isn't confirmed yet" }).waitFor()
  await takePicture(page, 'marketplace/unconfirmed')
  await press(page, 'Try again')
  await page.getByRole('heading', { name: 'Purchase complete' }).waitFor()
  await takePicture(page, 'marketplace/bought')
  await press(page, 'View receipt')
  await press(page, 'Print receipt')
  await takePicture(page, 'marketplace/receipt')
  // The s flag lets the dot run across line breaks between the buyer's name and the amount.
  await expect.poll(() => page.locator('body').getAttribute('data-printed')).toMatch(/Ravi Moreau.*\$2\.50/s)

  await page.reload()
  await page.getByText('You bought this on').waitFor()
  await page.getByText('1 of 12').waitFor()
  // After a reload the purchase dialog stays away, and the drive holds one copy although paying
  // took several attempts.
  expect([await page.getByRole('dialog').count(), copies().length]).toEqual([0, 1])
  await page.setViewportSize({ width: 390, height: 844 })
  await takePicture(page, 'marketplace/product-phone')

  await page.goto(`${school.url}/orvanta/#!/edit-profile/section={"main":1,"sub":0}`)
  // The text of neighbouring elements is joined without a space, hence $2.50Paid.
  await page
    .getByRole('listitem')
    .filter({ hasText: /How steep.*\$2\.50Paid/ })
    .waitFor()
  await takePicture(page, 'accounts/purchases')
  await page.getByRole('link', { name: 'How steep is the line?' }).click()
  await page.getByText('You bought this on').waitFor()
  const seller = await visit({ as: 'publisher', route: 'edit-profile/section={"main":1,"sub":1}' })
  await press(seller, 'Name')
  await seller.locator('.published-item').first().waitFor()
  await takePicture(seller, 'accounts/published')
  await press(seller, 'Sales and earnings')
  await press(seller, 'Search')
  await seller.getByRole('button', { name: /How steep/ }).click()
  const amounts = () => seller.locator('.money-cell .money-display').allTextContents()
  // The table fills in late, so the first amount is polled before both amounts are read once and
  // kept for the comparison with the payouts.
  await expect.poll(async () => (await amounts())[0]).toBe('$2.50')
  const [sales, earnings] = await amounts()
  await takePicture(seller, 'accounts/sales')
  await press(seller, 'Payouts')
  // Polled because the cells of the previous view may still be showing; the payouts repeat each of
  // the two amounts.
  await expect.poll(amounts).toEqual([sales, sales, earnings, earnings])
  await takePicture(seller, 'accounts/payouts')
})
