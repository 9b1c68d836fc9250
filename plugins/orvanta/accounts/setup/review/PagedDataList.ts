import { RetryingList } from '../page/SetupList.tsx'

/** A list that shows the one page which its owner names. */
export class PagedDataList<Row extends object> extends RetryingList<Row> {
  override componentDidUpdate(previous: this['props'], previousState: this['state']): void {
    super.componentDidUpdate(previous, previousState)
    const { pageNumber } = this.props
    if (pageNumber !== previous.pageNumber) void this.fetchData(pageNumber)
  }
}
