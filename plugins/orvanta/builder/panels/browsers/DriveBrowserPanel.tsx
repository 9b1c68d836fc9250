/*
 * Hosts a legacy view of the drive in a React panel with a close button. The view is made when its
 * slot mounts and destroyed when the slot is cleaned up; in between, its events are passed to the
 * callbacks of the latest render, and the ref gives a parent access to the view itself.
 */
import { type Ref, useImperativeHandle, useRef } from 'react'
import type { ResourceBrowseDialog } from '#drive/choosers/ResourceBrowseDialog.tsx'
import { plain } from '#drive/plain.ts'
import type { DriveResource } from '#drive/services/DriveResource.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import { CloseButton } from '#ui-kit/modals/CloseButton.tsx'
import '../panels.css'

export interface DriveChoices {
  onSelect: (item: DriveResource) => unknown
  /** Of browsers that offer it. */
  onInsertInNewCard?: (item: DriveResource) => unknown
  onCancel: () => unknown
}

interface DriveBrowserPanelProps<Browser extends ResourceBrowseDialog> extends DriveChoices {
  ref?: Ref<Browser | undefined>
  BrowserPanelClass: ViewClass<Browser>
  /** Read when the panel opens. */
  browserConfig?: object
}

/** One of the drive's dialogs as a panel of the builder. */
export function DriveBrowserPanel<Browser extends ResourceBrowseDialog>(props: DriveBrowserPanelProps<Browser>) {
  const latest = useRef(props)
  // The events are bound once, at mounting, so the handlers look up their callbacks here; those
  // captured then would go stale.
  latest.current = props
  const browser = useRef<Browser>(undefined)
  useImperativeHandle(props.ref, () => browser.current)

  const mountBrowser = (element: HTMLElement) => {
    // The configuration is spread last, so it can override both defaults.
    const view = new props.BrowserPanelClass({ autoCloseOnSelect: false, dragDrop: false, ...props.browserConfig })
    const { RESOURCE_SELECT, DISPOSE, INSERT_CARD }: Record<string, string> = view.EVENTS
    // A callback that the caller left out is skipped, and the item goes through plain before it is
    // handed on.
    const choice = (handler: 'onSelect' | 'onInsertInNewCard') => (event: { item: DriveResource }) =>
      latest.current[handler]?.(plain(event.item))
    view.bind(RESOURCE_SELECT!, choice('onSelect'))
    // Only some views, such as BuilderResourceBrowser, name this event.
    if (INSERT_CARD) view.bind(INSERT_CARD, choice('onInsertInNewCard'))
    // A dialog that disposes of itself thus closes the panel in the same way as the close button.
    view.bind(DISPOSE!, () => latest.current.onCancel())
    browser.current = view
    void view.render(element)
    return () => view.destroy()
  }
  return (
    <div className="ov-builder-browser">
      <ViewSlot className="ov-builder-browser__view" onMount={mountBrowser} />
      <CloseButton onClose={props.onCancel} />
    </div>
  )
}
