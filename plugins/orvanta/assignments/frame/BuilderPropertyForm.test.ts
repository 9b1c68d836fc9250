// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { BuilderPropertyForm } from './BuilderPropertyForm.tsx'

// `lang` is filled in place, so modules that have already imported it see the texts as well.
Object.assign(lang, root)

async function open(item: object): Promise<BuilderPropertyForm> {
  const form = new BuilderPropertyForm({ item })
  await form.render()
  return form
}

test('a notebook’s page that is being written outlasts a tab that the tablet has thrown away, until it is given up', async () => {
  const openPage = (lastUpdatedOn: number) =>
    open({ id: 'monday', objectType: 'NOTE', noteContent: '<p>Sun</p>', lastUpdatedOn })
  ;(await openPage(5))._onFormChanged({ noteContent: '<p>Sun and rain</p>' })
  // The stored text is the same as when the draft began, only the stamp has risen from 5 to 9. So
  // the draft is shown, and with it comes the stamp that it was based on.
  const again = await openPage(9)
  expect(again.values.noteContent).toBe('<p>Sun and rain</p>')
  // By this the school knows that the page has been saved elsewhere since.
  expect(again.item.lastUpdatedOn).toBe(5)
  again.resetForm()
  expect((await openPage(9)).isDirty()).toBe(false)
})

test('what has been saved since in a course is not replaced by an older draft, which keeps the rest', async () => {
  const openCourse = (description: string) =>
    open({ id: 'maths', objectType: 'COURSE', name: 'Maths', description, tags: '' })
  ;(await openCourse('Old'))._onFormChanged({ description: 'Draft', tags: 'numbers' })
  expect((await openCourse('Old')).values).toMatchObject({ description: 'Draft', tags: 'numbers' })
  // The description was 'Old' when the draft began and is 'Newer' now, so the stored one wins. The
  // tags were empty both times, so the draft's 'numbers' stays.
  expect((await openCourse('Newer')).values).toMatchObject({ description: 'Newer', tags: 'numbers' })
})

test('what is written before the first save outlasts the page, too, and isn’t offered for the next new one', async () => {
  const openNew = () => open({ objectType: 'ASSIGNMENT' })
  ;(await openNew())._onFormChanged({ name: 'Volcanoes' })
  const again = await openNew()
  expect(again.values.name).toBe('Volcanoes')
  // Stands in for a first save: the item gets an id and `origin` equals the values. With nothing
  // left to save, the next new form must begin empty.
  Object.assign(again, { item: { ...again.item, id: 'volcanoes' }, origin: again.values })
  expect((await openNew()).isDirty()).toBe(false)
})
