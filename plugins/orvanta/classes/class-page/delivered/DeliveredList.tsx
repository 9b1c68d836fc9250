/*
 * Draws a paged list of delivered work, with a button that turns its order around. Subclasses say
 * through `kind` and `describe` what a row and the empty list look like, while the paging and the
 * selection come from `PagedListView`. Rows, order and failures all live in `source`: reads don't
 * throw from here, and the drawing looks at `source.hasFailed` instead.
 */
import type { ReactNode } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import type { ListItem, Sort } from '#ui-kit/legacy/lists/ListSource.ts'
import { PagedListView } from '#ui-kit/legacy/lists/PagedListView.tsx'
import { Icon } from '../shell/blocks.tsx'
import type { ClassInfo } from '../shell/ClassInfo.ts'

export interface RowLook {
  title: string
  meta: string
  /** Short words at the row's end, each with the kind of its tag. */
  tags?: ([text: string, kind?: string] | false | undefined)[]
}

/** What was delivered to a class, the newest first. The school sorts. */
export abstract class DeliveredList<Row> extends PagedListView {
  /**
   * `declare` creates no field, so nothing resets a value that the base class has set from the
   * options.
   */
  declare classInfo: ClassInfo
  declare sortAsc?: boolean

  /** The icon of its kind of work, and what stands there while the class has none. */
  protected abstract get kind(): { icon: string; empty: { header: string; description: string } }

  /**
   * A subclass that answers undefined gets neither a sort nor the button for it.
   */
  protected get sortField(): string | undefined {
    return 'startTime'
  }

  protected get classId(): string {
    return this.classInfo.classId ?? this.classInfo.id
  }

  override init(options: object): void {
    super.init({ autoBind: true, ...options })
    // This must follow `super.init`, which takes `classInfo` from the options.
    this.listLabel = this.classInfo.text
  }

  override _getSort(): Sort | undefined {
    // `sortAsc` is undefined at first, which gives `DESC` and so the newest first.
    return this.sortField ? { field: this.sortField, dir: this.sortAsc ? 'ASC' : 'DESC' } : undefined
  }

  toggleSort(): void {
    this.sortAsc = !this.sortAsc
    // The button is drawn only where there is a `sortField`, so `_getSort` has an answer here. The
    // `catch` keeps a failed read from ending as an unhandled rejection.
    void this.source.sort(this._getSort()!).catch(() => {})
  }

  /** The list says by itself that a page is missing. */
  override async readPage(page: number, options?: object): Promise<void> {
    // This resolves after a failure too, so a caller must look at `source.hasFailed` to know how
    // it went.
    await this.source.read(page, options).catch(() => {})
  }

  override _listTemplate(item: ListItem): ReactNode {
    // A list's items are the rows that it has read.
    const { title, meta, tags = [] } = this.describe(item as Row)
    // Tags that are false or undefined draw nothing, so `describe` can write its conditions
    // straight into the list. A tag's text is also its key, so it must not occur twice in a row.
    return (
      <>
        <Icon name={this.kind.icon} className="object-icon" />
        <span className="ov-class-row">
          <bdi className="ov-cut mod-lines">{title}</bdi>
          <small>{meta}</small>
        </span>
        <span className="ov-class-list__tags">
          {tags.map(
            (tag) =>
              tag && (
                <span key={tag[0]} className={`ov-tag ${tag[1] ?? ''}`}>
                  {tag[0]}
                </span>
              ),
          )}
        </span>
      </>
    )
  }

  override _getEmptyContentTemplate(): ReactNode {
    const { icon, empty } = this.kind
    // After a failed read nobody knows whether the class has work, so the list doesn't claim to be
    // empty.
    return (
      !this.source.hasFailed && (
        <EmptyState wrapperCls={`p-icon-${icon}`} title={empty.header} description={empty.description} />
      )
    )
  }

  override _tplContent(): ReactNode {
    const { newestFirst, oldestFirst } = this.lang.class.list
    const { items, hasFailed } = this.source
    // The button names the present order, not the one that a press leads to. It needs rows, while
    // the retry stands below whatever pages were read.
    return (
      <div className="ov-class-list">
        {this.sortField && items.length > 0 && (
          <div className="section-controls mod-end">
            <Button
              buttonType={3}
              icon={`p-icon-sort-amount-${this.sortAsc ? 'asc' : 'desc'}`}
              text={this.sortAsc ? oldestFirst : newestFirst}
              repeats
              action={this.proxy(this.toggleSort)}
            />
          </div>
        )}
        {this._constructList()}
        {hasFailed && <ListFailure onRetry={() => this.load()} />}
      </div>
    )
  }

  /**
   * Turns a row into its texts. It runs for each row at each drawing, so it should be quick and
   * change nothing.
   */
  protected abstract describe(row: Row): RowLook
}
