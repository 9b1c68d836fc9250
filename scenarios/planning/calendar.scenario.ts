/*
 * Drives the class calendar as a teacher and as a student, and compares what a week shows with
 * lines made of day and time. The first two scenarios work through calendarOf, which types dates,
 * fills the event form and reads the entries back. They use fixed dates and a fixed time zone, so
 * the expected text doesn't depend on when or where they run. The last scenario needs only the
 * class page, because it is about the browser's history.
 */
import type { Locator, Page } from 'playwright-core'
import { classPageOf } from '../support/classPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'

const CALENDAR = { route: 'class/tree-s=CALENDAR', timeZone: 'Europe/Berlin' }

/**
 * Adds the calendar's own moves to those of classPageOf, whose panel serves as the event form. It
 * keeps no state beyond the page, so it can be called again for the same page, or once for each of
 * two people.
 */
function calendarOf(page: Page) {
  const { panel: form, button, answer } = classPageOf(page)
  // The name is anchored at its end, so March 1 would not find March 15.
  const day = (name: string) => page.getByRole('region', { name: new RegExp(`, ${name}$`) })
  // Clicks one segment and types from there. The field moves on as segments fill up, so 03152027
  // typed at the month becomes March 15, 2027.
  const type = async (field: Locator, segment: string, keys: string) => {
    await field.locator(`[data-type=${segment}]`).click()
    await page.keyboard.type(keys)
  }
  const closed = () => page.locator('.ov-event-form').waitFor({ state: 'detached' })
  return {
    form,
    button,
    answer,
    day,
    closed,
    type: (label: string, segment: string, keys: string) =>
      type(form.getByRole('group', { name: label, exact: true }), segment, keys),
    async goTo(digits: string) {
      await type(page.getByRole('group', { name: 'Go to date' }), 'month', digits)
      await page.keyboard.press('Enter')
    },
    /** The week's entries of one title, each as its day and its time. */
    entries: (title: string) => () =>
      page
        .locator('.ov-week__entry', { has: page.getByText(title, { exact: true }) })
        .evaluateAll((all) =>
          all
            .map(
              (entry) =>
                `${entry.closest('section')?.querySelector('b')?.textContent}: ${entry.firstChild?.textContent}`,
            )
            .map((text) => text.replace(/\s/g, ' ')),
        ),
    // Waits until the list is gone, so that it can't catch the next click.
    async choose(label: string, option: string) {
      await form.getByRole('button', { name: label }).click()
      await page.getByRole('option', { name: option, exact: true }).click()
      await page.getByRole('listbox').waitFor({ state: 'detached' })
    },
  }
}

scenario('a teacher plans a series, and changes one occurrence, another, and the whole', async ({ visit }) => {
  const page = await visit({ as: 'teacher', ...CALENDAR })
  const { form, button, answer, day, closed, type, goTo, entries, choose } = calendarOf(page)
  // No time is typed for the event, so it gets the form's own hour from nine to ten. The plain
  // space before AM fits because entries turns every kind of white space into an ordinary one.
  const atNine = (...days: number[]) => days.map((number) => `${number}: 9:00 – 10:00 AM`)
  await goTo('03152027')
  await button('Add an event on Monday, March 15').click()
  await button('Save').click()
  await form.getByText('Enter a title.').waitFor()
  await form.getByLabel('Title').fill('Lab')
  // Every 2 weeks on Monday and Wednesday, 5 times, starting on March 15: this gives March 15, 17,
  // 29 and 31 and ends on April 12. The later checks visit exactly these weeks.
  await choose('Repeat', 'Weekly')
  await form.getByRole('textbox', { name: 'Every' }).fill('2')
  await form.getByText('Wednesday').click()
  await form.getByText('After a number of times').click()
  await form.getByRole('textbox', { name: 'Number of times' }).fill('5')
  await takePicture(page, 'planning/a series')
  expect(await findBarriers(page)).toEqual([])
  // The double click is intended: a second press must not save the series twice, or each day would
  // list two entries.
  await button('Save').dblclick()
  await closed()
  await expect.poll(entries('Lab')).toEqual(atNine(15, 17))

  await day('March 17').getByText('Lab').click()
  // Only the start is typed. The end moves along and the event keeps its length of one hour, from
  // 11 to 12.
  await type('Start', 'hour', '11')
  await button('Save').click()
  await button('Change this event').click()
  await expect.poll(entries('Lab')).toEqual([...atNine(15), '17: 11:00 AM – 12:00 PM'])
  await takePicture(page, 'planning/a week')
  expect(await findBarriers(page)).toEqual([])

  // Berlin changes to summer time on March 28, 2027, between the two weeks, and the series has to
  // stay at nine o'clock.
  await goTo('03312027')
  await expect.poll(entries('Lab')).toEqual(atNine(29, 31))
  await day('March 31').getByText('Lab').click()
  await button('Delete event').click()
  await button('Delete this event').click()
  await closed()
  await day('March 29').getByText('Lab').click()
  await form.getByLabel('Title').fill('Optics')
  // Escape with a changed title asks first, and No keeps the form open with the new title, which
  // is then saved.
  await page.keyboard.press('Escape')
  await answer('No')
  await button('Save').click()
  await button('Change the series').click()
  await closed()
  // Only the 29th: changing the series must not bring back the occurrence deleted on the 31st.
  await expect.poll(entries('Optics')).toEqual(atNine(29))
  await goTo('04122027')
  await expect.poll(entries('Optics')).toEqual(atNine(12))

  const phone = await visit({ as: 'student1', screen: 'phone', ...CALENDAR })
  const theirs = calendarOf(phone)
  await theirs.goTo('03152027')
  // The 17th was changed on its own before, so it doesn't take part in the renaming and is absent
  // here.
  await expect.poll(theirs.entries('Optics')).toEqual(atNine(15))
  // A student may read the week, but finds no button in it to add or change anything.
  expect(await phone.locator('.ov-week__days').getByRole('button').count()).toBe(0)
  await takePicture(phone, 'planning/a week on a phone')
})

scenario('an event becomes a delivery, whose due date moves for the student too', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', ...CALENDAR })
  const { form, button, answer, day, closed, type, goTo, entries, choose } = calendarOf(page)
  const name = 'Fractions in the kitchen'
  // Looks past the page at the deliveries stored for the class, to tell a changed delivery from an
  // additional one.
  const trackers = () =>
    school.db.all("SELECT 1 FROM assignment_tracker JOIN class ON class.id = class_id WHERE code = 'SCNC5'")
  await goTo('05062024')
  await button('Add an event on Monday, May 6').click()
  await form.getByLabel('Title').fill('Homework')
  await choose('Class', 'Science 5')
  await button('Save').click()
  await closed()

  await day('May 6').getByText('Homework').click()
  await button('Attach from Drive').click()
  // A folder opens, however it is pressed.
  await page.getByRole('option', { name: /^Homework/ }).dblclick()
  await page.getByRole('option', { name: new RegExp(`^${name}`) }).click()
  await button('Select').click()
  await form.getByText('2 of 2 students are chosen.').waitFor()
  await takePicture(page, 'planning/a delivery')
  await button('Deliver').click()
  // One delivery shows as two entries, its start on the 6th and its due time on the 7th, and takes
  // the place of the planned event.
  await expect.poll(entries(name)).toEqual(['6: From 9:00 AM', '7: Due 9:00 AM'])
  expect(await entries('Homework')()).toEqual([])

  await day('May 7').getByText(name).click()
  await form.getByText('2 of 2 students are chosen.').waitFor()
  await type('Due', 'day', '09')
  await button('Save').click()
  await closed()
  // Still one row, so moving the due date changed the delivery and didn't create another.
  expect(trackers()).toHaveLength(1)
  const student = await visit({ as: 'student1', ...CALENDAR })
  await calendarOf(student).goTo('05062024')
  const due = calendarOf(student).day('May 9').getByRole('link', { name })
  expect(await due.getAttribute('href')).toMatch(/^#!\/myresponse\/./)

  await day('May 9').getByText(name).click()
  await button('Delete event').click()
  // Deleting a delivery also concerns what students have handed in, so the question has to say so
  // before the row disappears.
  await page.getByText("Your students' work").waitFor()
  await answer('Delete')
  await page.getByText('Nothing is planned this week').waitFor()
  expect(trackers()).toEqual([])
})

scenario('Back on the class page first closes a half-written event, and asks before it does', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class' })
  const { panel: form, open, node, heading, answer } = classPageOf(page)
  await open('Maths 5B')
  await node('Calendar').click()
  await heading('Calendar').waitFor()
  await page
    .getByRole('button', { name: /^Add an event/ })
    .first()
    .click()
  await form.getByLabel('Title').fill('Half written')
  // The open form counts as a step in the history. No stays on it with the text intact, Yes closes
  // the form alone, and only the next Back leaves the calendar for the class.
  await page.goBack()
  await answer('No')
  expect(await form.getByLabel('Title').inputValue()).toBe('Half written')
  await page.goBack()
  await answer('Yes')
  await form.waitFor({ state: 'detached' })
  await page.goBack()
  await heading('Maths 5B').waitFor()
})
