import { ListItem } from '../../components/lists/ListItem.tsx'
import { ICON_TYPES } from '../../components/lists/ListItemIcon.tsx'

export interface MenuItem {
  /** Icon name without its prefix. */
  icon: string
  text: string
  action: () => unknown
  isHidden?: boolean
}

export function MenuRows({ items }: { items: MenuItem[] }) {
  return (
    <ul className="menu-rows">
      {items.map(({ icon, text, action, isHidden }) => (
        <li key={icon} hidden={isHidden}>
          <ListItem
            title={text}
            iconConfig={{ type: ICON_TYPES.BASIC, iconCls: `p-icon-${icon}` }}
            onListItemClick={action}
          />
        </li>
      ))}
    </ul>
  )
}
