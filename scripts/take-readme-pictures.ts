/*
 * Photographs a lesson's builder, a poll answered by a class and the desktop's wheel, each into
 * scripts/readme as a PNG. One teacher's page goes through the first two in turn: the poll starts
 * from the lesson that the builder left open. The wheel comes last, on a display of its own, and
 * gets the same school's address and data folder.
 */
import { randomUUID } from 'node:crypto'
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Page } from 'playwright-core'
import sharp, { type Sharp } from 'sharp'
import { atRest } from '../scenarios/support/atRest.ts'
import { openDisplay } from '../scenarios/support/display.ts'
import { driveOf } from '../scenarios/support/drivePage.ts'
import { launchBrowser } from '../scenarios/support/launchBrowser.ts'
import { joinClass } from '../scenarios/support/learners.ts'
import { typeAnswer } from '../scenarios/support/polls.ts'
import { signInAs } from '../scenarios/support/setupPage.ts'
import { acceptAgreement } from './accept-agreement.mjs'
import ensureBuild from './ensure-build.mjs'
import { findWheel } from './find-wheel.ts'
import { root } from './folders.mjs'
import { endPrograms } from './programs.mjs'
import { startSchool, startShell } from './services.mjs'
import { command } from './steps.mjs'

const BOARD = { width: 1280, height: 800 }
const PHONE = { width: 390, height: 760 }
const DESKTOP = '#3f757d'
const MARGIN = 24
/**
 * They join in this order, so the last one, Amara, is whose phone stands beside the board. Between
 * them they write the same value in several ways: 2/5, 4/10 and two fifths.
 */
const ANSWERS = { Ben: '2/5', Chloe: 'two fifths', Dana: '2/3', Elias: '2/5', Farid: '4/10', Amara: '2/5' }

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** Takes the README's pictures from a new demo school: `node scripts/run-typescript.mjs scripts/take-readme-pictures.ts`. */
await command(async () => {
  await ensureBuild()
  const data = mkdtempSync(join(tmpdir(), 'orvanta-pictures-'))
  // Goes into the environment before the school starts, and signs the teacher in below.
  const password = randomUUID().slice(0, 16)
  // What runs this script has said "development", in which the shell would look for its pages at a development server.
  Object.assign(process.env, { DEMO_PASSWORD: password, NODE_ENV: 'production' })
  const browser = await launchBrowser()
  try {
    const { told: url } = await startSchool({ port: '0', data })
    const board = await browser.newPage({ viewport: BOARD, locale: 'en-US' })
    await board.goto(`${url}/orvanta/#!/login`)
    await signInAs(board, 'teacher', password)
    await takeBuilder(board)
    await takePoll(board, browser, url)
    // The wheel needs none of these pages. The second close, below, is for when a step before this
    // one fails.
    await browser.close()
    await takeWheel(url, data)
    process.exitCode = 0
  } finally {
    await browser.close()
    // The programs work with the data folder, so they have to end before it goes.
    await endPrograms()
    await rm(data, { recursive: true, force: true, maxRetries: 10 })
  }
})

async function takeBuilder(board: Page): Promise<void> {
  await board.getByRole('banner').getByRole('link', { name: 'Drive' }).click()
  await driveOf(board).select('Fractions')
  await press(board, 'Edit lesson')
  await board.locator('.ov-card-stage img').click()
  await board.getByRole('button', { name: 'More actions' }).waitFor()
  await keep('builder', sharp(await photograph(board)))
}

/** The board with the class's answers, and beside it the phone of who answered last. */
async function takePoll(board: Page, browser: Browser, url: string): Promise<void> {
  await press(board, 'Present')
  const code = await board.locator('.session-code').innerText()
  for (const name of ['Card 3', 'Poll']) await press(board, name)
  await board.getByRole('complementary').getByRole('button', { name: 'Text', exact: true }).click()
  // Holds the latest learner's page when the loop ends; the board is only a first value.
  let phone = board
  for (const [name, answer] of Object.entries(ANSWERS)) {
    phone = await browser.newPage({ viewport: PHONE, locale: 'en-US' })
    await joinClass(phone, url, code, name)
    await typeAnswer(phone, answer)
  }
  // Shown once no answer is outstanding; a picture taken earlier could lack the last ones.
  await board.getByText('Responses Remaining: 0').waitFor()
  // Three margins across, two down: 1280 + 390 + 72 = 1742 wide and 800 + 48 = 848 high. The phone
  // then starts at 1328 from the left and, centred, 44 from the top.
  const size = { width: BOARD.width + PHONE.width + 3 * MARGIN, height: BOARD.height + 2 * MARGIN }
  const both = sharp({ create: { ...size, channels: 3, background: DESKTOP } }).composite([
    { input: await photograph(board), left: MARGIN, top: MARGIN },
    { input: await photograph(phone), left: BOARD.width + 2 * MARGIN, top: (size.height - PHONE.height) / 2 },
  ])
  await keep('poll', both)
}

/** The wheel with its ring open over the desktop. */
async function takeWheel(url: string, data: string): Promise<void> {
  // On a lower one the browser makes some new windows smaller than the shell has asked for, and it doesn't know them.
  const display = await openDisplay({ width: 640, height: 400 })
  try {
    display.paint(DESKTOP)
    acceptAgreement(data)
    await startShell(url, data, { DISPLAY: display.name, HOST_TEST: '1' })
    const wheel = await findWheel(data)
    await press(wheel, 'Open the wheel')
    await wheel.locator('.wheel-nav-container.expanded').waitFor()
    // Pen and Whiteboard are dim until their page stands.
    await wheel.waitForFunction(() => !document.querySelector('[aria-label=Whiteboard] .dim'))
    await atRest(wheel)
    await keep('wheel', sharp(await display.photograph()))
  } finally {
    // The shell draws on this display, so it ends first. The school ends with it, which is why
    // this picture comes last.
    await endPrograms()
    await display.end()
  }
}

async function photograph(page: Page): Promise<Buffer> {
  await atRest(page)
  return page.screenshot()
}

function keep(name: string, picture: Sharp): Promise<unknown> {
  // A palette keeps the files small, at 256 colours at most.
  return picture.png({ palette: true }).toFile(join(root, 'scripts/readme', `${name}.png`))
}
