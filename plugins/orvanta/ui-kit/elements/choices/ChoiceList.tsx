import type { ComponentType } from 'react'
import { Button, ListBox, ListBoxItem, Popover } from 'react-aria-components'
import type { Option } from './options.ts'

export type ItemComponent = ComponentType<{ item: unknown }>

/** Names the lists that belong to a field somewhere else on the page. */
export const CHOICE_LIST = 'ov-choice-list'

interface ChoiceListProps {
  /** Left out inside a combobox, which filters the options itself. */
  options?: Option[]
  emptyText?: string
  itemComponent?: ItemComponent
  /** Something to do with the typed text, shown above the options. */
  offer?: { text: string; onPress: () => void }
}

/** The list that opens under a choice's field. */
export function ChoiceList({ options, emptyText, itemComponent: ItemView, offer }: ChoiceListProps) {
  return (
    <Popover ref={raise} className={CHOICE_LIST} offset={4}>
      {offer && (
        <Button
          slot={null}
          className="list-item ov-choice-list__offer"
          excludeFromTabOrder
          preventFocusOnPress
          onPress={offer.onPress}
        >
          {offer.text}
        </Button>
      )}
      <ListBox
        items={options}
        className="dropdown-menu-list"
        renderEmptyState={() => <div className="ov-choice-list__empty">{emptyText}</div>}
      >
        {(option: Option) => (
          <ListBoxItem id={option.id} textValue={option.text} className="list-item">
            <span className="ov-grow">{ItemView ? <ItemView item={option.item} /> : option.text}</span>
            <span className="ov-choice-list__mark p-icon-check" />
          </ListBoxItem>
        )}
      </ListBox>
    </Popover>
  )
}

/** Into the browser's top layer, above a floating menu that the field may stand in. */
function raise(list: HTMLElement | null): void {
  list?.setAttribute('popover', 'manual')
  list?.showPopover?.()
}
