/*
 * Shows the form elements as samples, each under the name of its component. A sample gets `log`,
 * which makes a handler for a named event, and passes such handlers on so that reports can be
 * seen. Samples whose component needs an owner keep the value in state and feed it back, which
 * closes the circle from report to redraw. The others are plain functions without state.
 */
import { type ContextType, useContext, useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Button } from '../buttons/Button.tsx'
import { Checkbox } from '../choices/Checkbox.tsx'
import { FormCombobox } from '../choices/FormCombobox.tsx'
import { FormDropdown } from '../choices/FormDropdown.tsx'
import { FormMultiselect } from '../choices/FormMultiselect.tsx'
import { Input } from '../inputs/Input.tsx'
import { TextArea } from '../inputs/TextArea.tsx'
import { ComponentForm, ComponentFormContext } from './ComponentForm.tsx'
import { EntryListField } from './EntryListField.tsx'
import { Form } from './Form.tsx'
import { FormRow } from './FormRow.tsx'
import type { FormRecord } from './fieldChange.ts'
import { HelpBlock, ValidationMessage } from './messages.tsx'
import { RadioColumnField } from './RadioColumnField.tsx'
import { TextInput } from './TextInput.tsx'
import { TwoColumnFormRow } from './TwoColumnFormRow.tsx'

const SUBJECTS = [
  { id: 's1', name: 'Mathematics' },
  { id: 's2', name: 'Music' },
  { id: 's3', name: 'Physics' },
]
/**
 * Shared by the choice fields below: `textField` and `valueField` name the properties of SUBJECTS
 * to use, here `name` and `id`.
 */
const CHOICE = { data: SUBJECTS, textField: 'name', valueField: 'id', placeholder: 'Please Select...' }

const gallery: Gallery = {
  Form: function FormSample({ log }) {
    const [form, setForm] = useState<FormRecord>({})
    // Form writes into the record in place and reports that same object. React skips an update to
    // an identical object, so the copy is what makes the fields show their new values. The copy
    // then becomes the record for the next change.
    const handleChange = (changed: FormRecord) => {
      log('formDidChange')(changed)
      setForm({ ...changed })
    }
    return (
      <Form wrapperCls="ov-grow" form={form} formDidChange={handleChange}>
        <FormRow flexRow>
          <Input id="class-name" label="Class name" placeHolder="Class 7B" altKey="name" required />
          <FormDropdown id="subject" label="Subject" value={form.subject ?? ''} config={CHOICE} />
        </FormRow>
        <FormRow flexRow>
          <FormCombobox id="room" label="Room" value={form.room ?? ''} config={{ ...CHOICE, suggest: true }} />
          <FormMultiselect id="clubs" label="Clubs" value={form.clubs ?? []} config={CHOICE} />
        </FormRow>
        <TextArea id="notes" label="Notes" value={String(form.notes ?? '')} />
        <Checkbox id="open" label="Open to all" hideLabel={false} checked={!!form.open} />
        <FormRow formIgnore>
          <Input id="ignored" label="Kept from the form" />
        </FormRow>
      </Form>
    )
  },
  // These rows stand outside a Form and so get no `formOnChange`; changes in them go nowhere.
  FormRow: () => (
    <>
      <FormRow noticeMe>
        <Input id="row-notice" label="Look here" />
      </FormRow>
      <FormRow flexRow flexEnd>
        <Button text="Cancel" />
        <Button buttonType={1} text="Save" />
      </FormRow>
      <FormRow hidden>
        <Input id="row-hidden" label="Hidden" />
      </FormRow>
    </>
  ),
  // The two titles pair with the two inputs by position, the last in the right column.
  // `labelFocus` in the second row lets a click on its title reach the input.
  TwoColumnFormRow: ({ log }) => (
    <>
      <TwoColumnFormRow wrapperCls="ov-grow" label={['First name', 'Last name']} onClick={log('onClick')}>
        <input className="form-control" />
        <input className="form-control" />
      </TwoColumnFormRow>
      <TwoColumnFormRow label="Required" required labelFocus>
        <input className="form-control" />
      </TwoColumnFormRow>
    </>
  ),
  EntryListField: function EntryListSample({ log }) {
    const [value, setValue] = useState({
      title: { term: 'Term', meaning: 'Meaning' },
      entries: [{ term: 'Angle', meaning: 'Two rays from one point' }],
    })
    return (
      <EntryListField
        value={value}
        onChange={(changed) => {
          // Logs the entries alone, but stores the whole value, titles included.
          log('onChange')(changed.entries)
          setValue(changed as typeof value)
        }}
      />
    )
  },
  RadioColumnField: function RadioColumnSample({ log }) {
    // No option has this value, so the field reports '1' as soon as it is mounted. That is logged
    // and stored without a click.
    const [value, setValue] = useState('gone')
    return (
      <RadioColumnField
        value={value}
        onChange={(chosen) => {
          log('onChange')(chosen)
          setValue(chosen)
        }}
      />
    )
  },
  // The keys are the same names under which the two ReportingFields report.
  ComponentForm: ({ log }) => (
    <ComponentForm
      keys={['name', 'email']}
      klass="ov-form"
      onReady={log('onReady')}
      onPending={log('onPending')}
      process={log('process')}
    >
      <ReportingField name="name" />
      <ReportingField name="email" />
      <Button type="submit" buttonType={1} text="Send" />
    </ComponentForm>
  ),
  // The first input shows what is typed. The second has a fixed `value`, so typing is logged but
  // its text stays.
  TextInput: ({ log }) => (
    <>
      <TextInput onChange={log('onChange')} />
      <TextInput value="The owner’s text" placeholder="Owned" onChange={log('onChange')} />
    </>
  ),
  // `valid` has to be given here, as leaving it out counts as valid and draws nothing.
  ValidationMessage: () => <ValidationMessage valid={false} message="Enter a full e-mail address." />,
  // The first block names no type and so shows the default, success.
  HelpBlock: () => (
    <>
      <HelpBlock description="This code is free." />
      <HelpBlock type="info" description="Students see this name." />
      <HelpBlock type="error" description="A class needs a name." />
    </>
  ),
}

export default gallery

/**
 * A bare input that reports to the ComponentForm around it on each change. The third argument is
 * true from three characters on: 'ab' gives false, 'abc' true.
 */
function ReportingField({ name }: { name: string }) {
  // The cast only removes the empty case from the type and checks nothing when run, so this must
  // be drawn inside a ComponentForm.
  const form = useContext(ComponentFormContext) as NonNullable<ContextType<typeof ComponentFormContext>>
  return (
    <input
      className="form-control"
      aria-label={name}
      placeholder={name}
      onChange={({ target }) => form.report(name, target.value, target.value.length > 2)}
    />
  )
}
