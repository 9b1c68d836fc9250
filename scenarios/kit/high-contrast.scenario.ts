/*
 * Renders a self-paced quiz in forced dark colours and tells by computed styles whether the chosen
 * answer, the focused one and a button's icon stand out. The quiz is stored and started on the
 * server first, because the route needs the student's own token.
 */
import type { Locator } from 'playwright-core'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { findStudent } from '#tenant-server/src/resources/assessmentEngine/records.ts'
import { startSelfPaced } from '#tenant-server/src/resources/assessmentEngine/selfPaced.ts'
import { storeQuiz } from '../support/delivery.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'

/**
 * Without `part` the element's own background is read; '::before' reads that generated box
 * instead.
 */
const fillOf = (place: Locator, part?: string) =>
  place.evaluate((element, pseudo) => getComputedStyle(element, pseudo).backgroundColor, part)

scenario('in high contrast the icons, the focus and the chosen answer are still seen', async ({ visit, school }) => {
  const { teacher, ...quiz } = storeQuiz(school, 'In black and white', [SAMPLES.choice, SAMPLES.creative])
  const { id } = school.db.one<{ id: string }>("SELECT id FROM account WHERE login = 'student1'")!
  const { token } = startSelfPaced(teacher, { ...quiz, studentIds: [id] })
  const own = findStudent(school.db, token, id)!.token
  const page = await visit({ as: 'student1', route: `self-paced-assessment/${own}/${token}` })
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' })
  await page.getByRole('radio', { name: 'Shark' }).focus()
  // An arrow key in a radio group moves focus and choice together, so Whale becomes both the
  // chosen answer and the focused one, and Shark serves as the unchosen one to compare with.
  await page.keyboard.press('ArrowDown')
  await takePicture(page, 'high contrast')
  const answer = (name: string) => page.locator('label').filter({ hasText: name })
  expect(await fillOf(answer('Whale').locator('b'))).not.toBe(await fillOf(answer('Shark').locator('b')))
  expect(await answer('Whale').evaluate((label) => getComputedStyle(label).outlineStyle)).toBe('solid')

  await page.getByRole('button', { name: 'Submit' }).click()
  expect(await fillOf(page.getByRole('button', { name: 'Text', exact: true }), '::before')).toBe('rgb(255, 255, 255)')
})
