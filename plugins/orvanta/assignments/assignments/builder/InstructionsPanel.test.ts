// @vitest-environment jsdom

import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { InstructionsPanel } from './InstructionsPanel.tsx'

// The panel takes its title from `lang`, which has to be filled before the first one is rendered.
Object.assign(lang, root)

async function open(instructions = '<p>Read</p>'): Promise<InstructionsPanel> {
  const panel = new InstructionsPanel({ assignmentId: 'plants', instructions, store: async () => {} })
  await panel.render()
  return panel
}

// Each `open` makes a new panel, as a reloaded page would, and the one before is never destroyed.
// The text must therefore be kept outside the panel as soon as it changes.
test('instructions outlast a page that the tablet has thrown away, until they are saved or given up', async () => {
  ;(await open()).instructions = '<p>Read and draw</p>'
  const again = await open()
  expect([again.instructions, again.isDirty()]).toEqual(['<p>Read and draw</p>', true])
  await again.saveItemDetail()
  expect((await open('<p>Read and draw</p>')).isDirty()).toBe(false)

  ;(await open()).instructions = '<p>Write</p>'
  ;(await open()).resetForm()
  expect((await open()).isDirty()).toBe(false)
})
