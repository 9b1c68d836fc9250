// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { PassageController } from '../../services/PassageController.ts'
import { LegacyPassagePanel } from './LegacyPassagePanel.tsx'

// The panel reads its labels from `lang` while rendering, so the texts have to be in place before
// the first one is opened.
Object.assign(lang, root)

test('a passage that is being written outlasts a page that a tablet throws away, and undoes no later save unasked', async () => {
  // Stands for opening the page anew: a fresh panel and store each time, with the server answering
  // with the same passage that is loaded.
  const open = async (lastUpdatedOn: number) => {
    const stored = { id: 'bees', title: 'Bees', passageText: '<p>Bees dance.</p>', lastUpdatedOn }
    vi.spyOn(PassageController, 'getPassage').mockResolvedValue({ data: stored } as never)
    const panel = new LegacyPassagePanel({ title: 'Edit', activityBankId: 'biology' })
    panel.load(stored)
    await panel.render()
    return panel
  }
  const panel = await open(5)
  panel.store.change({ passageText: '<p>Bees dance to tell the way.</p>' })
  // The first panel is never closed or saved, so only its draft can bring the new text here. The
  // stored passage is now from time 9, yet the draft keeps the 5.
  const again = await open(9)
  // By the time of what she had loaded, the school knows that somebody else has saved since.
  expect(again.store.currentPassage).toMatchObject({
    passageText: '<p>Bees dance to tell the way.</p>',
    lastUpdatedOn: 5,
  })
  // A new passage is filed under the bank's id, so the draft for `bees` is not its own.
  expect(new LegacyPassagePanel({ title: 'New', activityBankId: 'biology' }).isDirty()).toBe(false)
})
