/*
 * Maps names to samples of the input elements, each a function that gets `log` and returns what to
 * draw. Handlers made by `log` are handed to the elements, and the samples that need a changing
 * value hold it in their own state.
 */
import { useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { ElementInput } from './ElementInput.tsx'
import { FormInput } from './FormInput.tsx'
import { Input } from './Input.tsx'
import { NumberInput } from './NumberInput.tsx'
import { TextArea } from './TextArea.tsx'

const gallery: Gallery = {
  Input: ({ log }) => (
    <Input
      id="input"
      label="Class name"
      placeHolder="Class 7B"
      onChange={log('onChange')}
      onFocus={log('onFocus')}
      onBlur={log('onBlur')}
    />
  ),
  TextArea: function TextAreaSample({ log }) {
    const [value, setValue] = useState('Angles add up to 180°.')
    // The first area gets its state back at each edit, so it can be typed in. The second is given
    // a constant `value`: React puts "Fixed" back after each edit, while `formOnChange` still gets
    // the text that was tried.
    return (
      <>
        <TextArea id="text-area" label="Notes" value={value} onChange={(event) => setValue(event.target.value)} />
        <TextArea id="text-area-fixed" label="Keeps its text" value="Fixed" formOnChange={log('formOnChange')} />
      </>
    )
  },
  ElementInput: ({ log }) => (
    <>
      <ElementInput id="element-input" name="name" aria-label="Name" placeholder="Name" onChange={log('onChange')} />
      <ElementInput id="element-input-off" name="off" aria-label="Off" defaultValue="Class 7B" disabled />
      <ElementInput id="element-input-wrong" name="wrong" aria-label="Wrong" defaultValue="student@" aria-invalid />
      <ElementInput id="element-input-read" name="read" aria-label="Read" defaultValue="riverside" readOnly />
    </>
  ),
  FormInput: ({ log }) => <FormInput id="form-input" label="Mail address" onChange={log('onChange')} />,
  NumberInput: function NumberInputSample({ log }) {
    const [value, setValue] = useState(3)
    const handleChange = (next: number) => {
      // `log` returns the handler, hence the second call with the value.
      log('onChange')(next)
      // Without this the field would be given 3 again, whatever was stepped or typed.
      setValue(next)
    }
    return (
      <>
        <NumberInput aria-label="Points" value={value} max={10} onChange={handleChange} />
        <NumberInput aria-label="Fixed points" disabled />
      </>
    )
  },
}

export default gallery
