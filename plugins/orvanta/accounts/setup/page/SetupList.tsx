import { type JSXElementConstructor, type ReactNode, type Ref, useState } from 'react'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { DataList, type ListPage } from '#ui-kit/elements/lists/DataList.tsx'
import { idOf } from '#ui-kit/elements/lists/processData.ts'
import { ListFailure, NoResults } from '#ui-kit/elements/states/ListStates.tsx'
import { tellIfFailed } from '../notices.ts'

interface SetupListProps<Row extends object> {
  ref?: Ref<RetryingList<Row>>
  /** Another key makes a fresh list, which begins at its first page. */
  listKey: string
  heading: (total: number) => string
  /** They stand beside the heading. */
  controls?: ReactNode
  itemClass: JSXElementConstructor<never>
  pageSize?: number
  empty?: ReactNode
  dataService: (pageNumber: number, pageSize: number) => Promise<ListPage<Row>>
  /** Without a row when the list is empty. */
  onSelect: (row?: Row) => void
  onOpen: () => void
}

/** A counted list that reads on while it is scrolled, and selects its first row. */
export function SetupList<Row extends object>(props: SetupListProps<Row>) {
  const { ref, listKey, heading, controls, itemClass, pageSize = 25, empty, dataService, onSelect, onOpen } = props
  const [total, setTotal] = useState(0)
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  return (
    <section className="ov-setup-list">
      <ListHead title={heading(total)}>{controls}</ListHead>
      <div ref={setScroller} className="ov-setup-list__scroller">
        <RetryingList<Row>
          ref={ref}
          key={listKey}
          itemClass={itemClass}
          pageSize={pageSize}
          scrollContainer={scroller}
          empty={empty ?? <NoResults />}
          maySelect={mayLeavePage}
          dataService={(pageNumber, size) => tellIfFailed(dataService(pageNumber, size))}
          onTotalDidChange={setTotal}
          onDataDidLoad={(_, rows) => rows.length === 0 && onSelect()}
          onSelectionDidChange={(_, __, [row]) => onSelect(row)}
          onItemDidClick={onOpen}
        />
      </div>
    </section>
  )
}

export function ListHead({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <header className="ov-setup-list__head">
      <h2>{title}</h2>
      {children}
    </header>
  )
}

interface RetryingListProps {
  empty?: ReactNode
  onTotalDidChange?: (total: number) => void
}

const isSameRow = (one: object, other: object) => idOf(one, 'id') === idOf(other, 'id')

/** A list that offers to ask again when it has got nothing. */
export class RetryingList<Row extends object, P = object> extends DataList<Row, P & RetryingListProps> {
  /** Puts the next row in the place of a deleted one, so that whoever deletes many needn't find their place again. */
  takeOut(item: Row): void {
    const place = this.items.findIndex((row) => isSameRow(row, item))
    const left = this.items.filter((row) => !isSameRow(row, item))
    this.removeItem(item)
    this.selectItem(left[Math.max(place, 0)] ?? left.at(-1))
    // A row of the next page has moved up into this one.
    void this.fetchData()
  }

  override componentDidUpdate(previous: this['props'], previousState: this['state']): void {
    super.componentDidUpdate(previous, previousState)
    const { totalElements = 0 } = this.state
    if (totalElements !== previousState.totalElements) this.props.onTotalDidChange?.(totalElements)
  }

  override renderEmpty(): ReactNode {
    const { error, failure } = this.state
    return error ? <ListFailure failure={failure} onRetry={() => void this.fetchData()} /> : this.props.empty
  }
}
