export {
  AriaTab,
  AriaTabList,
  type AriaTabListProps,
  AriaTabPanel,
  AriaTabPanelInner,
  type AriaTabPanelProps,
  AriaTabPanelWrapper,
  type AriaTabPanelWrapperProps,
  type AriaTabProps,
  AriaTabWrapper,
  type AriaTabWrapperProps,
} from './AriaTabs.tsx'
export { DrawerMenu, type DrawerMenuProps, type DrawerTabDescription } from './DrawerMenu.tsx'
export { Tab, TabList, type TabListProps, type TabProps } from './TabList.tsx'
export { type TabDescription, Tabs, type TabsProps } from './Tabs.tsx'
export { showTab, type TabState } from './tabState.ts'
