/*
 * Follows visitors, students and teachers through the storefront, from searching and previewing to
 * reviewing, copying, subscribing and downloading. Scenarios share no pages: each opens its own
 * through visit or openProduct and finds its way by roles and visible text. The school is given
 * download links for the desktop program only, and later scenarios rely on what is left out,
 * namely buying and the PowerPoint download. Where a page depends on an outside site or on time
 * passing, the answer is supplied by a route or written to the database.
 */
import type { Page } from 'playwright-core'
import { driveOf } from '../support/drivePage.ts'
import { expect, findBarriers, PASSWORD, scenario, takePicture } from '../support/harness.ts'
import { openProduct, press } from '../support/marketplace.ts'

/**
 * Only the start of the addresses; the endings are added in the override, and one route pattern
 * later catches them all.
 */
const LINK = 'https://downloads.example/orvanta'
scenario.override('moreOptions', {
  downloadLinks: { desktop: { macUrl: `${LINK}.dmg`, win64Url: `${LINK}.exe?bits=64` } },
})

const titles = (page: Page) => page.locator('.grid-item-title').allInnerTexts()

scenario('a search with its filters survives a reload and a look at a product', async ({ visit, school }) => {
  const page = await visit({ route: 'marketplace' })
  await page.getByRole('heading', { name: 'Featured lessons' }).waitFor()
  await takePicture(page, 'marketplace/storefront')
  const search = page.getByRole('textbox', { name: 'Search the marketplace' })
  // The slash is deliberate: the search is kept in the address, where an unescaped slash would
  // read as a separator.
  await search.fill('fractions/slice')
  await search.press('Enter')
  await page.getByRole('group', { name: 'Subjects' }).getByRole('button', { name: 'Show all' }).click()
  await page.getByRole('checkbox', { name: 'Mathematics' }).check()
  await page.getByRole('radio', { name: '4 of 5 stars' }).check()
  // Run once after the reload and once after coming back from a product, so both ways have to
  // restore the results, the filter tags and the search field. The heading is awaited first,
  // because the tags and the field are read without polling.
  const isAsSearched = async () => {
    await page.getByRole('heading', { name: '1 result' }).waitFor()
    await expect.poll(() => titles(page)).toEqual(['Fractions: same slice, other name'])
    expect(await page.locator('.tag-value').allInnerTexts()).toEqual(['Mathematics', '★★★★'])
    expect(await search.inputValue()).toBe('fractions/slice')
  }
  await page.reload()
  await isAsSearched()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/filtered')

  await page.locator('.product-grid-item').click()
  await page.getByRole('heading', { name: 'About this resource' }).waitFor()
  await page.goBack()
  await isAsSearched()
  await press(page, 'Clear all')
  await expect.poll(() => titles(page)).toContain('The water cycle, step by step')
  // The end of the pattern matters: after Clear all no trace of the filters may be left in the
  // address.
  expect(page.url()).toMatch(/#!\/marketplace$/)

  await press(page, 'Search by standard')
  await page.getByRole('textbox').first().fill('fractions')
  await page.keyboard.press('Enter')
  await page.getByRole('checkbox', { name: 'MATH.5.1' }).check()
  await takePicture(page, 'marketplace/standards')
  await page.locator('.ov-properties-panel__inner-actions button').last().click()
  await page.locator('.panel-header').getByRole('button', { name: 'Search' }).click()
  // The earlier filters were cleared, so these two results come from the standard alone, which
  // also has to appear as a tag.
  await page.getByRole('heading', { name: '2 results' }).waitFor()
  await page.locator('.tag-value', { hasText: 'MATH.5.1' }).waitFor()

  // The language goes before the hash, and British English shows in the filter group being called
  // Years.
  const phone = await visit({ screen: 'phone', address: `${school.url}/orvanta/?lang=en-GB#!/marketplace` })
  await phone.locator('.product-grid-item').first().waitFor()
  await takePicture(phone, 'marketplace/storefront-phone')
  await press(phone, 'Show filters')
  await phone.getByRole('group', { name: 'Years' }).waitFor()
  await takePicture(phone, 'marketplace/filters-phone')
})

scenario('a visitor signs in for a free lesson, adds it, reviews it and flags it', async ({ visit, school }) => {
  const page = await visit({ route: 'marketplace' })
  await page.getByRole('link', { name: 'The water cycle, step by step' }).click()
  await press(page, 'Sign in to add')
  await page.getByRole('textbox').first().fill('teacher')
  await page.locator('[type=password]').fill(PASSWORD)
  await page.keyboard.press('Enter')

  // Follows the sign-in directly, so signing in has to lead back to the product and not to a start
  // page.
  await press(page, 'Write a review')
  await page.getByRole('radio', { name: '5 of 5 stars' }).check()
  await page.getByLabel('Your review').fill('We drew it on the window.')
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/review')
  await press(page, 'Save review')
  await press(page, 'Edit your review')
  // Relies on the focus being on the checked star when the review opens for editing: two steps to
  // the left take 5 to 4 and then to 3.
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('ArrowLeft')
  await press(page, 'Save review')
  const own = page.locator('.review', { hasText: 'We drew it on the window.' })
  await own.getByRole('img', { name: '3 of 5 stars' }).waitFor()
  // Two, because the edited review replaces the first version beside the one that was already
  // there.
  expect(await page.locator('.review').count()).toBe(2)
  // Focus alone opens the popover with the counts.
  await page.locator('.product-rating-w-dropdown').focus()
  // Three stars is the middle one of the five counts and holds the own review. Both ends are zero,
  // so the original five stars no longer count.
  await expect
    .poll(() => page.locator('.product-rating__popover .rating-lbl').allInnerTexts())
    .toEqual(['(0)', '(1)', '(1)', '(0)', '(0)'])
  await takePicture(page, 'marketplace/product')

  await press(page, 'Flag as inappropriate')
  await page.getByLabel('What is wrong with it?').fill('The third card is wrong.')
  await press(page, 'Flag')
  await page.getByRole('button', { name: 'You have flagged this' }).waitFor()

  await press(page, 'Add to my resources')
  await press(page, 'Show')
  await driveOf(page).select('The water cycle, step by step')
  await press(page, 'Edit lesson')
  const background = page.locator('.ov-card-stage .ov-card-background').first()
  // Cuts the picture's address out of the markup, ending at a quote, an ampersand or a closing
  // bracket, so it doesn't matter whether the address stands in an attribute or in a style.
  const [picture = ''] = /\/fundara[^"&)]+/.exec(await background.evaluate((card) => card.outerHTML)) ?? []
  // Requested through the page, so it goes out with the teacher's cookies. The answer is read as
  // text and has to contain the lesson's title.
  expect(await (await page.request.get(school.url + picture)).text()).toContain('The water cycle')
  await takePicture(page, 'marketplace/copy')
})

scenario('a free lesson is downloaded, and presented from a copy', async ({ visit, school }) => {
  const page = await openProduct(visit, school, 'French verbs', { as: 'teacher2' })
  // The wait starts together with the press, since a download that begins before anyone listens
  // would be missed.
  const [download] = await Promise.all([page.waitForEvent('download'), press(page, 'Download')])
  expect(download.url()).toContain('/lesson/export')
  // Resolves only when the download has ended, and null means that it ended well.
  expect(await download.failure()).toBeNull()
  await press(page, 'Present')
  await press(page, 'Without a class')
  await page.waitForURL(/presenter/)
  await page.locator('.ov-card-stage .ov-card-background').first().waitFor()
})

scenario('a phone looks into questions without their keys, and into a pack', async ({ visit, school, mails }) => {
  const page = await openProduct(visit, school, 'a quick check', { screen: 'phone' })
  await page.getByText('Which is another name for 1/2?').waitFor()
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/questions-phone')

  const activity = await openProduct(visit, school, 'Counting to ten', { as: 'student1' })
  await activity.locator('.resource-preview.activity img').first().waitFor()
  // A student can look at the activity, but the first part of the purchase panel offers no button.
  expect(await activity.locator('.product-purchase-panel > :first-child button').count()).toBe(0)
  await takePicture(activity, 'marketplace/activity')

  const pack = await openProduct(visit, school, 'A week on', { as: 'teacher' })
  await pack.getByText("Buying isn't set up at this school.").waitFor()
  await pack.getByRole('link', { name: 'Straight lines: practice sheets' }).click()
  await pack.getByText('The preview shows 3 of 4 pages.').waitFor()
  // The natural width stays 0 until the image has loaded, so this shows that the sheet really
  // arrived. Inside the callback, page is the image element.
  await expect
    .poll(() => pack.locator('img.ov-preview-sheet').evaluate((page: HTMLImageElement) => page.naturalWidth))
    .toBeGreaterThan(0)
  await takePicture(pack, 'marketplace/member')
  // Escape closes the member and leaves the pack it was opened from, whose address the mail must
  // carry.
  await pack.keyboard.press('Escape')
  await takePicture(pack, 'marketplace/pack')
  await press(pack, 'Share by email')
  await pack.locator('[name=emailAddresses]').fill('ravi@example.org')
  await takePicture(pack, 'marketplace/share')
  await press(pack, 'Send')
  // While no mail has gone out the text is undefined, and the poll simply tries again. The hash is
  // compared because it is the part that names the pack.
  await expect.poll(() => mails.at(-1)?.text).toContain(new URL(pack.url()).hash)
})

scenario(
  'a subscription shows its page with a token, and once it has expired its picture',
  async ({ visit, school }) => {
    const page = await openProduct(visit, school, 'Weather lab', { as: 'teacher2' })
    // The publisher's side.
    await page.route('https://example.org/**', (route) =>
      route.fulfill({ contentType: 'text/html', body: `Opened by ${new URL(route.request().url()).search}` }),
    )
    // Says that the site may be shown in a frame, so no outside site is asked.
    await page.route('**/header/embeddable?*', (route) => route.fulfill({ json: { data: true } }))
    await press(page, 'Subscribe')
    await page.getByText('Your subscription runs until').waitFor()
    await takePicture(page, 'marketplace/subscribed')
    await press(page, 'Show')
    const drive = driveOf(page)
    await drive.select('Weather lab online')
    await drive.details.frameLocator('iframe').getByText('Opened by ?token=eyJ').waitFor()

    // A moment long past, written directly because the scenario can't wait for the subscription to
    // run out. The reload makes the page read it afresh.
    school.db.run('UPDATE product_subscription SET expires_at = 1')
    await page.reload()
    await drive.select('Weather lab online')
    await drive.details.getByRole('heading', { name: 'This subscription has expired' }).waitFor()
  },
)

scenario('the download pages offer what the school has links for', async ({ visit }) => {
  const page = await visit({ route: 'ov-desktop' })
  // Serving a type the browser can't display turns the link into a download, and the star also
  // covers the query.
  await page.route(`${LINK}*`, (route) => route.fulfill({ contentType: 'application/octet-stream', body: 'program' }))
  await press(page, 'Windows')
  // Of the Windows links only the 64-bit one is set, so the menu has a single entry, which is why
  // it can be clicked without a name.
  expect(await page.getByRole('menuitem').allInnerTexts()).toEqual(['For 64-bit Windows'])
  const download = page.waitForEvent('download')
  await page.getByRole('menuitem').click()
  // The link's own query survives, and a numeric ts is added behind it.
  expect((await download).url()).toMatch(/\.exe\?bits=64&ts=\d+$/)
  expect(await findBarriers(page)).toEqual([])
  await takePicture(page, 'marketplace/download')

  const phone = await visit({ route: 'ov-powerpoint', screen: 'phone' })
  await phone.getByText("Your school hasn't set up this download.").waitFor()
  await takePicture(phone, 'marketplace/download-phone')
})
