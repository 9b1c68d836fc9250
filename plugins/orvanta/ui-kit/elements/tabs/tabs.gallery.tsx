/*
 * Provides a sample of each tab component under that component's name, as a function that draws
 * it. Callbacks made with `log` stand in for an owner's handlers. `Tabs`, `TabList` and
 * `DrawerMenu` keep their own selection, but an `AriaTabWrapper` needs an owner, so the local
 * `AriaTabs` plays that part and serves the samples of its parts through `partOf`.
 */
import { type ReactNode, useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import {
  AriaTab,
  AriaTabList,
  AriaTabPanel,
  AriaTabPanelInner,
  AriaTabPanelWrapper,
  AriaTabWrapper,
} from './AriaTabs.tsx'
import { DrawerMenu, type DrawerTabDescription } from './DrawerMenu.tsx'
import { Tab, TabList } from './TabList.tsx'
import { type TabDescription, Tabs } from './Tabs.tsx'

/** Follows `hidden`, as every content of `Tabs` must. */
function Content({ hidden, children }: TabDescription & { children?: ReactNode }) {
  // Without this, every content opened so far would show at once.
  return <div hidden={hidden}>{children}</div>
}

/**
 * The menu reads the title, icon and text from the element's props, so only the children are left
 * to draw.
 */
const DrawerPanel = ({ children }: DrawerTabDescription & { children?: ReactNode }) => <p>{children}</p>

const TABS = [
  { id: 'card-notes', text: 'Card notes' },
  { id: 'lesson-notes', text: 'Lesson notes' },
]

function AriaTabs({ isHorizontal, id, onChange }: { isHorizontal?: boolean; id: string; onChange: () => void }) {
  // The prefix keeps the ids of several sets on one page apart: `top-` gives `top-card-notes`.
  // Tabs, panels and the state must all use the joined form.
  const [active, setActive] = useState(id + TABS[0]!.id)
  // Marks the tab first, as the wrapper won't do it, and then passes the id on, which the declared
  // type of `onChange` leaves out.
  const handleChange = (tabId: string) => {
    setActive(tabId)
    ;(onChange as (tabId: string) => void)(tabId)
  }
  return (
    <AriaTabWrapper isHorizontal={isHorizontal} activeTabId={active} onChange={handleChange}>
      <AriaTabList>
        {TABS.map((tab) => (
          <AriaTab key={tab.id} id={id + tab.id} active={active === id + tab.id} letterNavigationText={tab.text}>
            {tab.text}
          </AriaTab>
        ))}
      </AriaTabList>
      <AriaTabPanelWrapper>
        {TABS.map((tab) => (
          <AriaTabPanel key={tab.id} tabId={id + tab.id} active={active === id + tab.id}>
            <AriaTabPanelInner>The {tab.text.toLowerCase()}</AriaTabPanelInner>
          </AriaTabPanel>
        ))}
      </AriaTabPanelWrapper>
    </AriaTabWrapper>
  )
}

const partOf =
  (prefix: string): Gallery[string] =>
  ({ log }) => <AriaTabs id={prefix} isHorizontal onChange={log('onChange')} />

const gallery: Gallery = {
  // The 0 shows that a badge is drawn for it, too, and the disabled tab can still be chosen.
  Tabs: ({ log }) => (
    <Tabs onSelect={(_, index) => log('onSelect')(index)}>
      <Content title="Students" badgeChild={0}>
        <input className="form-control" aria-label="Search students" />
      </Content>
      <Content title="Groups" tabIconCls="p-icon-user-group">
        Three groups
      </Content>
      <Content title="Archive" disabled>
        Nothing is in the archive
      </Content>
    </Tabs>
  ),
  // The `false` keeps its place in the count, so choosing "Web URL" logs 2, not 1. The second list
  // starts on "Right".
  TabList: ({ log }) => (
    <>
      <TabList onChange={log('onChange')}>
        <Tab label="Resources">
          <input className="form-control" aria-label="Search resources" />
        </Tab>
        {false}
        <Tab label="Web URL">
          <p>An address</p>
        </Tab>
      </TabList>
      <TabList isHorizontal scrollTabContent selectedTab={1}>
        <Tab label="Left">
          <p>Left</p>
        </Tab>
        <Tab label="Right">
          <p>Right</p>
        </Tab>
      </TabList>
    </>
  ),
  // There is no `TabList` to set `active`, and without it the content would be hidden.
  Tab: () => (
    <Tab label="Alone" active>
      <p>The content of one tab</p>
    </Tab>
  ),
  AriaTabWrapper: ({ log }) => (
    <>
      <AriaTabs id="top-" isHorizontal onChange={log('onChange')} />
      <AriaTabs id="side-" onChange={log('onChange')} />
    </>
  ),
  AriaTabList: partOf('list-'),
  AriaTab: partOf('tab-'),
  AriaTabPanelWrapper: partOf('panels-'),
  AriaTabPanel: partOf('panel-'),
  AriaTabPanelInner: partOf('inner-'),
  // Starts open on "Summary": a click there closes the drawer, and one on "Settings" shows its
  // panel.
  DrawerMenu: ({ log }) => (
    <DrawerMenu expanded onChange={log('onChange')} onToggleClick={log('onToggleClick')}>
      <DrawerPanel tabTitle="Summary" buttonTxt="Summary" iconCls="p-icon-list-ul">
        Six questions
      </DrawerPanel>
      <DrawerPanel tabTitle="Settings" buttonTxt="Settings" iconCls="p-icon-gear">
        Time and order
      </DrawerPanel>
    </DrawerMenu>
  ),
}

export default gallery
