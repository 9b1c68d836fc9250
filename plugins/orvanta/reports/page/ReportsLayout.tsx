import type { ReactNode } from 'react'
import { bySlot } from '#ui-kit/layout/bySlot.ts'
import type { ReportKind } from '../model/REPORT_CONSTANTS.ts'

const LAYOUT = {
  HEADER: 'module-header',
  MENU: 'report-menu',
  MY_REPORTS: 'my-reports',
  CONTENT: 'module-body',
} as const

interface ReportsLayoutProps {
  /** Read by the layout around it. */
  layoutRole?: string
  showMenu: boolean
  showMyReports: boolean
  reportType?: ReportKind
  children: ReactNode
}

/** A report keeps its state behind the menu and behind My Reports, which is built afresh each time. */
export function ReportsLayout({ showMenu, showMyReports, reportType, children }: ReportsLayoutProps) {
  const slots = bySlot(children, LAYOUT)
  const region = (role: keyof typeof slots, isHidden = false) => (
    <div className={`ov-reports__${role}`} hidden={isHidden}>
      {slots[role][0]}
    </div>
  )
  return (
    <div className="reports-body">
      {region(LAYOUT.HEADER)}
      {region(LAYOUT.MENU, !showMenu)}
      {showMyReports && region(LAYOUT.MY_REPORTS)}
      {reportType && region(LAYOUT.CONTENT, showMenu || showMyReports)}
    </div>
  )
}

ReportsLayout.LAYOUT = LAYOUT
