// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { AddStudentsPanel } from './AddStudentsPanel.tsx'

test('a pasted list names the students whose names are too long for the school', () => {
  Object.assign(lang, root)
  const panel = new AddStudentsPanel({ classId: 'c', listStudents: () => [] })
  const remark = 'Horvat (speaks Croatian at home, is picked up by her grandmother on Fridays)'
  const names = [
    { firstName: 'Nia', lastName: 'Okoye' },
    { firstName: 'Mila', lastName: remark },
  ]
  panel.rows = names.map((name, key) => ({ ...name, key }))
  expect(panel.fault).toContain('Mila Horvat')
  expect(panel.fault).not.toContain('Nia')
})
