import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Tab, TabList } from '#ui-kit/elements/tabs/TabList.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { DriveFilter } from '../services/DriveResource.ts'
import type { ResourceItem } from '../services/ResourceListService.ts'
import { DriveResourceList, type DriveResourceListProps } from './DriveResourceList.tsx'
import { type WebLink, WebUrlForm } from './WebUrlForm.tsx'

/** An item of the drive, or a typed link. */
export type Attachment = Partial<ResourceItem> & Partial<WebLink>

export interface ResourcePanelProps<Item> {
  /** The panel never hides itself: its owner does, when it is submitted or cancelled. */
  showPanel?: boolean
  resourceListProps?: DriveResourceListProps
  filter?: DriveFilter
  allowMultiSelect?: boolean
  disableSubmit?: boolean
  onPanelSubmit?: (items: Item[]) => unknown
  onPanelCancel?: () => unknown
}

interface ResourceModalProps extends ResourcePanelProps<Attachment> {
  texts: { title: string; submitButton: string; cancelButton: string }
  hasWebTab?: boolean
  /** A double click submits, also while the button is disabled. */
  submitsAtOnce?: boolean
}

const DEFAULT_FILTER = { objectTypes: ['LESSON', 'JPG', 'PNG', 'LEARNINGACTIVITY', 'URL'] }

/** The dialog behind the attachment panel and the open panel. Each opening begins with nothing selected. */
export function ResourceModal({ showPanel = true, ...props }: ResourceModalProps) {
  return showPanel && <OpenResourceModal {...props} />
}

function OpenResourceModal(props: ResourceModalProps) {
  const {
    texts,
    hasWebTab,
    submitsAtOnce,
    filter = DEFAULT_FILTER,
    allowMultiSelect,
    onPanelSubmit,
    onPanelCancel,
  } = props
  const { tabs } = lang.resourceAttachment.attachmentPanel
  const [selectedItems, setSelectedItems] = useState<Attachment[]>([])
  const [link, setLink] = useState<WebLink>()
  const [tab, setTab] = useState(0)
  const clear = () => setSelectedItems([])
  const handleSelect = (items: Attachment[], submitNow?: boolean) => {
    setSelectedItems(items)
    if (submitNow && submitsAtOnce) onPanelSubmit?.(items)
  }
  const handleTabChange = (index: number) => {
    if (index !== tab) clear()
    setTab(index)
  }
  // A typed link stays in its tab, and counts while that is on show.
  const chosen = tab === 0 ? selectedItems : link?.url ? [link] : []
  return (
    <Modal
      active
      showHeader
      showFooter
      wrapperCls="ov-attachment-panel"
      headerText={texts.title}
      cancelButtonText={texts.cancelButton}
      submitButtonText={texts.submitButton}
      disableSubmit={props.disableSubmit || chosen.length === 0}
      submitButtonAction={() => onPanelSubmit?.(chosen)}
      onClose={() => onPanelCancel?.()}
    >
      <TabList wrapperCls="attachment-panel" onChange={handleTabChange}>
        <Tab label={tabs.resources}>
          <DriveResourceList
            key={tab}
            {...props.resourceListProps}
            filter={filter}
            allowMultiSelect={allowMultiSelect}
            onSelect={handleSelect}
            onClear={clear}
            onSearchSubmit={clear}
          />
        </Tab>
        {hasWebTab && (
          <Tab label={tabs.webUrl}>
            <WebUrlForm onUrlChange={setLink} />
          </Tab>
        )}
      </TabList>
    </Modal>
  )
}
