import clsx from 'clsx'
import { Button, Group, Input, NumberField } from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import { PageLocale } from '../PageLocale.tsx'

export interface NumberInputProps {
  id?: string
  value?: number
  min?: number
  max?: number
  step?: number
  disabled?: boolean
  wrapperCls?: string
  'aria-label'?: string
  'aria-labelledby'?: string
  onChange?: (value: number) => unknown
}

/** A number that is typed or stepped, written as the page's language writes numbers. */
export function NumberInput({
  id,
  value = 0,
  min = 0,
  max = 1,
  step = 1,
  disabled = false,
  wrapperCls = '',
  onChange,
  ...names
}: NumberInputProps) {
  const handleChange = (next: number) => {
    // An emptied field names no number; it shows the current one again when it is left.
    if (!Number.isNaN(next)) onChange?.(next)
  }
  return (
    <PageLocale>
      <NumberField
        {...names}
        id={id}
        value={value}
        minValue={min}
        maxValue={max}
        step={step}
        isDisabled={disabled}
        className={clsx(wrapperCls, 'ov-input', 'ov-number-input')}
        onChange={handleChange}
      >
        <Group className="form-control">
          <Input className="ov-number-input__field" />
          <Button
            slot="decrement"
            aria-label={lang.core.numberInput.less}
            className="ov-number-input__step p-icon-minus"
          />
          <Button
            slot="increment"
            aria-label={lang.core.numberInput.more}
            className="ov-number-input__step p-icon-plus"
          />
        </Group>
      </NumberField>
    </PageLocale>
  )
}
