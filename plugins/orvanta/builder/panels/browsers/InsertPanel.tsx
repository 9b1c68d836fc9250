/*
 * Shows the drive, or just the school's widgets, to pick something for a card. For widgets it
 * first loads their sources, and a plain panel takes the browser's place while they load or when
 * there are none. Once the browser is there, it is told whether the card is empty each time that
 * changes.
 */
import { useEffect, useRef } from 'react'
import { loadSources } from '#drive/search/sources.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { Panel } from '../Panel.tsx'
import { BuilderResourceBrowser, WidgetsBrowser } from './BuilderResourceBrowser.ts'
import { DriveBrowserPanel, type DriveChoices } from './DriveBrowserPanel.tsx'

interface InsertPanelProps extends DriveChoices {
  isForWidgets: boolean
  cardIsEmpty: boolean
}

/** The drive, or the school's widgets, for something to put on a card. */
export default function InsertPanel(props: InsertPanelProps) {
  return props.isForWidgets ? <WidgetsBrowserPanel {...props} /> : <BuilderDriveBrowserPanel {...props} />
}

/**
 * The two flags are taken out here, so that only the callbacks are passed on to the panel.
 */
function BuilderDriveBrowserPanel({ isForWidgets, cardIsEmpty, ...choices }: InsertPanelProps) {
  const browser = useRef<BuilderResourceBrowser>(undefined)
  // Goes through the ref because the browser's configuration is read only once, when it opens.
  useEffect(() => browser.current?.updateCardIsEmpty(cardIsEmpty), [cardIsEmpty])
  return (
    <DriveBrowserPanel
      ref={browser}
      BrowserPanelClass={isForWidgets ? WidgetsBrowser : BuilderResourceBrowser}
      {...choices}
    />
  )
}

function WidgetsBrowserPanel(props: InsertPanelProps) {
  const { value: sources, hasFailed } = useLoaded(SOURCE_TYPES.WIDGETS, () => loadSources([SOURCE_TYPES.WIDGETS]))
  // After a failure the browser asks again, and says what is wrong.
  if (hasFailed || sources?.length) return <BuilderDriveBrowserPanel {...props} />
  // While loading, sources is undefined and the panel has just its title; an empty list adds the
  // message.
  return (
    <Panel title={lang.planner.resource.widgetsTitle} onCancel={props.onCancel}>
      {sources && <EmptyState wrapperCls="p-icon-gears" title={lang.planner.resource.noWidgets} description="" />}
    </Panel>
  )
}
