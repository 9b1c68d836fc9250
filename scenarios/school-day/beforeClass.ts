/*
 * Prepares a school through its pages, from the first administrator's password to a lesson that is
 * ready to be taught. foundSchool works as the administrator on a page that it opens and closes
 * itself; the other exported steps drive a teacher's page handed in by the caller. They build on
 * one another in the order written here: makeLesson begins where makeGame exits and inserts the
 * game by its name, and writeQuestions needs the lesson still open in the builder. The class code
 * that makeClass returns is what the phones type in to join.
 */
import type { Page } from 'playwright-core'
import { chooseGame, chooseInBuilderMenu, fillRows } from '../support/activityBuilder.ts'
import { questionText, summaryOf, writeChoice } from '../support/assessmentPage.ts'
import { button, panelOn, thumbnail, untilSaved } from '../support/builderPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { drawPicture } from '../support/everyComponent.ts'
import { acceptTerms, setupOf, signInAs } from '../support/setupPage.ts'
import { cardOn } from '../support/stagePage.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'
import { CLASS, goTo, LESSON, loginOf, PASSWORD, type SchoolDay, STUDENTS } from './SchoolDay.ts'

export async function foundSchool(day: SchoolDay): Promise<void> {
  const page = await day.open(await day.begin('Hill School'))
  for (const place of [0, 1]) await page.locator('input[type=password]').nth(place).fill(PASSWORD)
  await page.keyboard.press('Enter')
  await button(page.getByRole('dialog', { name: 'Password saved' }), 'Close')
    .last()
    .click()
  await goTo(page, 'Sign in')
  await signInAs(page, 'admin', PASSWORD)
  await acceptTerms(page)
  await button(page, 'School Administrator').click()
  await page.getByText('Setup', { exact: true }).click()
  await importPeople(page, 'Import staff', ['Ines Halvorsen', 'Kofi Brennan'])
  await setupOf(page).open('Students')
  await importPeople(page, 'Import students', STUDENTS)
  await page.close()
}

/**
 * Builds a CSV file in memory and imports it, and returns once a row is listed for everyone in it.
 * The caller must already have the right part of the setup page open.
 */
async function importPeople(page: Page, entry: string, names: string[]): Promise<void> {
  // A name must be exactly two words, as its parts fill the first two columns: "Ines Halvorsen"
  // gives "Ines", "Halvorsen", and a third word would push the login into the wrong column.
  const rows = names.map((name) => [...name.split(' '), loginOf(name), `${loginOf(name)}@hill.example`, PASSWORD])
  // Joining turns the inner arrays into text with commas and without quotes, so no value may
  // contain a comma itself.
  const content = ['First Name,Last Name,User Name,Email,Password', ...rows].join('\n')
  await setupOf(page).create(entry)
  await uploadsOn(page).choose(() => button(page, 'Choose file').click(), { name: 'people.csv', content })
  // They all have the same password.
  await button(page.getByRole('alertdialog'), 'Import').click()
  for (const name of names) await setupOf(page).row(name).waitFor()
}

/** Answers with its code. */
export async function makeClass(teacher: Page): Promise<string> {
  await goTo(teacher, 'Classes')
  await button(teacher, 'New class').first().click()
  await teacher.getByLabel('Class name').fill(CLASS)
  await button(teacher, 'Create with class code').click()
  await classPageOf(teacher).heading('Roster').waitFor()
  return teacher.locator('.ov-class-header .ov-class-code').innerText()
}

export async function makeGame(teacher: Page): Promise<void> {
  await goTo(teacher, 'Home')
  // It opens once the teacher's folder is known.
  await teacher.getByRole('link', { name: 'Create Activity', disabled: false }).click()
  await chooseGame(teacher, 'Flash cards')
  await fillRows(teacher, ['Front', 'Back'], [['tadpole', 'frog']])
  await chooseInBuilderMenu(teacher, 'Properties')
  const properties = teacher.getByRole('dialog', { name: 'Activity Properties' })
  await properties.getByLabel('Name').fill('Young and old')
  await button(properties, 'Save').click()
  // The address gets an id of 32 characters when the activity has been saved. Exiting is left
  // until then, because makeLesson looks for the game among the saved ones.
  await teacher.waitForURL(/#!\/edit-activity\/\w{32}$/)
  await button(teacher, 'Exit').click()
}

/** A card with a text, one with a picture and one with the game. */
export async function makeLesson(teacher: Page): Promise<void> {
  await teacher.getByTitle('Create Lesson').click()
  await cardOn(teacher).waitFor()
  await teacher.getByRole('textbox', { name: 'Rename' }).fill(LESSON)
  await teacher.keyboard.press('Enter')
  await button(teacher, 'Text').click()
  // Keys go to whatever has the focus, so the text would be lost if typing began before the new
  // text box is being edited.
  await cardOn(teacher).locator('[contenteditable="true"]:focus').waitFor()
  await teacher.keyboard.type('Who lives here?')

  const [uploads, panel] = [uploadsOn(teacher), panelOn(teacher)]
  await button(teacher, 'Insert').click()
  await panel.getByText('Young and old').waitFor()
  // The width of 400 matters later: sendPicture looks for a picture this wide on the phones.
  await uploads.choose(() => button(panel, 'Upload').click(), {
    name: 'Pond.png',
    content: await drawPicture(400, 300),
  })
  await uploads.until('Pond.png', 'Uploaded')
  await uploads.close()
  await button(panel, 'Insert in new card').click()
  await cardOn(teacher).locator('img').waitFor()
  await button(teacher, 'Insert').click()
  await panel.getByText('Young and old').click()
  await button(panel, 'Insert in new card').click()
  // The third thumbnail shows that the game's card has been added after the text and the picture.
  // Later steps find the cards by these places.
  await thumbnail(teacher, 3).waitFor()
  await untilSaved(teacher)
}

/** Two questions for the first card. */
export async function writeQuestions(teacher: Page): Promise<void> {
  await thumbnail(teacher, 1).click()
  await button(teacher, 'Assessment').click()
  await teacher.getByText('Add Questions', { exact: true }).click()
  await writeChoice(teacher, 'Which has gills?', ['Duck', 'Tadpole', 'Heron', 'Otter'])
  await button(summaryOf(teacher), 'Question').click()
  // Waits until the question on display is no longer the one about gills, or else the second text
  // could be written over the first question.
  await questionText(teacher).filter({ hasNotText: 'gills' }).waitFor()
  await writeChoice(teacher, 'Which is a plant?', ['Newt', 'Reed', 'Snail', 'Pike'])
  await button(teacher, 'Exit').click()
  // The badge with the number is beside the thumbnail, not in it, so the search starts from the
  // parent element.
  await thumbnail(teacher, 1).locator('..').getByTitle('Questions').getByText('2').waitFor()
}
