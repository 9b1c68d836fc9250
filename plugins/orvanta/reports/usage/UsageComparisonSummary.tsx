/*
 * Shows one button for each kind of usage, with its count and its change against the compared
 * range. The table KINDS ties a usage type to its member in the header data and to its icon. A
 * click reports the usage type, and the button of the current type is marked as selected.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Comparison, UsageHeader, UsageType } from '#tenant-server/contract/reports.ts'
import { formatFigure, formatPercent } from '../model/formatFigure.ts'

/**
 * Each row holds the usage type, the member of UsageHeader with its figures, and the icon class.
 * The const assertion keeps the literal types, so that data[member] and onItemDidClick(kind) are
 * checked by the compiler. The order here is the order on the page.
 */
const KINDS = [
  ['SESSION', 'sessions', 'p-icon-exchange'],
  ['LESSON', 'lessons', 'p-icon-list-alt'],
  ['ASSESSMENT', 'assessments', 'p-icon-list-ol'],
  ['POLL', 'polls', 'p-icon-bar-chart-o'],
  ['ASSIGNMENT', 'assignments', 'p-icon-paste'],
] as const

interface UsageComparisonSummaryProps {
  data: UsageHeader
  usageType: UsageType
  onItemDidClick: (usageType: UsageType) => void
}

export function UsageComparisonSummary({ data, usageType, onItemDidClick }: UsageComparisonSummaryProps) {
  return (
    <ul className="comparison-summary">
      {KINDS.map(([kind, member, icon]) => (
        <UsageComparisonItem
          key={kind}
          name={lang.report.platformUsage.headers[kind]}
          iconCls={icon}
          data={data[member]}
          selected={kind === usageType}
          onItemDidClick={() => onItemDidClick(kind)}
        />
      ))}
    </ul>
  )
}

interface UsageComparisonItemProps {
  name: string
  iconCls: string
  data: Comparison
  selected: boolean
  onItemDidClick: () => void
}

function UsageComparisonItem({ name, iconCls, data, selected, onItemDidClick }: UsageComparisonItemProps) {
  const texts = lang.report.platformUsage
  // With 5 now and 0 before, the words are compareZeroCount with 5; with 0 now and 8 before,
  // zeroCount with 8. When both are 0 there are no words, and the percentage is shown.
  const { count, comparisonCount, delta } = data
  // No change has no trend, hence neither class nor arrow. The percentage is shown without its
  // sign, so the arrow and the hidden text must tell the direction.
  const trend = delta === 0 ? undefined : delta > 0 ? 'gain' : 'loss'
  // A change from nothing, or to nothing, is told in words: a percentage would say little.
  const words =
    (count === 0) !== (comparisonCount === 0)
      ? stringFormat(count ? texts.compareZeroCount : texts.zeroCount, count || comparisonCount)
      : undefined
  return (
    <li className={clsx(trend, selected && 'state-selected')}>
      <button type="button" className="ov-card" aria-pressed={selected} title={words} onClick={onItemDidClick}>
        <span className="name">
          <span className={`icon ${iconCls}`} aria-hidden="true" />
          <span className="ov-cut">{name}</span>
        </span>
        <span className="new-count ov-num">{formatFigure(count)}</span>
        <span className="delta ov-num">
          {trend && <span className={trend === 'gain' ? 'p-icon-caret-up' : 'p-icon-caret-down'} aria-hidden="true" />}
          <span className="ov-hidden-label">{words ?? (trend && texts[trend])}</span>
          {!words && formatPercent(Math.abs(delta))}
        </span>
      </button>
    </li>
  )
}
