/*
 * Holds the steps of a school day that follow the lesson, for a story to call with the pages of a
 * teacher, a student and a colleague. They build on each other through the school's data: `turnIn`
 * needs the assignment that `setAssignment` delivers, `score` needs the essay, `readReports`
 * expects the resulting 75%, and `addFromMarketplace` finds what `publish` has listed. The
 * constants tie them together, since one step looks for the text that another has typed.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { assignmentPageOf } from '../support/assignmentPages.ts'
import { thumbnail } from '../support/builderPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { press } from '../support/delivery.ts'
import { driveOf } from '../support/drivePage.ts'
import { gameOn } from '../support/games.ts'
import { reportsOf } from '../support/reportsPage.ts'
import { setupOf } from '../support/setupPage.ts'
import { cardOn } from '../support/stagePage.ts'
import { CLASS, goTo, LESSON, PATIENT } from './SchoolDay.ts'

const ASSIGNMENT = 'A day as a frog'
const ESSAY = 'I sit on a leaf and wait for flies.'
const LISTING = { Subject: 'Biology', 'Grade Level': '4', Language: 'British English', Country: 'Norway' }
/** Nine of twelve points. */
const RATINGS = { Facts: 'Excellent', Order: 'Good', Spelling: 'Fair' }

async function makeRubric(teacher: Page): Promise<void> {
  await driveOf(teacher).create('Rubric')
  await teacher.getByRole('textbox', { name: /^Title/ }).fill('Telling well')
  // The keys of `RATINGS` become the rubric's rows here, and `score` later finds the same names as
  // groups of levels.
  for (const [row, criterion] of Object.keys(RATINGS).entries())
    await teacher.getByRole('textbox', { name: 'Criteria Description' }).nth(row).fill(criterion)
  await assignmentPageOf(teacher).save()
  // A new rubric stands under 'directory' until it is saved; another ending of the address shows
  // that it has been stored, and leaving is then possible without losing it. `giveBadge` waits in
  // the same way.
  await teacher.waitForURL(/edit-rubric\/(?!directory)/)
  await press(teacher, 'Exit')
}

export async function setAssignment(teacher: Page): Promise<void> {
  const { field, open, pick, save, button } = assignmentPageOf(teacher)
  await makeRubric(teacher)
  await driveOf(teacher).create('Assignment')
  await field('Name').fill(ASSIGNMENT)
  await save()
  await open('Rubric')
  await pick('Telling well')
  await button('Preview').waitFor()
  await button('Deliver').click()
  await teacher.getByRole('menuitem', { name: CLASS }).click()
  const form = teacher.locator('.ov-event-form')
  // The maximum comes from the rubric, three criteria making 12 points. Delivering before it has
  // arrived could send the assignment out with another maximum.
  await expect.poll(() => field('Maximum score').inputValue(), PATIENT).toBe('12')
  await form.getByRole('button', { name: 'Deliver' }).click()
  await form.waitFor({ state: 'detached' })
  await press(teacher, 'Exit')
}

export async function turnIn(phone: Page): Promise<void> {
  const { button, heading, field, answer } = assignmentPageOf(phone)
  // Expects the phone to be still inside something that has an Exit button.
  await button('Exit').click()
  await phone.getByRole('link', { name: 'Home' }).click()
  await phone.getByRole('article').getByText(ASSIGNMENT).click()
  await button('Go to Assignment').click()
  await heading('Instructions').waitFor()
  await field('My response').fill(ESSAY)
  await button('Turn in').click()
  await answer('Turn in')
  // The field disappears once the work is turned in, so the teacher's next step will find it.
  await field('My response').waitFor({ state: 'detached' })
}

export async function score(teacher: Page): Promise<void> {
  const { row, button, save } = assignmentPageOf(teacher)
  await goTo(teacher, 'Classes')
  await classPageOf(teacher).open(CLASS)
  await teacher.getByRole('article').getByText(ASSIGNMENT).click()
  await row('Ada').click()
  await teacher.getByText(ESSAY).waitFor()
  await button('Rubric').click()
  for (const [criterion, level] of Object.entries(RATINGS))
    await teacher.getByRole('radiogroup', { name: criterion }).getByRole('radio', { name: level }).check()
  await save()
  // The word boundary accepts '9' with something after it, but not '90'.
  await row('Ada').getByText(/^9\b/).waitFor()
  await press(teacher, 'Exit')
}

export async function giveBadge(teacher: Page): Promise<void> {
  await goTo(teacher, 'Drive')
  await driveOf(teacher).create('Badge')
  await teacher.getByLabel('Title').fill('Sharp eyes')
  await teacher.getByLabel('Award Points').fill('3')
  await teacher.locator('button.save').click()
  await teacher.waitForURL(/edit-badge\/(?!directory)/)
  await press(teacher, 'Exit')
  await press(teacher, 'Award Badges')
  const window = teacher.getByRole('dialog', { name: 'Award Badges' })
  await press(window, /^Ada Berg/)
  await press(window, 'Select Badge')
  await press(window, /^Sharp eyes/)
  // The button's new name proves that the badge and its 3 points have reached Ada, before the
  // window is closed.
  await window.getByRole('button', { name: 'Ada Berg 1 badge 3 points' }).waitFor()
  await press(window, 'Close')
}

export async function readFeed(teacher: Page): Promise<void> {
  await goTo(teacher, 'Classes')
  await teacher.getByText('5 of 5 students started').waitFor()
  await classPageOf(teacher).open(CLASS)
  const posted = teacher.getByRole('article').locator('.ov-attachment__main')
  // `innerText` keeps the line breaks of the layout, so the first line is the title; `textContent`
  // would run it together with the rest.
  const titles = async () => (await posted.allInnerTexts()).map((text) => text.split('\n')[0])
  await expect.poll(titles, PATIENT).toEqual([ASSIGNMENT, 'Question Set 1', 'True / False', LESSON])
  // The third entry is 'True / False', which holds because the order has just been checked. Its
  // counts, 3 and 2, add up to the five students.
  await posted.nth(2).click()
  const counts = teacher.locator('text.ov-poll-chart__count')
  await expect.poll(() => counts.allTextContents(), PATIENT).toEqual(['3', '2'])
  await press(teacher, 'Exit')
}

export async function readReports(teacher: Page): Promise<void> {
  const { button, run, rowsOf } = reportsOf(teacher)
  await button('Ines Halvorsen').click()
  await teacher.getByText('Reports', { exact: true }).click()
  await run('Performance')
  await button(new RegExp(`^${CLASS}`)).click()
  await button('Done').click()
  await teacher.getByRole('table', { name: 'Scores' }).getByText(ASSIGNMENT).waitFor()
  // An assignment begins on the full minute, which may lie before the question set: the columns come in either order.
  const scores = (await rowsOf('Scores')).map((row) => row.match(/\d+%/g)?.toSorted().join(' '))
  // Sorting is by text, so '100%' comes before '75%'. The first row has 100%, the 9 of 12 points
  // as 75%, and their average 87%; a student with a single score shows it twice, as score and as
  // average.
  expect(scores).toEqual(['100% 75% 87%', '100% 100%', '50% 50%', '50% 50%', '0% 0%'])

  await button('All reports').click()
  await run('Usage')
  await button('Choose filters').click()
  await teacher.locator('.report-filters .ov-check').getByText('Classes').click()
  await button('Done').click()
  // The space after the 1 keeps counts such as 10 from matching.
  for (const kind of ['Sessions', 'Lessons', 'Assessments', 'Polls', 'Assignments'])
    await button(new RegExp(`^${kind} 1 `)).waitFor()
}

export async function publish(teacher: Page): Promise<void> {
  const [drive, form] = [driveOf(teacher), teacher.getByRole('form', { name: /marketplace/ })]
  await goTo(teacher, 'Drive')
  await drive.select(LESSON)
  await drive.act('Publish')
  await form.getByLabel('Description').fill('A morning at the water.')
  for (const [label, option] of Object.entries(LISTING)) await setupOf(teacher).choose(label, option)
  await form.getByRole('checkbox', { name: 'I accept' }).check()
  await press(form, 'Publish')
  // The form's button only asks; the listing is made after the second Publish, in the alert.
  await press(teacher.getByRole('alertdialog'), 'Publish')
  await drive.row(LESSON).getByText('Published').waitFor()
}

/** The copy has the picture, the game and the questions. */
export async function addFromMarketplace(colleague: Page): Promise<void> {
  await goTo(colleague, 'Marketplace')
  await colleague.getByRole('link', { name: LESSON }).first().click()
  await press(colleague, 'Add to my resources')
  await press(colleague, 'Show')
  await driveOf(colleague).select(LESSON)
  await press(colleague, 'Edit lesson')
  // The number of questions stands beside the thumbnail, not in it, hence the step up to the
  // parent.
  await thumbnail(colleague, 1).locator('..').getByTitle('Questions').getByText('2').waitFor()
  await thumbnail(colleague, 2).click()
  const width = () =>
    cardOn(colleague)
      .locator('img')
      .evaluate((picture: HTMLImageElement) => picture.naturalWidth)
  // An image that has not loaded has a natural width of 0, so 400 shows that the copy can reach
  // its picture and not merely name it.
  await expect.poll(width, PATIENT).toBe(400)
  await thumbnail(colleague, 3).click()
  await gameOn(colleague).getByText('Play', { exact: true }).waitFor()
}
