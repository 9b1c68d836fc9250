// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root } from '#strings/root.ts'
import { demoBankIds } from '#tenant-server/src/resources/itemBanks/testBanks.ts'
import { ItemBankQuickAddPanel } from './ItemBankQuickAddPanel.ts'

// Fills the shared lang object before a panel is built, so notices can be compared with the
// strings in root.
Object.assign(lang, root)

/**
 * Opens a panel for a signed-in user and collects the instructions from each SAVE event. The add
 * function trims the text just as the panel's own submit does.
 */
async function open() {
  const { server, signIn } = await openTestPage()
  await signIn()
  const panel = new ItemBankQuickAddPanel({ currentNode: { objectId: demoBankIds(server.db).own } })
  const added: string[] = []
  panel.bind(panel.EVENTS.SAVE, ({ data }: { data: { instructions: string } }) => added.push(data.instructions))
  onTestFinished(clearNotices)
  return { panel, added, add: () => panel._addActivity(panel.text.trim()) }
}

const notices = () => [...document.querySelectorAll('.ov-notice')].map(({ textContent }) => textContent)
/**
 * Two options are the fewest that the panel accepts.
 */
const question = (text: string) => `${text}\n1. A\n*2. B`

test('of several questions the first is added, and the others stay in the field for the next time', async () => {
  const { panel, added, add } = await open()
  // Each addition takes one question off the front: first two and three are left, then three, then
  // nothing.
  panel.text = ['one', 'two', 'three'].map(question).join('\n\n')
  await add()
  expect(notices()).toEqual([root.assessment.builder.toasters.quickAdd.savedWithRest])
  await add()
  expect(panel.text).toBe(question('three'))
  await add()
  expect([added, panel.text]).toEqual([['<p>one</p>', '<p>two</p>', '<p>three</p>'], ''])
})

test('what is typed during an addition stays, and a question that fails comes back before it', async () => {
  const { panel, added, add } = await open()
  vi.spyOn(console, 'warn').mockReturnValue()
  // Set after open, so signing in is not the request that fails. Only one post is rejected, so the
  // second addition gets through.
  vi.spyOn(FetchClient, 'post').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  panel.text = question('one')
  // Not awaited yet: the field is already empty at this point, and 'tw' is typed while the save is
  // under way.
  const adding = add()
  panel.text += 'tw'
  await adding
  expect(panel.text).toBe(`${question('one')}\ntw`)
  expect(notices()).toEqual([root.assessmentBuilder.saveFailed])
  await add()
  expect([added, panel.text]).toEqual([['<p>one</p>'], 'tw'])
})
