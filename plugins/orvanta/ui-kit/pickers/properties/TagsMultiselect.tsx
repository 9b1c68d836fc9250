/*
 * Wraps the multiselect of the forms for free tags. The owner holds the list: typed text goes out
 * through `onCreate`, other changes through the inherited `handleChange`, and both show only once
 * a new `value` comes in.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { roomForTags } from '#foundation/records/tagBounds.ts'
import { FormChoice, type FormChoiceProps } from '../../elements/choices/FormChoice.ts'
import { FormMultiselect } from '../../elements/choices/FormMultiselect.tsx'
import type { PropertyPickerProps } from './createPropertyPicker.tsx'

export interface TagsMultiselectProps
  extends FormChoiceProps,
    Pick<PropertyPickerProps, 'disabled' | 'required' | 'config'> {
  /** Told of the typed text as it is; the owner adds it to `value`. */
  onCreate?: (text: string) => unknown
}

/** Free tags in a properties form. */
export class TagsMultiselect extends FormChoice<TagsMultiselectProps> {
  static readonly defaultProps = { id: 'tags-multiselect', label: '', value: [] as unknown }

  override render(): ReactNode {
    // Without an `onCreate` the typed text is dropped quietly.
    const { id, label, value, hideLabel, wrapperCls, disabled, required, config, onCreate = () => {} } = this.props
    const { placeholder, createNew, empty } = lang.elementPropertiesComponents.tagsMultiselect
    const messages = { createNew, emptyList: empty, emptyFilter: empty }
    // The room left depends on the tags already there, joined by commas, so it is worked out anew
    // at each drawing.
    const maxLength = roomForTags(String(value ?? ''))
    return (
      <FormMultiselect
        id={id}
        label={label || placeholder}
        hideLabel={hideLabel || !label}
        wrapperCls={clsx('tags-multiselect', required && 'mod-required', wrapperCls)}
        value={value}
        config={{ placeholder, messages, disabled, onCreate, createOnBlur: true, maxLength, ...config }}
        onChange={this.handleChange}
      />
    )
  }
}
