// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { BuilderPropertyForm } from './BuilderPropertyForm.tsx'

Object.assign(lang, root)

const open = (lastUpdatedOn: number) =>
  new BuilderPropertyForm({ item: { id: 'monday', objectType: 'NOTE', noteContent: '<p>Sun</p>', lastUpdatedOn } })

test('a notebook’s page that is being written outlasts a tab that the tablet has thrown away, until it is given up', () => {
  open(5)._onFormChanged({ noteContent: '<p>Sun and rain</p>' })
  const again = open(9)
  expect(again.values.noteContent).toBe('<p>Sun and rain</p>')
  // By this the school knows that the page has been saved elsewhere since.
  expect(again.item.lastUpdatedOn).toBe(5)
  again.resetForm()
  expect(open(9).isDirty()).toBe(false)
})

test('what has been saved since in a course is not replaced by an older draft, which keeps the rest', () => {
  const open = (description: string) =>
    new BuilderPropertyForm({ item: { id: 'maths', objectType: 'COURSE', name: 'Maths', description, tags: '' } })
  open('Old')._onFormChanged({ description: 'Draft', tags: 'numbers' })
  expect(open('Old').values).toMatchObject({ description: 'Draft', tags: 'numbers' })
  expect(open('Newer').values).toMatchObject({ description: 'Newer', tags: 'numbers' })
})
