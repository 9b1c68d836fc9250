import clsx from 'clsx'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AriaTabWrapper } from '../../elements/tabs/AriaTabs.tsx'
import { type TabbedPanel, TabbedPanels } from '../../elements/tabs/TabbedPanels.tsx'
import { TabbedModal, type TabbedModalProps } from '../../modals/TabbedModal.tsx'

export interface PropertiesModalProps extends Omit<TabbedModalProps, 'Header'> {
  /** Tabs that the window draws itself, before those that its children bring. */
  config?: TabbedPanel[]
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
        {config.length > 0 && <TabbedPanels panels={config} activeId={activeId} />}
        {children}
      </AriaTabWrapper>
    </TabbedModal>
  )
}
