/*
 * Draws the records of the view's source as options of a listbox. The outer component follows the
 * records, the count of finished reads and the tab stop; a row asks the view for its marks and its
 * template. Focus and blur are written back to the view, which works out the next tab stop from
 * them.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useLayoutEffect } from 'react'
import { handleRowKey } from '../../elements/lists/handleRowKey.ts'
import type { ListItem } from './ListSource.ts'
import type { PagedListView } from './PagedListView.tsx'

/** Each row follows its own record: a changed field draws one row again. */
export const ListRows = observer(function ListRows({ view }: { view: PagedListView }) {
  const { items, reads } = view.source
  // Without a dependency list this runs after each render of the component, as rows also change
  // without a read. Until a first read has finished, nothing is reported.
  useLayoutEffect(() => {
    if (reads) view._listDataBound()
  })
  const { tabStop } = view
  return items.map((item, index) => (
    <ListRow key={item.id} view={view} item={item} isAlternate={index % 2 === 1} isTabStop={item === tabStop} />
  ))
})

interface ListRowProps {
  view: PagedListView
  item: ListItem
  isAlternate: boolean
  isTabStop: boolean
}

const ListRow = observer(function ListRow({ view, item, isAlternate, isTabStop }: ListRowProps) {
  const isSelected = view.isSelected(item)
  const isTicked = Boolean(view.checkedItems[item.id])
  return (
    <div
      role="option"
      tabIndex={isTabStop ? 0 : -1}
      data-id={item.id}
      aria-selected={isSelected}
      aria-checked={view.showSelectedCheckBox ? isTicked : undefined}
      className={clsx('list-item item', isTicked && 'checkbox-selected')}
      onFocus={() => view.set('focusedId', item.id)}
      onBlur={() => Object.assign(view, { focusedId: undefined, leftId: item.id })}
      onKeyDown={handleRowKey}
    >
      {view._wrapCheckbox(isAlternate ? view._altListTemplate(item) : view._listTemplate(item), item)}
    </div>
  )
})
