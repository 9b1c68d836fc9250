/*
 * Turns one array into a tab list and its panels, all mounted at once. It keeps no selection: the
 * owner must pass a new `activeId` after a choice.
 */
import type { ReactNode } from 'react'
import { AriaTab, AriaTabList, AriaTabPanel, AriaTabPanelWrapper } from './AriaTabs.tsx'

export interface TabbedPanel {
  id: string
  title: string
  content: ReactNode
}

/** What an `AriaTabWrapper` holds: a tab for each panel, and the panels. */
export function TabbedPanels({ panels, activeId }: { panels: TabbedPanel[]; activeId?: string }) {
  // The panels get a plain true or false, never undefined, so without an `activeId` all are
  // hidden.
  return (
    <>
      <AriaTabList>
        {panels.map(({ id, title }) => (
          <AriaTab key={id} id={id} active={id === activeId} letterNavigationText={title}>
            {title}
          </AriaTab>
        ))}
      </AriaTabList>
      <AriaTabPanelWrapper>
        {panels.map(({ id, content }) => (
          <AriaTabPanel key={id} tabId={id} active={id === activeId}>
            {content}
          </AriaTabPanel>
        ))}
      </AriaTabPanelWrapper>
    </>
  )
}
