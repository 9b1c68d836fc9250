/*
 * Edits dates and years as text, while the cell holds their stored form. Both field components
 * only choose a format, a warning and a placeholder, and `TimeField` does the rest. It keeps the
 * typed text in its own state, since an unfinished one is reported to the table as null and
 * couldn't be read back from there.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { CellProps } from '../forms/DatasetConfig.ts'
import { DatasetTextItemInput } from './DatasetTextItemInput.tsx'
import { dateFormat, MOON_LANDING, type TimeFormat, YEAR_FORMAT } from './typedTimes.ts'

export function DatasetDateField(cell: CellProps) {
  const { formValidation, templates } = lang.activity.builder
  const format = dateFormat()
  // The text names month, day and year in this order; `arrange` puts them in the language's, so
  // that m/d/y becomes d.m.y in German.
  const [month = '', day = '', year = ''] = templates.datePlaceholder.split('/')
  const warning = stringFormat(formValidation.dateFormatWarning, format.show(MOON_LANDING))
  return <TimeField {...cell} {...{ warning, format }} placeholder={format.arrange({ year, month, day })} />
}

export function DatasetYearField(cell: CellProps) {
  const { formValidation, templates } = lang.activity.builder
  const texts = { warning: formValidation.yearFormatWarning, placeholder: templates.yearPlaceholder }
  return <TimeField {...cell} {...texts} format={YEAR_FORMAT} />
}

interface TimeFieldProps extends CellProps {
  format: TimeFormat
  warning: string
  placeholder: string
}

/** It shows what is typed, and stores it only while that is valid. */
function TimeField({ value, config, label, problem, lastRow, format, warning, placeholder, onChange }: TimeFieldProps) {
  // The text last received or reported. A `value.text` that differs from it was changed from
  // outside.
  const [stored, setStored] = useState(value.text)
  const [shown, setShown] = useState(() => format.show(value.text))
  const [valid, setValid] = useState(shown !== '' || lastRow)
  if (value.text !== stored) {
    setStored(value.text)
    // Null stands for an unfinished text, and the empty last row has no stored cell. In both cases
    // what was typed stays in the field instead of being cleared.
    if (value.text !== null && (value.text !== undefined || !lastRow)) setShown(format.show(value.text))
  }

  const handleChange = (typed: string) => {
    const edited = format.edit(typed, shown)
    const text = format.store(edited) ?? null
    setShown(edited)
    // Noted before the parent answers, so that its answer isn't taken for a change from outside.
    setStored(text)
    setValid(text !== null || (lastRow && edited === ''))
    onChange({ image: null, text })
  }
  return (
    <DatasetTextItemInput
      value={shown}
      label={label}
      placeholder={config.placeholder ?? placeholder}
      valid={valid && problem === undefined}
      warningTooltip={problem ?? warning}
      onChange={handleChange}
    />
  )
}
