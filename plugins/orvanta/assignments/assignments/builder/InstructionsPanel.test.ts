// @vitest-environment jsdom

import { expect, test } from 'vitest'
import { InstructionsPanel } from './InstructionsPanel.tsx'

const open = (instructions = '<p>Read</p>') =>
  new InstructionsPanel({ assignmentId: 'plants', instructions, store: async () => {} })

test('instructions outlast a page that the tablet has thrown away, until they are saved or given up', async () => {
  open().change('<p>Read and draw</p>')
  const again = open()
  expect([again.instructions, again.isDirty()]).toEqual(['<p>Read and draw</p>', true])
  await again.saveItemDetail()
  expect(open('<p>Read and draw</p>').isDirty()).toBe(false)

  open().change('<p>Write</p>')
  open().resetForm()
  expect(open().isDirty()).toBe(false)
})
