/*
 * Stores two question banks directly on the server, then switches one signed-in browser page
 * between them and times each switch inside the page. Both banks are opened in the same tab, by
 * changing the address after the hash, so loading the application isn't part of the result.
 * storeBank returns the id that open needs for the address, and the question count that open waits
 * for must be the one the bank was stored with.
 */
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { copyQuestions } from '#tenant-server/src/resources/assessments/copyQuestions.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { saveBank } from '#tenant-server/src/resources/itemBanks/saveBank.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/** From the change of the address until the list stands, for a large bank beside a small one. */
const MANY = 2000
const FEW = 40
const MOST_TIMES = 2
const ROUNDS = 9

const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta') })
await seedDemoSchool({ ...school, password: PASSWORD })
const browser = await chromium.launch({ executablePath: findBrowser() })
const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
try {
  const [large, small] = [storeBank(MANY), storeBank(FEW)]
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  await page.goto(`${school.url}/orvanta/#!/edit-bank/${small}`)
  // The page has loaded and shown a bank once before the first round is timed.
  await page.getByText(`${FEW} questions`, { exact: true }).waitFor()
  const times = await inTurns(ROUNDS, { ours: () => open(large, MANY), bare: () => open(small, FEW) })
  report(`Opening a bank of ${MANY} questions`, { ours: median(times.ours), bare: median(times.bare) }, MOST_TIMES)
} finally {
  await browser.close()
  await school.close()
}

function storeBank(count: number): string {
  const teacher = actorFor(school.db, 'teacher')
  const samples = Object.values(SAMPLES)
  // Goes round the samples as often as needed: with 12 samples, question 25 (index 24) is the
  // first sample again.
  const questions = Array.from({ length: count }, (_, index) => samples[index % samples.length]!)
  const entry = saveBank(teacher, { name: `Bank of ${count}` })
  copyQuestions(teacher, questions, { entry, activityBankId: entry.objectId })
  return entry.objectId
}

function open(bankId: string, count: number): Promise<number> {
  // The function runs in the page and can't see this module's variables, so the id and the count
  // are passed as arguments.
  return page.evaluate(
    async ([bankId, count]) => {
      const show = async (route: string, text: string) => {
        location.hash = `#!/edit-bank/${route}`
        // Looks once a frame, and at least one frame after the address has changed, until the text
        // matches exactly.
        do await new Promise(requestAnimationFrame)
        while (document.querySelector('.ov-bank__count')?.textContent !== text)
      }
      // Leaves the bank before the clock starts. Otherwise a second opening of the same bank would
      // find its address and count already there and measure a single frame.
      await show('directory', '0 questions')
      const began = performance.now()
      // The page groups thousands, so 2000 is awaited as "2,000 questions" and 40 as "40
      // questions".
      await show(bankId, `${count.toLocaleString('en')} questions`)
      return performance.now() - began
    },
    [bankId, count] as const,
  )
}
