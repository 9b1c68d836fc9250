import { DropdownButton } from './DropdownButton.tsx'

export interface MenuAction {
  text: string
  icon?: string
  disabled?: boolean
  run: () => unknown
}

interface ActionMenuProps {
  label: string
  /** What is no action is left out. */
  items: readonly (MenuAction | false | undefined)[]
}

/** Three dots that open a list of acts. */
export function ActionMenu({ label, items }: ActionMenuProps) {
  const options = items.flatMap((item) =>
    item ? { text: item.text, icon: item.icon, action: item.run, enabled: () => !item.disabled } : [],
  )
  return (
    <DropdownButton
      buttonCls="button-tertiary mod-icon"
      iconCls="p-icon-ellipsis-v"
      tooltip={label}
      options={options}
      onSelect={({ action }) => (action as MenuAction['run'])()}
    />
  )
}
