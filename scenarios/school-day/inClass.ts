/*
 * Teaches the lesson on three kinds of page at once: the teacher's board, the students' phones and
 * the wheel of the desktop shell. present begins the session on the board, joinOnPhones brings the
 * students in, and endClass ends it from the wheel. In between, an action on one page is followed
 * by a wait for its effect on another, which keeps the pages in step. The phones stay in the order
 * of STUDENTS throughout, so a phone's index is also its student's seat and the row of its
 * answers.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { button, thumbnail } from '../support/builderPage.ts'
import { cellOf, choose, press } from '../support/delivery.ts'
import { driveOf } from '../support/drivePage.ts'
import { answerPrompt, gameButton } from '../support/games.ts'
import { pictureWidths } from '../support/learners.ts'
import { chooseOption, readBars } from '../support/polls.ts'
import { sendCard } from '../support/presenting.ts'
import { acceptTerms, signInAs } from '../support/setupPage.ts'
import { openPanel } from '../support/shellHarness.ts'
import { cardOn } from '../support/stagePage.ts'
import { tap } from '../support/touch.ts'
import { pressOnWheel, WHITEBOARD } from '../support/whiteboardHarness.ts'
import { CLASS, goTo, LESSON, loginOf, PASSWORD, PATIENT, type SchoolDay, STUDENTS } from './SchoolDay.ts'

type FindPage = (name: string | RegExp) => Promise<Page>

const panelOf = (board: Page) => board.getByRole('complementary', { name: 'Class session' })
const untilCount = (board: Page, count: number) => panelOf(board).locator(`[data-count="${count}"]`).waitFor()

/**
 * Starts from the open builder, hence the Exit first. It returns when the board shows both the
 * class code and the first card.
 */
export async function present(board: Page, code: string): Promise<void> {
  await press(board, 'Exit')
  await goTo(board, 'Drive')
  await driveOf(board).select(LESSON)
  await press(driveOf(board).details, 'Play')
  await press(board.getByRole('alertdialog'), CLASS)
  await board.locator('.session-code').getByText(code).waitFor()
  await cardOn(board).getByText('Who lives here?').waitFor()
}

/** The class's code also puts them on its roster. */
export async function joinOnPhones(day: SchoolDay, board: Page, code: string): Promise<Page[]> {
  // Filled one after another in the order of STUDENTS, since later steps take the index in this
  // list for the seat.
  const phones = []
  for (const name of STUDENTS) {
    const phone = await day.open(`${day.remoteUrl}/student`, 'phone')
    await phone.getByRole('link', { name: 'Sign in' }).click()
    await signInAs(phone, loginOf(name), PASSWORD)
    await acceptTerms(phone)
    await phone.getByRole('textbox', { name: 'Class code' }).fill(code)
    await press(phone, 'Next')
    await press(phone, 'Join')
    await phone.getByText(`You’re in, ${name}`).waitFor()
    phones.push(phone)
  }
  // The phones' own messages don't prove that the board knows of them, so its count has to reach
  // the same number too.
  await untilCount(board, phones.length)
  return phones
}

export async function sendPicture(board: Page, phones: Page[]): Promise<void> {
  await thumbnail(board, 2).click()
  await sendCard(board)
  // The list must hold exactly one width, the 400 of the picture drawn for the second card.
  for (const phone of phones) await expect.poll(() => pictureWidths(phone), PATIENT).toEqual([400])
}

async function signInOnWheel(wheel: Page): Promise<void> {
  wheel.setDefaultTimeout(PATIENT.timeout)
  await pressOnWheel(wheel, 'Poll')
  // The first press leads towards the form, and the one after the fields are filled sends it.
  await press(wheel, 'Sign in')
  await press(wheel, 'Save')
  await wheel.getByLabel('User name').fill('ines')
  await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
  await press(wheel, 'Sign in')
}

/** The wheel goes on by itself with the session that the board has begun, and shows the answers on its whiteboard. */
export async function pollFromWheel(findPage: FindPage, wheel: Page, phones: Page[]): Promise<void> {
  await signInOnWheel(wheel)
  const strip = await findPage('connections')
  strip.setDefaultTimeout(PATIENT.timeout)
  await strip.getByText('Students: 5').waitFor()
  await press(wheel, 'True / False')
  // Seats 0 to 2 say True and seats 3 and 4 say False, which makes the bars [3, 2] further down.
  for (const [seat, phone] of phones.entries()) await chooseOption(phone, seat < 3 ? 'True' : 'False')
  // Every answer has to be in before the results are opened, or the bars could still be growing.
  await strip.getByText('5/5').waitFor()
  await press(strip, 'Results')
  const whiteboard = await findPage(WHITEBOARD)
  await expect.poll(() => readBars(whiteboard), PATIENT).toEqual([3, 2])
  await press(strip, 'Stop')
}

/**
 * One row for each seat and one column for each question. The first row doubles as the key:
 * "Snail" in the third row differs from "Reed" in the first, so that answer counts as incorrect.
 * Keep the first student's answers right, and have a row for each phone.
 */
const ANSWERS = [
  ['Tadpole', 'Reed'],
  ['Tadpole', 'Reed'],
  ['Tadpole', 'Snail'],
  ['Duck', 'Reed'],
  ['Otter', 'Pike'],
]

/** Everybody answers the first question, and the board shows it. */
export async function beginQuestions(board: Page, phones: Page[]): Promise<void> {
  await thumbnail(board, 1).click()
  await press(panelOf(board), 'Start Question Set')
  // The results with names have to be open before anybody answers, because answerQuestion finds
  // its cells by the students' names.
  await press(panelOf(board), 'Results')
  await press(board, 'Show names')
  await answerQuestion(board, phones, 0)
  for (const phone of phones) await phone.getByText('Question 2 of 2').waitFor()
}

/**
 * Lets the students answer in turn and waits for each verdict on the board before the next one
 * submits. The question counts from 0, while the cell's label counts from 1: seat 3 at question 0
 * answers "Duck" and must appear under "Question 1: Incorrect".
 */
async function answerQuestion(board: Page, phones: Page[], question: number): Promise<void> {
  for (const [seat, phone] of phones.entries()) {
    const answer = ANSWERS[seat]![question]!
    await choose(phone, answer)
    await press(phone, 'Submit')
    const verdict = answer === ANSWERS[0]![question] ? 'Correct' : 'Incorrect'
    await cellOf(board, `${STUDENTS[seat]}, Question ${question + 1}: ${verdict}`).waitFor()
  }
}

export async function finishQuestions(board: Page, phones: Page[]): Promise<void> {
  await answerQuestion(board, phones, 1)
  // Leaves the results that beginQuestions opened, so that the session panel can be read and used
  // again.
  await board.goBack()
  await panelOf(board).getByText('Responses Remaining: 0').waitFor()
  await press(panelOf(board), 'Stop')
  // The start button comes back when the set has really stopped, which leaves the board free for
  // the next card.
  await button(panelOf(board), 'Start Question Set').waitFor()
}

/**
 * Only one phone plays, though the card goes out to the class. Seeing Next after the flip shows
 * that the game reacts to touch.
 */
export async function playGame(board: Page, phone: Page): Promise<void> {
  await thumbnail(board, 3).click()
  await sendCard(board)
  await answerPrompt(phone, 'Play', 'tap')
  await tap(phone, gameButton(phone, 'Flip'))
  await gameButton(phone, 'Next').waitFor()
}

export async function endClass(wheel: Page, board: Page, phones: Page[]): Promise<void> {
  await openPanel(wheel, 'Class')
  await press(wheel, 'End session')
  // The confirming button has the same name as the one just pressed, so the last match is taken.
  await wheel.getByRole('button', { name: 'End session' }).last().click()
  for (const phone of phones) await phone.getByText('The class has ended').waitFor()
  await panelOf(board).getByText('The class session has ended.').waitFor()
  await press(board, 'Menu')
  await board.getByText('Exit', { exact: true }).click()
}
