/*
 * Tells a whole school day as one scenario, in which every step works on what the earlier ones
 * left behind: before class, in class and after it. The steps can't be reordered or run alone, as
 * the school begins empty and the same pages are handed from one to the next. Complaints are
 * collected by the day and checked at three points, and the server restarts in the middle of the
 * lesson.
 */
import { launchBrowser } from '../support/launchBrowser.ts'
import { end, expect, shellScenario } from '../support/shellHarness.ts'
import {
  addFromMarketplace,
  giveBadge,
  publish,
  readFeed,
  readReports,
  score,
  setAssignment,
  turnIn,
} from './afterClass.ts'
import { foundSchool, makeClass, makeGame, makeLesson, writeQuestions } from './beforeClass.ts'
import {
  beginQuestions,
  endClass,
  finishQuestions,
  joinOnPhones,
  playGame,
  pollFromWheel,
  present,
  sendPicture,
} from './inClass.ts'
import { SchoolDay } from './SchoolDay.ts'

const story = shellScenario.extend('day', async ({ task }, { onCleanup }) => {
  const browser = await launchBrowser()
  const day = new SchoolDay(browser)
  // The pictures are taken before the browser closes, because its pages are gone afterwards.
  onCleanup(async () => {
    if (task.result?.state === 'fail') await day.keepPictures('failed/school day')
    await browser.close()
  })
  return day
})

story('one day at a school that begins empty', { timeout: 15 * 60_000 }, async ({ day, openShell, findPage }) => {
  await foundSchool(day)
  const teacher = await day.arrive('ines')
  const code = await makeClass(teacher)
  await makeGame(teacher)
  await makeLesson(teacher)
  await writeQuestions(teacher)

  await present(teacher, code)
  const phones = await joinOnPhones(day, teacher, code)
  const ada = phones[0]!
  await sendPicture(teacher, phones)
  const shell = await openShell(day.url)
  const wheel = await findPage('wheel')
  await pollFromWheel(findPage, wheel, phones)
  await beginQuestions(teacher, phones)
  expect(day.takeComplaints()).toEqual([])

  // The restart falls between the two questions, so the first answers are given before it and the
  // second ones after it. The callback waits until the teacher's page has noticed the loss.
  await day.restart(() => teacher.getByText('Reconnecting…').waitFor())
  await finishQuestions(teacher, phones)
  await playGame(teacher, ada)
  // Pages have logged the requests that found no server at noon.
  expect(day.takeComplaints().filter((text) => !text.startsWith('console:'))).toEqual([])
  await endClass(wheel, teacher, phones)
  await end(shell)
  // The first phone stays open, since its student still has to turn in the assignment.
  for (const phone of phones.slice(1)) await phone.close()

  await setAssignment(teacher)
  await turnIn(ada)
  await score(teacher)
  await giveBadge(teacher)
  await readFeed(teacher)
  await readReports(teacher)
  await publish(teacher)
  await addFromMarketplace(await day.arrive('kofi'))
  expect(day.takeComplaints()).toEqual([])
})
