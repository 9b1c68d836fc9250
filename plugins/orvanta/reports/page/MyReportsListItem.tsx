/*
 * Renders one saved report as a row with its date, name, type and two buttons. Clicking the name
 * does the same as the button for viewing. Both actions come in through the props and receive the
 * whole report.
 */
import type { MouseEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { SavedReport } from '#tenant-server/contract/reports.ts'
import { SelectableListItem } from '#ui-kit/elements/lists/SelectableListItem.tsx'
import { REPORT_CONSTANTS } from '../model/REPORT_CONSTANTS.ts'

/**
 * The result is ignored, so an action may be asynchronous but has to deal with its own failures.
 */
type Action = (report: SavedReport) => unknown

/** Its buttons show while it is selected, hovered or has the focus. */
export class MyReportsListItem extends SelectableListItem<{ item: SavedReport; onView: Action; onDelete: Action }> {
  override renderContent(): ReactNode {
    const { item, onView, onDelete } = this.props
    const texts = lang.report.myReports.listItem
    return (
      <>
        <span className="report-date ov-num">{DateFormatter.format(item.createdOn, 'SHORT_DATE')}</span>
        {/* biome-ignore lint/a11y: the button beside it serves the keyboard */}
        <span className="report-name ov-cut" title={item.name} onClick={() => onView(item)}>
          {item.name}
        </span>
        <span className="report-item-actions">
          {this.renderButton('p-icon-eye', texts.view, onView)}
          {this.renderButton('p-icon-trash-o', texts.delete, onDelete)}
        </span>
        <span className="report-type">{lang.report.reportTypes[REPORT_CONSTANTS.REPORT_NAMES[item.reportType]]}</span>
      </>
    )
  }

  private renderButton(icon: string, label: string, action: Action): ReactNode {
    const handleClick = (event: MouseEvent) => {
      // Keeps the click from handlers further up, so that pressing a button doesn't count as a
      // click on the row too.
      event.stopPropagation()
      // The report is read from the props at the time of the click, not when the button was
      // rendered.
      action(this.props.item)
    }
    const className = `button button-tertiary mod-icon ${icon}`
    return <button type="button" className={className} title={label} aria-label={label} onClick={handleClick} />
  }
}
