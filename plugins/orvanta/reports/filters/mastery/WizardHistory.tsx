// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { GroupListItem } from '#classes/class-page/groupings/GroupListItem.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DataList } from '#ui-kit/elements/lists/DataList.tsx'
import type { HistoryEntry } from './masteryHistory.ts'
import '../filters.css'

interface WizardHistoryProps {
  wrapperCls?: string
  historyList: HistoryEntry[]
  onWizardHistoryItemDidClick: (entry: HistoryEntry) => unknown
}

/** The steps of a wizard that have been taken. */
export function WizardHistory({ wrapperCls, historyList, onWizardHistoryItemDidClick }: WizardHistoryProps) {
  // An entry is identified by its `keyForHistory`. The list passes the item as its first argument
  // here, which is dropped, so the caller gets just the entry.
  return (
    <div className={clsx('wizard-history', wrapperCls)}>
      <DataList<HistoryEntry>
        listClass="basic"
        idProperty="keyForHistory"
        autoSelectFirstItem={false}
        data={historyList}
        itemClass={WizardHistoryItem}
        itemProps={{ wrapperCls: 'wizard-history-item list-item' }}
        onItemDidClick={(_, entry) => onWizardHistoryItemDidClick(entry)}
      />
    </div>
  )
}

/**
 * Draws one step. The fields of the entry arrive as props of the item, next to those from
 * `itemProps`.
 */
class WizardHistoryItem extends GroupListItem<HistoryEntry> {
  override render(): ReactNode {
    // A step that isn't enabled stays in the data but draws nothing, so the list may show fewer
    // items than `historyList` holds.
    return this.props.enabledForHistory ? super.render() : null
  }

  override renderContent(): ReactNode {
    // The label and the number of the step are put into one translated text, in the order of its
    // placeholders, and the step's content follows below it.
    const { labelForHistory, step, contentForHistory } = this.props
    return (
      <>
        <span className="ov-muted ov-small">{stringFormat(lang.report.mastery.step, labelForHistory, step)}</span>
        <span>{contentForHistory}</span>
      </>
    )
  }
}
