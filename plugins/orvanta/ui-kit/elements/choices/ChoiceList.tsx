import { Button, ListBox, ListBoxItem } from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import { CoveringPopover } from '../CoveringPopover.tsx'
import { CHOICE_LIST } from './CHOICE_LIST.ts'
import type { ChoiceProps } from './Choice.ts'
import type { Option } from './options.ts'

interface ChoiceListProps extends Pick<ChoiceProps, 'busy' | 'messages' | 'itemComponent'> {
  /** Left out inside a combobox, which filters the options itself. */
  options?: Option[]
  /** The list is empty only because nothing matches the typed text. */
  isFiltered?: boolean
  /** Offered above the options while there is a text to make an entry of. */
  onCreate?: () => void
}

/** The list that opens under a choice's field. */
export function ChoiceList({
  options,
  isFiltered = false,
  busy,
  messages = {},
  itemComponent: ItemView,
  onCreate,
}: ChoiceListProps) {
  const { list, filter } = lang.elementMultiselect.reactWidget
  const { emptyList = list, emptyFilter = filter, createNew } = messages
  const emptyState = busy ? <span className="p-icon-spinner" /> : isFiltered ? emptyFilter : emptyList
  return (
    <CoveringPopover ref={raise} className={CHOICE_LIST} offset={4}>
      {onCreate && createNew && (
        <Button
          slot={null}
          className="list-item ov-choice-list__offer"
          excludeFromTabOrder
          preventFocusOnPress
          onPress={onCreate}
        >
          {createNew}
        </Button>
      )}
      <ListBox
        items={options}
        className="dropdown-menu-list"
        renderEmptyState={() => <div className="ov-choice-list__empty">{emptyState}</div>}
      >
        {(option: Option) => (
          <ListBoxItem id={option.id} textValue={option.text} className="list-item">
            <span className="ov-grow">{ItemView ? <ItemView item={option.item} /> : option.text}</span>
            <span className="ov-choice-list__mark p-icon-check" />
          </ListBoxItem>
        )}
      </ListBox>
    </CoveringPopover>
  )
}

/** Into the browser's top layer, above a floating menu that the field may stand in. */
export function raise(list: HTMLElement | null): void {
  list?.setAttribute('popover', 'manual')
  list?.showPopover?.()
}
