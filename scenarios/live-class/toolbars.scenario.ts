/*
 * Drives one toolbar through card navigation, sending and a question set on a single page, so each
 * step relies on the state the previous one left.
 */
import { callsOf, expect, sample, story, takePicture } from '../support/galleryHarness.ts'

story('the presenter’s bar adds, turns and sends a card, and controls a question set', async ({ open }) => {
  const page = await open('?kit=PresenterToolbar')
  const bar = sample(page, 'PresenterToolbar')
  // Exact matching stops a short name from also matching a longer label that contains it.
  const button = (name: string) => bar.getByRole('button', { name, exact: true })
  await bar.getByText('MATH5').waitFor()
  await button('Add Card').click()
  expect((await callsOf(bar)).at(-1)).toMatch(/"index": ?2,.*"parentId": ?"part"/)

  await button('Previous').click()
  // isDisabled reads once without retrying, so both buttons must already be disabled here; Next
  // then has to re-enable Send.
  expect([await button('Previous').isDisabled(), await button('Send').isDisabled()]).toEqual([true, true])
  await button('Next').click()
  await button('Send').click()
  await bar.locator('.share-status.p-icon-check').waitFor()

  await button('Poll').click()
  // Searched from the page, so the match need not sit inside bar.
  await page.getByRole('button', { name: 'Start Question Set' }).click()
  await button('Pause').click()
  await button('Resume').waitFor()
  await takePicture(page, 'live class/the presenter’s bar')
  await button('Stop').click()
  // Times out unless Stop brings Poll back.
  await button('Poll').waitFor()
})
