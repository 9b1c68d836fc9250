import { useState } from 'react'
import { ListItem } from '../../components/lists/ListItem.tsx'
import { ICON_TYPES } from '../../components/lists/ListItemIcon.tsx'

export interface MenuItem {
  /** Icon name without its prefix. */
  icon: string
  text: string
  action: () => unknown
  isHidden?: boolean
}

/** A row turns its icon for as long as its action takes: a sign-out may wait for a window that is busy. */
export function MenuRows({ items }: { items: MenuItem[] }) {
  const [running, setRunning] = useState<string[]>([])
  const run = async ({ icon, action }: MenuItem) => {
    setRunning((icons) => [...icons, icon])
    try {
      await action()
    } finally {
      setRunning((icons) => icons.toSpliced(icons.indexOf(icon), 1))
    }
  }
  return (
    <ul className="menu-rows">
      {items.map((item) => (
        <li key={item.icon} hidden={item.isHidden}>
          <ListItem
            title={item.text}
            iconConfig={{ type: ICON_TYPES.BASIC, iconCls: `p-icon-${item.icon}` }}
            isBusy={running.includes(item.icon)}
            onListItemClick={() => run(item)}
          />
        </li>
      ))}
    </ul>
  )
}
