/*
 * Compares keystrokes in a long and a short assessment, for two pairs of sizes with a limit each.
 * `open` stores an assessment through the server's own functions, opens its builder in a signed-in
 * page and puts the cursor into a question's text. Each case times its two pages by turns, reports
 * the medians and closes both before the next case begins.
 */
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { createAssessment } from '#tenant-server/src/resources/assessments/saveAssessment.ts'
import { storeContent } from '#tenant-server/src/resources/assessments/storeContent.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { questionText } from '../scenarios/support/assessmentPage.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'
import { timeKeystroke } from './support/timeKeystroke.ts'

/** What a keystroke costs the page in a long assessment with questions of all types, beside a short one. */

const CASES = [
  { many: 100, few: 5, mostTimes: 1.5 },
  { many: 50, few: 3, mostTimes: 2 },
]
const ROUNDS = 7

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
await seedDemoSchool({ ...school, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
try {
  for (const { many, few, mostTimes } of CASES) {
    const [long, short] = [await open(many), await open(few)]
    const times = await inTurns(ROUNDS, { ours: () => timeKeystroke(long), bare: () => timeKeystroke(short) })
    report(`A keystroke among ${many} questions`, { ours: median(times.ours), bare: median(times.bare) }, mostTimes)
    // Closed here, so that the pages of 100 and 5 questions don't run on beside those of 50 and 3.
    await Promise.all([long.close(), short.close()])
  }
} finally {
  await browser.close()
  await school.close()
}

async function open(count: number): Promise<Page> {
  const teacher = actorFor(school.db, 'teacher')
  const samples = Object.values(SAMPLES)
  // Goes through the samples again and again until there are enough, so a short assessment holds
  // just the first few of them while a long one repeats them.
  const questions = Array.from({ length: count }, (_, index) => samples[index % samples.length]!)
  const assessment = createAssessment(teacher, { title: `${count} questions` })
  storeContent(teacher, assessment, { sections: [{ settings: { title: 'All' }, questions }] })
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/#!/assessment-builder/${assessment.assessmentId}`)
  // The button of the last question shows that the whole list stands. Names match by part, so a
  // lower number could fit several buttons: `Edit question 1` would also find question 10.
  await page.getByRole('button', { name: `Edit question ${count}` }).waitFor()
  await questionText(page).click()
  // What opening the page has left to compile and to clear away is no key's.
  await timeKeystroke(page)
  await page.requestGC()
  return page
}
