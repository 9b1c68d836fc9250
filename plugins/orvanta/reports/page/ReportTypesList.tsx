/*
 * Shows a card for each report that the user may run and hands the chosen kind to the parent. On a
 * phone a message takes the place of the cards.
 */
import { useState } from 'react'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { offeredKinds } from '../model/permissions.ts'
import type { ReportKind } from '../model/REPORT_CONSTANTS.ts'
import { ReportMessage } from './ReportContentView.tsx'

const REPORT_ICONS: Record<ReportKind, string> = {
  performance: 'p-icon-list-ol',
  itemAnalysis: 'p-icon-bar-chart-o',
  platformUsage: 'p-icon-bar-chart-o',
}

export function ReportTypesList({ onReportTypeDidClick }: { onReportTypeDidClick: (kind: ReportKind) => void }) {
  // The function itself is passed, so React calls it once, on mounting. Permissions that change
  // later don't alter the list until it is mounted again.
  const [kinds] = useState(offeredKinds)
  const isSmall = useMediaQuery(DEVICE_QUERIES.PHONE)
  const { menu, reportTypes } = lang.report
  if (isSmall)
    return (
      <ReportMessage
        icon="p-icon-file-text"
        title={menu.unavailableMobileHeaderTxt}
        text={menu.unavailableMobileDesc}
      />
    )
  // The click handler sits on the card, and the button has none: its click, from the mouse or the
  // keyboard, bubbles up to the card. A handler on the button as well would choose the report
  // twice. As all buttons bear the same text, each is described by the title of its card.
  return (
    <ul className="ov-list report-types-list">
      {kinds.map((kind) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard presses its button
        <li key={kind} className="report-types-list-item ov-card" onClick={() => onReportTypeDidClick(kind)}>
          <span className={`icon object-icon k-lesson ${REPORT_ICONS[kind]}`} aria-hidden="true" />
          <h2 className="report-types-list-item-title" id={`report-item-${kind}`}>
            {reportTypes[kind]}
          </h2>
          <p className="report-types-list-item-desc">
            <b>{menu.description.emphasis[kind]}</b>&nbsp;{menu.description[kind]}
          </p>
          <button type="button" className="button button-tertiary" aria-describedby={`report-item-${kind}`}>
            {menu.runReport}
          </button>
        </li>
      ))}
    </ul>
  )
}
