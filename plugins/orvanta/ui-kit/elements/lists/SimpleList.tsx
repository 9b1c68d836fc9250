import clsx from 'clsx'
import { memo, type ReactNode, useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { useCellKeys } from '../../focus/useCellKeys.ts'
import { LoadingSpinner } from '../states/loading.tsx'
import type { ListPage } from './DataList.tsx'
import { heightBelow, NEAR_END } from './nearEnd.ts'
import { idOf, processData } from './processData.ts'
import { RowWindow } from './RowWindow.tsx'

/** What a row is drawn from. */
export interface SimpleListRow<Item> {
  item: Item
  index: number
  isSelected: boolean
  scrollContainer: Element | null
  onClick: () => void
}

export interface SimpleListProps<Item extends object> {
  className?: string
  data?: Item[]
  rowRenderer: (row: SimpleListRow<Item>) => ReactNode
  /** The key of an item; its `id` unless given. */
  rowIdentifier?: (item: Item) => unknown
  emptyRenderer?: () => ReactNode
  /** Loads a page, counted from 0, whenever the list needs more rows. An owner that gives `data` keeps the rows itself. */
  dataLoader?: (page: { pageNumber: number }) => Promise<ListPage<Item> | null | undefined>
  /** An owner that gives them decides what is selected. */
  selectedItems?: Item[]
  /** Every click adds to the selection or takes from it: fingers have no Ctrl key. */
  multiselectable?: boolean
  alwaysMultiselectable?: boolean
  autoSelectFirstItem?: boolean
  scrollContainer?: Element | null
  onSelect?: (selectedItems: Item[]) => unknown
}

/** A list whose owner draws the contents of its rows. The arrows lead along rows that are buttons of the class `list-item`. */
export function SimpleList<Item extends object>({
  className,
  data,
  rowRenderer,
  rowIdentifier = (item) => idOf(item, 'id'),
  emptyRenderer,
  dataLoader,
  selectedItems,
  multiselectable = false,
  alwaysMultiselectable = multiselectable,
  autoSelectFirstItem = false,
  scrollContainer = null,
  onSelect,
}: SimpleListProps<Item>) {
  const { items, loadMore } = usePages(data, dataLoader)
  const rowKeys = useCellKeys<HTMLUListElement>('list-item')
  const [ownSelection, setOwnSelection] = useState<Item[]>([])
  const selection = selectedItems ?? ownSelection
  const selectedKeys = new Set(selection.map(rowIdentifier))
  const select = (next: Item[]) => {
    setOwnSelection(next)
    onSelect?.(next)
  }

  // The rows get one function for good, so that a click draws only the rows that it changes.
  const toggle = useRef<(item: Item) => void>(null)
  useLayoutEffect(() => {
    toggle.current = (item) => {
      const key = rowIdentifier(item)
      if (!alwaysMultiselectable) select([item])
      else if (selectedKeys.has(key)) select(selection.filter((selected) => rowIdentifier(selected) !== key))
      else select([...selection, item])
    }
  })
  const handleClick = useCallback((item: Item) => toggle.current?.(item), [])

  const first = items?.[0]
  const selectFirst = useEffectEvent(() => {
    if (autoSelectFirstItem && first && !selection.length) select([first])
  })
  useEffect(() => {
    if (first) selectFirst()
  }, [first])

  const handleScroll = useEffectEvent(() => {
    if (scrollContainer && heightBelow(scrollContainer) < NEAR_END) loadMore()
  })
  useEffect(() => {
    const listener = () => handleScroll()
    scrollContainer?.addEventListener('scroll', listener, { passive: true })
    return () => scrollContainer?.removeEventListener('scroll', listener)
  }, [scrollContainer])

  if (!items) return <LoadingSpinner />
  if (!items.length) return emptyRenderer?.()
  return (
    <ul {...rowKeys} className={clsx('ov-list', className)}>
      <RowWindow
        items={items}
        renderRow={(item, index) => {
          const key = rowIdentifier(item)
          return (
            <li key={(key as string | undefined) ?? index}>
              <Row
                item={item}
                index={index}
                isSelected={selectedKeys.has(key)}
                scrollContainer={scrollContainer}
                rowRenderer={rowRenderer as RowProps['rowRenderer']}
                onClick={handleClick as RowProps['onClick']}
              />
            </li>
          )
        }}
      />
    </ul>
  )
}

interface RowProps extends Omit<SimpleListRow<object>, 'onClick'> {
  rowRenderer: (row: SimpleListRow<object>) => ReactNode
  onClick: (item: object) => void
}

const Row = memo(function Row({ rowRenderer, onClick, ...row }: RowProps) {
  return rowRenderer({ ...row, onClick: () => onClick(row.item) })
})

/** The rows that the owner gives, else those that its loader has brought so far; nothing before the first page. */
function usePages<Item extends object>(data: Item[] | undefined, dataLoader: SimpleListProps<Item>['dataLoader']) {
  const [loaded, setLoaded] = useState<{ items: Item[]; isComplete: boolean }>()
  const progress = useRef({ nextPage: 0, isLoading: false })
  const [reads] = useState(() => new NewestRead())

  const loadMore = useEffectEvent(async () => {
    const { nextPage, isLoading } = progress.current
    if (!dataLoader || isLoading || loaded?.isComplete) return
    progress.current.isLoading = true
    try {
      const reply = await reads.run(() => dataLoader({ pageNumber: nextPage }))
      if (!reply) return
      const { data: rows, totalPages = 0 } = reply.answer ?? {}
      setLoaded((before) => ({
        items: processData(before?.items ?? [], rows ?? [], 'id', true),
        isComplete: nextPage + 1 >= totalPages,
      }))
      progress.current = { nextPage: nextPage + 1, isLoading: false }
    } catch (error) {
      ErrorLog.error('SimpleList -> dataLoader', error)
      progress.current.isLoading = false
      setLoaded((before) => before ?? { items: [], isComplete: false })
    }
  })
  useEffect(() => {
    void loadMore()
    return () => {
      reads.drop()
      progress.current.isLoading = false
    }
  }, [reads])

  return { items: data ?? (dataLoader ? loaded?.items : []), loadMore }
}
