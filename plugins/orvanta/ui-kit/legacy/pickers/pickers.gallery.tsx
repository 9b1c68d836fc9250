/*
 * Shows the older pickers in the gallery: one entry takes finished ones from `olderPickers`, the
 * other builds its own over a fixed list of subjects. What the user changes goes to the `log` that
 * an entry receives, and a button shows how a value is read from outside the component.
 */
import { Button } from '../../elements/buttons/Button.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { createOlderPicker, pickerOf } from './createOlderPicker.tsx'
import { olderPickers } from './olderPickers.ts'

/**
 * The ids are the titles in lower case: "Art" becomes "art", the value that the multiselect below
 * starts with.
 */
const SUBJECTS = ['Art', 'Biology', 'Maths'].map((title) => ({ id: title.toLowerCase(), title }))
const list = { source: async () => SUBJECTS, isShared: true }
const SubjectCombobox = createOlderPicker('subject-combobox', { list, textField: 'title' })
const SubjectMultiselect = createOlderPicker('subject-multiselect', { list, textField: 'title', isMultiple: true })

const { 'ov-tag-input': TagInput, 'ov-assignment-type-combobox': AssignmentType } = olderPickers

const gallery: Gallery = {
  olderPickers: ({ log }) => (
    <>
      <TagInput aria-label="Tags" onChange={log('tags')} />
      <AssignmentType aria-label="Assignment type" placeholder="Select a type..." onChange={log('type')} />
    </>
  ),
  createOlderPicker: ({ log }) => {
    // Goes from the pressed button to its parent and searches there, so the button and the
    // combobox have to stay under one parent. Without a picker, undefined is logged.
    const readIt = (element: Element) =>
      log('value')(pickerOf(element.parentElement?.querySelector('[data-role=subject-combobox]'))?.value())
    return (
      <>
        <SubjectCombobox aria-label="Subject" placeholder="Choose a subject" onChange={log('onChange')} />
        <SubjectMultiselect aria-label="Subjects" value={['art']} onChange={log('subjects')} />
        <Button text="Read" action={({ currentTarget }) => readIt(currentTarget)} />
      </>
    )
  },
}

export default gallery
