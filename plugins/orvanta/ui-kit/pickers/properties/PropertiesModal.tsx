import clsx from 'clsx'
import { type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import {
  AriaTab,
  AriaTabList,
  AriaTabPanel,
  AriaTabPanelWrapper,
  AriaTabWrapper,
} from '../../elements/tabs/AriaTabs.tsx'
import { TabbedModal, type TabbedModalProps } from '../../modals/TabbedModal.tsx'

export interface PropertiesTab {
  id: string
  title: string
  content: ReactNode
}

export interface PropertiesModalProps extends Omit<TabbedModalProps, 'Header'> {
  /** Tabs that the window draws itself, before those that its children bring. */
  config?: PropertiesTab[]
}

const WINDOW = { appNodeId: 'root', titleId: 'builder-properties-id' }

/** A builder's properties window. Its owner keeps the values, and gives the footer if there is to be one. */
export function PropertiesModal({
  wrapperCls,
  modalProps,
  config = [],
  Footer,
  children,
  ...props
}: PropertiesModalProps) {
  const [chosenId, setChosenId] = useState<string>()
  const activeId = chosenId ?? config[0]?.id
  return (
    <TabbedModal
      {...props}
      wrapperCls={clsx(wrapperCls, 'ov-properties-modal')}
      modalProps={{ ...WINDOW, titleText: lang.core.propertiesWindow, ...modalProps }}
      Footer={Footer ?? false}
    >
      <AriaTabWrapper letterNavigation isHorizontal activeTabId={activeId} onChange={setChosenId}>
        {config.length > 0 && (
          <>
            <AriaTabList>
              {config.map(({ id, title }) => (
                <AriaTab key={id} id={id} active={id === activeId} letterNavigationText={title}>
                  {title}
                </AriaTab>
              ))}
            </AriaTabList>
            <AriaTabPanelWrapper>
              {config.map(({ id, content }) => (
                <AriaTabPanel key={id} tabId={id} active={id === activeId}>
                  {content}
                </AriaTabPanel>
              ))}
            </AriaTabPanelWrapper>
          </>
        )}
        {children}
      </AriaTabWrapper>
    </TabbedModal>
  )
}
