import type { ReactNode } from 'react'
import { DataList } from '#ui-kit/elements/lists/DataList.tsx'

/** Given rows as the description of a term. */
export class DescriptionList<Row extends object> extends DataList<Row, { empty?: ReactNode }> {
  override render(): ReactNode {
    const { items } = this
    return <dd className={this.props.listWrapper}>{items.length > 0 ? this.renderList(items) : this.props.empty}</dd>
  }
}
