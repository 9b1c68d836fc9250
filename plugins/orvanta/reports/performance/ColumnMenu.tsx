/*
 * Opens a popover with a tick for each graded item, to show or hide its column. The choice isn't
 * kept here: the ticks are read from hidden, and a change only hands the item's id to the caller,
 * who must pass a new set down before the tick moves.
 */
import { Button, Dialog, DialogTrigger } from 'react-aria-components'
import { lang } from '#foundation/locale/lang.ts'
import type { GradedItem } from '#tenant-server/contract/reports.ts'
import { CoveringPopover } from '#ui-kit/elements/CoveringPopover.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { PageLocale } from '#ui-kit/elements/PageLocale.tsx'
import { describeTime } from './describeTime.ts'

interface ColumnMenuProps {
  items: readonly GradedItem[]
  /**
   * The ids of the columns that are switched off, so an empty set ticks them all.
   */
  hidden: ReadonlySet<string>
  onToggle: (itemId: string) => void
}

export function ColumnMenu({ items, hidden, onToggle }: ColumnMenuProps) {
  const { chooseColumns } = lang.report.performance.scoresTable
  return (
    <PageLocale>
      <DialogTrigger>
        <Button className="button button-secondary p-icon-table">{chooseColumns}</Button>
        <CoveringPopover className="ov-report-popover ov-scores__columns" placement="bottom end" offset={4}>
          <Dialog aria-label={chooseColumns}>
            {items.map((item) => (
              <Tick key={item.id} checked={!hidden.has(item.id)} onChange={() => onToggle(item.id)}>
                {item.name} <span className="ov-muted ov-small">{describeTime(item)}</span>
              </Tick>
            ))}
          </Dialog>
        </CoveringPopover>
      </DialogTrigger>
    </PageLocale>
  )
}
