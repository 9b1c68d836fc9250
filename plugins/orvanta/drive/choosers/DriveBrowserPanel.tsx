import clsx from 'clsx'
import { useRef, useState } from 'react'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import type { ListedItem } from '../list/prepareItem.ts'
import { objectTypesOf } from '../services/componentTypes.ts'
import { ResourceBrowseDialog } from './ResourceBrowseDialog.tsx'

export interface DriveBrowserPanelProps {
  wrapperCls?: string
  /** Read by the layout around it. */
  layoutRole?: string
  BrowserPanelClass?: ViewClass<ResourceBrowseDialog>
  browserConfig?: object
  /** The id of the chosen item's stored entry: for a picture, its file. */
  onSelect?: (id: string | undefined, item: ListedItem) => unknown
  /** The dialog has closed, after a choice or without one. */
  onClose?: () => unknown
}

const OWN_PICTURES = {
  autoClose: true,
  useContentFilters: false,
  allowUpload: true,
  disableUnsupportedTypes: true,
  excludeExternal: true,
  dragDrop: false,
  contentFilters: objectTypesOf('IMAGE', 'CATEGORY'),
  selectableFilters: objectTypesOf('IMAGE'),
  providerFilters: [SOURCE_TYPES.USER_DRIVE],
}

/** One of the drive's dialogs inside a newer screen, by default for the user's own pictures. Closed, it hides. */
export function DriveBrowserPanel(props: DriveBrowserPanelProps) {
  const { wrapperCls, BrowserPanelClass = ResourceBrowseDialog, browserConfig = OWN_PICTURES } = props
  const [hidden, setHidden] = useState(false)
  const latest = useRef(props)
  latest.current = props
  const mountDialog = (element: HTMLElement) => {
    const dialog = new BrowserPanelClass({ ...browserConfig })
    dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item: ListedItem }) =>
      latest.current.onSelect?.(item.driveEntry?.id, item),
    )
    dialog.bind(dialog.EVENTS.DISPOSE, () => {
      setHidden(true)
      latest.current.onClose?.()
    })
    void dialog.render(element)
    return () => dialog.destroy()
  }
  return (
    <div className={clsx(wrapperCls, 'drive-browser-panel')} hidden={hidden}>
      <ViewSlot onMount={mountDialog} />
    </div>
  )
}
