/*
 * Drives the standards pickers, the Blooms category fields, a tag field and date pickers by mouse,
 * keyboard and touch. The stories open a gallery page by its `?kit=` name, find controls by role
 * and exact name, and mostly end by comparing the sample's log with what its owner should have
 * heard. Small helpers choose from a select field, tab to a goal and wait for the focus. Two
 * stories also step between page and server with `page.route`, which has to be in place before the
 * action that sends the request.
 */
import type { Locator, Page } from 'playwright-core'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { callsOf, expect, findBarriers, sample, story, takePicture } from '../support/galleryHarness.ts'
import { tap } from '../support/touch.ts'

const SEARCH = '**/standard/item/search'

/**
 * `exact` keeps 'Select' from also matching 'Select Standards'. It has no effect on a RegExp,
 * which sets its own bounds.
 */
const button = (within: Page | Locator, name: string | RegExp) => within.getByRole('button', { name, exact: true })
const box = (within: Page | Locator, name: string) => within.getByRole('checkbox', { name, exact: true })
/**
 * Polled, because a component may move the focus a moment after the key or click has returned.
 */
const hasFocus = (element: Locator) =>
  expect.poll(() => element.evaluate((one) => one === document.activeElement)).toBe(true)

/**
 * Waits until the list has left the page, so that a following call can't pick an option from the
 * list of the field before.
 */
async function choose(page: Page, field: Locator, name: string): Promise<void> {
  await field.click()
  await page.getByRole('option', { name, exact: true }).click()
  await page.getByRole('listbox').waitFor({ state: 'detached' })
}

/**
 * Stops as soon as the goal has the focus, which may take no press at all. After 12 presses it
 * gives up, and `hasFocus` then fails the story instead of the loop running for ever.
 */
async function tabTo(page: Page, goal: Locator, key = 'Tab'): Promise<void> {
  await goal.waitFor()
  for (let presses = 0; presses < 12 && !(await goal.evaluate((one) => one === document.activeElement)); presses++) {
    await page.keyboard.press(key)
  }
  await hasFocus(goal)
}

story('standards are found far down a list, removed and added, and the owner hears each once', async ({ open }) => {
  const page = await open('?kit=StandardsPanel')
  const panel = sample(page, 'StandardsPanel')
  const listed = () =>
    panel.locator('.ov-standards-form__selected .ov-standards-list-item__reference').allTextContents()
  // The patterns are tied to the end of the name, so `/Select Standards$/` can't match the field
  // "Select Standards Set".
  await choose(page, button(panel, /Select Standards Set$/), 'Starter standards')
  await choose(page, button(panel, /Select Standards$/), 'Mathematics')
  await panel.getByRole('textbox').press('Enter')
  await box(panel, 'MATH.1.1').check()
  // The list reads more rows as it is scrolled, so each try scrolls to the new end and counts
  // again, until 25 rows are there and MATH.10.1 can be reached.
  await expect
    .poll(() =>
      panel.locator('.ov-standards-list').evaluate((list) => {
        list.scrollTo(0, list.scrollHeight)
        return list.querySelectorAll('li').length
      }),
    )
    .toBe(25)
  await box(panel, 'MATH.10.1').check()
  await takePicture(page, 'pickers/panel results')
  await button(panel, 'Select Standards').click()
  await expect.poll(listed).toEqual(['MATH.1.1', 'MATH.10.1'])
  await hasFocus(panel.getByRole('textbox'))
  await takePicture(page, 'pickers/panel')

  await button(panel, 'Remove MATH.10.1').click()
  await button(panel, 'Search').click()
  await box(panel, 'MATH.1.1').uncheck()
  await box(panel, 'MATH.1.1').check()
  // MATH.1.1 was taken out and put back, so the choice equals the one already held and there is
  // nothing to confirm. MATH.2.1 then makes a difference.
  expect(await button(panel, 'Select Standards').isDisabled()).toBe(true)
  await box(panel, 'MATH.2.1').check()
  await button(panel, 'Select Standards').click()
  await expect.poll(listed).toEqual(['MATH.1.1', 'MATH.2.1'])
  // Three calls in all: two standards added together, one removed, one added. Unchecking and
  // checking MATH.1.1 again before confirming isn't reported.
  expect(await callsOf(panel)).toEqual(
    ['MATH.1.1 MATH.10.1', 'MATH.1.1', 'MATH.1.1 MATH.2.1'].map((codes) => `onFormChange("${codes}")`),
  )
})

story('a standard is searched, read and attached by keyboard alone', async ({ open }) => {
  const page = await open('?kit=StandardsPicker')
  const { keyboard } = page
  await button(page, 'Add standards').press('Enter')
  await tabTo(page, page.getByRole('textbox', { name: 'Words or code' }))
  await keyboard.type('FRACTIONS')
  await takePicture(page, 'pickers/search')
  expect(await findBarriers(page)).toEqual([])
  await keyboard.press('Enter')
  await tabTo(page, box(page, 'MATH.5.1'))
  await keyboard.press('Space')
  await takePicture(page, 'pickers/results')
  expect(await findBarriers(page)).toEqual([])
  await tabTo(page, button(page, 'Details of MATH.5.1'))
  await keyboard.press('Enter')
  await page.getByRole('group', { name: 'Standard Review' }).getByText('Starter standards').waitFor()
  await takePicture(page, 'pickers/review')
  await keyboard.press('Escape')
  // Escape closes the review alone. The results below keep their tick, and the focus returns to
  // the button that opened the review.
  await hasFocus(button(page, 'Details of MATH.5.1'))
  expect(await box(page, 'MATH.5.1').isChecked()).toBe(true)
  // The button is sought backwards from the row, within the same limit of 12 presses.
  await tabTo(page, button(page, 'Select'), 'Shift+Tab')
  await keyboard.press('Enter')
  await button(page, 'Remove MATH.5.1').waitFor()
  await hasFocus(button(page, 'Add standards'))
  expect(await callsOf(sample(page, 'StandardsPicker'))).toEqual(['lesson("MATH.5.1")'])
})

story('on a phone a row’s one standard is changed for another, read and removed', async ({ open }) => {
  const page = await open('?kit=StandardsPicker', 'phone', true)
  // Each entry is the name of the opening button and then the codes to tap. In the first, LANG.1.1
  // and LANG.1.2 are tapped one after the other, yet a single box stays checked: the later choice
  // replaces the earlier, and the log gets LANG.1.2 alone.
  for (const [opener, ...codes] of [
    ['Add standard', 'LANG.1.1', 'LANG.1.2'],
    ['Change standard', 'LANG.2.1'],
  ]) {
    await tap(page, button(page, opener!))
    await tap(page, button(page, 'Search'))
    for (const code of codes) await tap(page, box(page, code))
    await expect.poll(() => page.getByRole('checkbox', { checked: true }).count()).toBe(1)
    await takePicture(page, 'pickers/results phone')
    await tap(page, button(page, 'Select'))
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }
  await takePicture(page, 'pickers/input phone')
  await tap(page, button(page, 'Details of LANG.2.1'))
  await page.getByText('Tell a story again').waitFor()
  await tap(page, button(page, 'Ok'))
  await tap(page, button(page, 'Remove LANG.2.1'))
  await expect
    .poll(() => callsOf(sample(page, 'StandardsPicker')))
    .toEqual(['row("LANG.1.2")', 'row("LANG.2.1")', 'row("")'])
})

story('the search is narrowed by set, subset and grade', async ({ open }) => {
  const page = await open('?kit=StandardsPicker')
  const field = (name: string) => page.getByRole('combobox', { name, exact: true })
  await button(page, 'Add standards').click()
  expect([await field('Select standards set').inputValue(), await field('Select standard').isDisabled()]).toEqual([
    '',
    true,
  ])
  // The order matters: "Select standard" is disabled until a set has been chosen.
  for (const [name, option] of [
    ['Select standards set', 'Starter standards'],
    ['Select standard', 'Science'],
    ['Select grade level(s)', '3'],
  ]) {
    await field(name!).press('ArrowDown')
    await page.getByRole('option', { name: option, exact: true }).click()
  }
  await page.keyboard.press('Tab')
  await takePicture(page, 'pickers/search narrowed')
  await button(page, 'Search').click()
  await expect
    .poll(() => page.locator('.ov-standards-list-item__reference').allTextContents())
    .toEqual(['SCI.3.1', 'SCI.3.2'])
})

story('a failed search says so and can be tried again; Escape closes only the topmost', async ({ open, tolerate }) => {
  tolerate(/standard\/item\/search|StandardRows -> readOn/)
  const page = await open('?kit=PropertiesModal')
  await button(page, 'Properties').click()
  // With `times: 1` this answer is given once and the route is then dropped, so "Try again"
  // reaches the server and finds rows.
  await page.route(SEARCH, (route) => route.fulfill({ status: 500, body: '{}' }), { times: 1 })
  await button(page, 'Search').click()
  await page.getByRole('alert').getByText("The standards couldn't be searched.").waitFor()
  // A failure must not look like a search that found nothing.
  expect(await page.getByText('No results found.').count()).toBe(0)
  await takePicture(page, 'pickers/failure')
  await button(page, 'Try again').click()
  await box(page, 'LANG.1.1').waitFor()
  await page.keyboard.press('Escape')
  await hasFocus(button(page, 'Search'))
  // In an SQL LIKE pattern this sign matches any text. That nothing is found shows it is searched
  // for as a plain character.
  await page.getByRole('textbox').fill('%')
  await page.keyboard.press('Enter')
  await page.getByText('No results found.').waitFor()

  await page.getByRole('tab', { name: 'General' }).click()
  await button(page, 'Add standards').click()
  await page.getByRole('combobox', { name: 'Select grade level(s)' }).click()
  await page.getByRole('option', { name: 'Pre-K' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('listbox').waitFor({ state: 'detached' })
  // The first Escape closed just the list of grades, so the search must still be there; the second
  // one closes it and gives the focus back to the opening button.
  await button(page, 'Search').waitFor()
  await page.keyboard.press('Escape')
  await hasFocus(button(page, 'Add standards'))
})

story('only the sub-categories of the category that is chosen now are offered', async ({ open }) => {
  const page = await open('?kit=BloomsSubCategoryMultiSelect')
  const category = button(page, /Blooms Taxonomy$/)
  const delayed = withResolvers<() => Promise<void>>()
  // The request for "Remember" is held here: the handler hands out a function that lets it go on,
  // to be called when the story wants the late answer.
  await page.route('**/findByTaxonomyCategoryId', (route) => delayed.resolve(() => route.continue()))
  await choose(page, category, 'Remember')
  const letThrough = await delayed.promise
  // Playwright asks the route added last first, so the request for "Apply" passes at once while
  // the earlier one is still held.
  await page.route('**/findByTaxonomyCategoryId', (route) => route.continue())
  await choose(page, category, 'Apply')
  await page.getByRole('combobox').click()
  await page.getByRole('option', { name: 'Solve' }).waitFor()
  // The wait is set up before the request is released, or its end could be missed. The outdated
  // answer thus arrives after the options of "Apply" are shown and must not replace them.
  await Promise.all([page.waitForEvent('requestfinished'), letThrough()])
  await page.getByRole('option', { name: 'Solve' }).click()
  expect(await page.getByRole('option').allTextContents()).toEqual(['Calculate', 'Demonstrate', 'Solve', 'Use'])
  await page.keyboard.press('Escape')
  await choose(page, category, 'None')
  expect((await callsOf(sample(page, 'BloomsSubCategoryMultiSelect'))).at(-1)).toContain('"blooms":{"id":"","name":""}')
})

story('a tag may hold blanks, is there once, and isn’t lost by leaving the field', async ({ open }) => {
  const page = await open('?kit=olderPickers')
  // A comma or Enter ends a tag. The blank before "long division" is trimmed, its second entry is
  // dropped as a duplicate, and "week 3", which nothing has ended yet, is taken when the click on
  // the heading leaves the field.
  await page.getByRole('textbox').pressSequentially(' long division, long division,quiz\nweek 3')
  await page.getByRole('heading', { level: 1 }).click()
  await expect
    .poll(async () => (await callsOf(sample(page, 'olderPickers'))).at(-1))
    .toBe('tags("long division,quiz,week 3")')
})

// Each row holds the language, an addition to the query, the expected order of the segments, the
// keys to type and the first letter in the calendar's head. For 'de' the keys read 03, 04, 2027,
// 14, 30; for 'en-US' they read 04, 03, 2027, 02, 30 and p for the afternoon.
story.for([
  ['en-US', '', 'month day year hour minute dayPeriod', '040320270230p', 'S'],
  ['de', '', 'day month year hour minute', '030420271430', 'M'],
  ['ar', '&dir=rtl', 'day month year hour minute dayPeriod', '030420270230', 'س'],
])('3 April 2027, 14:30 is the same time in %s', async ([locale, direction, order, keys, firstDay], { open }) => {
  const page = await open(`?kit=DatePicker&lang=${locale}${direction}`)
  const due = page.locator('.ov-date-picker').first()
  const segments = due.locator('[data-type]:not([data-type=literal])')
  expect(await segments.evaluateAll((all) => all.map(({ dataset }) => dataset.type).join(' '))).toBe(order)
  await segments.first().click()
  await page.keyboard.type(keys!)
  // The Arabic keys end with the minutes, which leaves the half of the day open. End sets that
  // segment to its last value, the afternoon, and so 02:30 becomes 14:30.
  if (locale === 'ar') await page.keyboard.press('End')
  // Typing alone reports nothing; the date is handed over with Enter.
  expect(await callsOf(sample(page, 'DatePicker'))).toEqual([])
  await page.keyboard.press('Enter')
  // Worked out in the page, so that the browser's own time zone applies. Months count from 0,
  // which makes 3 April.
  const time = await page.evaluate(() => new Date(2027, 3, 3, 14, 30).getTime())
  await expect.poll(async () => (await callsOf(sample(page, 'DatePicker'))).at(-1)).toBe(`due(${time})`)
  for (const segment of await segments.all()) {
    await segment.click()
    await hasFocus(segment)
  }
  await due.getByRole('button').click()
  expect(await page.locator('.ov-calendar th').first().textContent()).toBe(firstDay)
  await takePicture(page, `pickers/date ${locale}`)
})

story('a day outside the limits is no day, and the limits’ own days count whole', async ({ open }) => {
  const page = await open('?kit=DatePicker', 'phone', true)
  const day = page.locator('.ov-date-picker').last()
  const last = async () => (await callsOf(sample(page, 'DatePicker'))).at(-1)
  await day.locator('[data-type=day]').pressSequentially('24')
  // Leaving the field is what gets the typed day judged. The 24th lies outside the limits, so the
  // message appears and null is reported.
  await tap(page, page.getByRole('heading', { level: 1 }))
  await day.getByText('Please enter a valid date.').waitFor()
  expect(await last()).toBe('day(null)')
  await tap(page, day.getByRole('button'))
  await takePicture(page, 'pickers/date phone')
  await tap(page, page.getByRole('button', { name: /April 5, 2027/ }))
  // A picked day is reported as its local midnight, again reckoned in the page's time zone.
  await expect.poll(last).toBe(`day(${await page.evaluate(() => new Date(2027, 3, 5).getTime())})`)
})
