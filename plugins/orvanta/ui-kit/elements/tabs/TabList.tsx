import clsx from 'clsx'
import { cloneElement, isValidElement, type MouseEvent, memo, type ReactElement, useState } from 'react'
import { showTab } from './tabState.ts'

export interface TabProps {
  label: string
  /** Set by the `TabList`. */
  active?: boolean
  children: ReactElement
}

/** One tab of a `TabList`: its label and its content. */
export const Tab = memo(function Tab({ label, active = false, children }: TabProps) {
  return (
    <div className="ov-tabs__content-wrapper" {...{ label }} hidden={!active}>
      {children}
    </div>
  )
})

type TabEntry = ReactElement<TabProps> | boolean | null | undefined | ''

export interface TabListProps {
  /** A tab that is left out keeps its place in the count. */
  children: TabEntry | TabEntry[]
  /** The tab shown first. */
  selectedTab?: number
  onChange?: (index: number) => unknown
  wrapperCls?: string
  isHorizontal?: boolean
  scrollTabContent?: boolean
}

/** A simple tab set, which keeps its selection itself. */
export const TabList = memo(function TabList({
  children,
  selectedTab = 0,
  onChange,
  wrapperCls = '',
  isHorizontal = false,
  scrollTabContent = false,
}: TabListProps) {
  const [{ selected, opened }, setState] = useState(() => showTab([], selectedTab))
  const tabs = [children].flat().map((child) => isValidElement<TabProps>(child) && child)
  const handleClick = (event: MouseEvent, index: number) => {
    event.preventDefault()
    setState(showTab(opened, index))
    onChange?.(index)
  }
  return (
    <div
      className={clsx(
        'ov-tabs',
        wrapperCls,
        isHorizontal && 'mod-horizontal',
        scrollTabContent && 'mod-scroll-tab-content',
      )}
    >
      <ul className="ov-tabs__labels">
        {tabs.map(
          (tab, index) =>
            tab && (
              <li
                key={tab.props.label || index}
                className={clsx('ov-tabs__label-container', index === selected && 'active')}
              >
                {/* biome-ignore lint/a11y: a link, so that the keyboard reaches and opens the tab without code of ours */}
                <a
                  href="#"
                  role="presentation"
                  className="ov-tabs__label"
                  aria-current={index === selected || undefined}
                  onClick={(event) => handleClick(event, index)}
                >
                  {tab.props.label}
                </a>
              </li>
            ),
        )}
      </ul>
      <div className="ov-tabs__content">
        {opened.map((index) => {
          const tab = tabs[index]
          return tab && cloneElement(tab, { key: index, active: index === selected })
        })}
      </div>
    </div>
  )
})
