import { observer } from 'mobx-react-lite'
import type { ComponentProps } from 'react'
import { dayjs } from '#foundation/utils/dates.ts'
import { fromNow as writeFromNow } from '#foundation/utils/fromNow.ts'

export interface LocalizedDateProps extends Omit<ComponentProps<'time'>, 'children'> {
  /** A time stamp or a date text. */
  children?: string | number | Date
  /** A pattern of the date library, such as "lll". */
  format?: string
  /** Shows how long ago it was. */
  fromNow?: boolean
  /** In place of the page's language. */
  locale?: string
}

/** A date as the user's language writes it. */
export const LocalizedDate = observer(function LocalizedDate(props: LocalizedDateProps) {
  const { children, format, fromNow, locale = dayjs.locale(), ...rest } = props
  const date = dayjs(children).locale(locale)
  return (
    <time dateTime={date.isValid() ? date.toISOString() : undefined} {...rest}>
      {fromNow ? writeFromNow(date.valueOf(), locale) : date.format(format)}
    </time>
  )
})
