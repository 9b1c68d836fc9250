/*
 * Shows the chosen item in a button that opens a list to pick another. The view turns `data` into
 * options and hands the select the chosen one's id. A pick comes back as an id, is turned into its
 * item again and goes to `onSelect`, then through the base's `handleChange` to the page and the
 * form.
 */
import clsx from 'clsx'
import { type ReactNode, useState } from 'react'
import { Button, Select, SelectValue } from 'react-aria-components'
import { PageLocale } from '../PageLocale.tsx'
import { Choice, type ChoiceProps, type ChoiceViewProps, frameProps, type ItemComponent } from './Choice.ts'
import { ChoiceList } from './ChoiceList.tsx'
import { findOption, optionsOf } from './options.ts'

export interface DropdownListProps extends ChoiceProps {
  valueComponent?: ItemComponent
}

/** A choice of one item from a list. */
export class DropdownList extends Choice<DropdownListProps> {
  override render(): ReactNode {
    return <DropdownListView {...this.props} onChange={this.handleChange} />
  }
}

function DropdownListView(props: ChoiceViewProps<DropdownListProps>) {
  const { id, data = [], value, defaultValue, placeholder = '', readOnly, busy, onChange, onSelect } = props
  const { valueComponent: ValueView } = props
  // The last pick. It is stored in any case but counts only while the page passes no `value`.
  const [own, setOwn] = useState<unknown>()
  const options = optionsOf(data, props)
  // The page's `value` goes before the own pick. `defaultValue` steps in whenever that search
  // finds no option, so also for a `value` that `data` does not hold.
  const chosen =
    findOption(options, value === undefined ? own : value, props) ?? findOption(options, defaultValue, props)
  // Listeners get the item, not the id: a press on the second of two texts reports that text
  // itself. An id without an option gives undefined, which is reported too.
  const handleChange = (id: unknown) => {
    const item = options.find((option) => option.id === id)?.item
    setOwn(item)
    onSelect?.(item)
    onChange(item)
  }
  return (
    <PageLocale>
      <Select
        {...frameProps(props)}
        value={chosen?.id ?? null}
        isOpen={readOnly ? false : undefined}
        // Its options may still be on their way.
        allowsEmptyCollection
        onChange={handleChange}
        // A label or form around the list must not act on clicks inside it.
        onClick={(event) => event.preventDefault()}
      >
        <Button id={id} className="form-control ov-choice__field" data-readonly={readOnly || undefined}>
          <SelectValue className={clsx('ov-cut ov-grow', !chosen && 'ov-choice__placeholder')}>
            {chosen && ValueView ? <ValueView item={chosen.item} /> : (chosen?.text ?? placeholder)}
          </SelectValue>
          <span className={busy ? 'p-icon-spinner' : 'p-icon-caret-down'} />
        </Button>
        <ChoiceList {...props} options={options} />
      </Select>
    </PageLocale>
  )
}
