/*
 * Samples of the choice controls, one for each key of `gallery`. Lists draw on the languages in
 * `FIELDS`, spread as props or handed to the form fields as `config`. Samples that have to follow
 * a change keep the value in `useState` and pass it back, while others leave it to the control or
 * fix it. `log` takes a name and gives a handler.
 */
import { useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Checkbox } from './Checkbox.tsx'
import { Combobox } from './Combobox.tsx'
import { DropdownList } from './DropdownList.tsx'
import { FormCombobox } from './FormCombobox.tsx'
import { FormDropdown } from './FormDropdown.tsx'
import { FormMultiselect } from './FormMultiselect.tsx'
import { Multiselect } from './Multiselect.tsx'
import { PickerCombobox } from './PickerCombobox.tsx'

/**
 * The ids follow the order, from `l0` for English to `l4` for German. A name added in the middle
 * shifts those after it, and with them what `l2`, now Finnish, stands for in the samples.
 */
const LANGUAGES = ['English', 'Estonian', 'Finnish', 'French', 'German'].map((name, index) => ({
  id: `l${index}`,
  name,
}))
const FIELDS = { data: LANGUAGES, textField: 'name', valueField: 'id', placeholder: 'Please Select...' }

const gallery: Gallery = {
  Checkbox: function CheckboxSample({ log }) {
    const [checked, setChecked] = useState(true)
    return (
      <>
        <Checkbox
          id="checkbox"
          label="Show results"
          hideLabel={false}
          checked={checked}
          onClick={log('onClick')}
          onChange={setChecked}
        />
        <Checkbox id="checkbox-hidden" label="Hidden title" checked={false} onChange={log('onChange')} />
        <Checkbox id="checkbox-off" label="Disabled" hideLabel={false} checked disabled={() => true} />
      </>
    )
  },
  DropdownList: ({ log }) => (
    <>
      <DropdownList {...FIELDS} aria-label="Language" onChange={log('onChange')} />
      <DropdownList {...FIELDS} aria-label="Chosen" value="l2" onChange={log('chosen')} />
      <DropdownList {...FIELDS} aria-label="Busy" busy disabled placeholder="Loading..." />
      <DropdownList {...FIELDS} aria-label="Read only" defaultValue="l1" readOnly />
      <DropdownList data={[]} aria-label="Nothing" placeholder="Nothing to choose" />
    </>
  ),
  Combobox: ({ log }) => (
    <>
      <Combobox {...FIELDS} aria-label="Language" suggest onChange={log('onChange')} />
      <Combobox {...FIELDS} aria-label="Off" defaultValue="l1" disabled />
      <Combobox {...FIELDS} aria-label="Read only" defaultValue="l1" readOnly />
    </>
  ),
  PickerCombobox: ({ log }) => (
    <>
      <PickerCombobox {...FIELDS} aria-label="Language" onChange={log('onChange')} />
      <PickerCombobox aria-label="Nothing" placeholder="Nothing to choose" />
    </>
  ),
  Multiselect: function MultiselectSample({ log }) {
    // This sample passes no `data`, so the chips come from `tags` alone. `Multiselect` empties the
    // field and only reports a typed text: for `circles`, `onCreate` has to make the state
    // `['angles', 'circles']`, or no chip appears. Removing a chip calls `onChange` with the
    // strings that are left.
    const [tags, setTags] = useState(['angles'])
    return (
      <>
        <Multiselect {...FIELDS} aria-label="Languages" onToggle={log('onToggle')} onChange={log('onChange')} />
        <Multiselect
          aria-label="Tags"
          value={tags}
          messages={{ createNew: 'Press enter to add a tag.', emptyList: 'Create tags for your resource.' }}
          onCreate={(tag) => setTags([...tags, tag])}
          onChange={(changed) => setTags(changed as string[])}
        />
        <Multiselect {...FIELDS} aria-label="Off" defaultValue={[LANGUAGES[0]]} disabled />
      </>
    )
  },
  FormCombobox: function FormComboboxSample({ log }) {
    const [value, setValue] = useState<unknown>(LANGUAGES[3])
    // `log('onChange')` gives the handler, which is then called with the value. `setValue` feeds
    // the choice back to the field through `value`.
    const handleChange = (next: unknown) => {
      log('onChange')(next)
      setValue(next)
    }
    return <FormCombobox id="form-combobox" label="Language" value={value} config={FIELDS} onChange={handleChange} />
  },
  FormDropdown: function FormDropdownSample({ log }) {
    const [value, setValue] = useState<unknown>('')
    const handleChange = (next: unknown) => {
      log('onChange')(next)
      setValue(next)
    }
    // `FormDropdown` has a `valueField` of its own, but the `id` from `FIELDS` reaches the list,
    // since `config` is spread later.
    return <FormDropdown id="form-dropdown" label="Language" value={value} config={FIELDS} onChange={handleChange} />
  },
  FormMultiselect: function FormMultiselectSample({ log }) {
    // Whole items are given here, not ids; `Multiselect` matches them to its options as `l0` and
    // `l4`. `FIELDS` must hold no `value` or `onChange`, since in `FormMultiselect` they would
    // override this state and its handler.
    const [value, setValue] = useState<unknown>([LANGUAGES[0], LANGUAGES[4]])
    const handleChange = (next: unknown) => {
      log('onChange')(next)
      setValue(next)
    }
    return (
      <FormMultiselect id="form-multiselect" label="Languages" value={value} config={FIELDS} onChange={handleChange} />
    )
  },
}

export default gallery
