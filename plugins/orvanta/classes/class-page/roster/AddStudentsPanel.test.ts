// @vitest-environment jsdom
import { act } from 'react'
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { AddStudentsPanel } from './AddStudentsPanel.tsx'

// Gives the panel its real texts, which it reads from lang.
Object.assign(lang, root)

test('a pasted list names the students whose names are too long for the school', () => {
  const panel = new AddStudentsPanel({ classId: 'c', listStudents: () => [] })
  const remark = 'Horvat (speaks Croatian at home, is picked up by her grandmother on Fridays)'
  const names = [
    { firstName: 'Nia', lastName: 'Okoye' },
    { firstName: 'Mila', lastName: remark },
  ]
  // Sets the rows directly, as pasting can bring in names longer than an input lets anyone type.
  panel.rows = names.map((name, key) => ({ ...name, key }))
  // The message quotes just the beginning of the long name, and that has to be enough to recognise
  // the student.
  expect(panel.fault).toContain('Mila Horvat')
  expect(panel.fault).not.toContain('Nia')
})

test('typed names outlast a page that a tablet throws away, until they are given up', async () => {
  // Each is another page of the tab: only the first comes to its end.
  const open = (classId: string) => new AddStudentsPanel({ classId, listStudents: () => [] })
  const panel = open('maths')
  await panel.render()
  await act(async () => typeText(panel.element!.querySelector('input')!, 'Nia'))
  // The first panel is still open here. A new one for the same class starts with its names, and
  // one for another class starts empty.
  expect([open('maths').names, open('art').names]).toMatchObject([[{ firstName: 'Nia' }], []])
  // Giving up the panel must also discard the draft, so the next one finds nothing.
  panel.destroy()
  expect(open('maths').names).toEqual([])
})
