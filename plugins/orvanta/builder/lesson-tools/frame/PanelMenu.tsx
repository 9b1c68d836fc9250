import { ToolMenuItem } from '../../bar/base/dropdownParts.tsx'

/** What a button or an entry of a menu needs. */
export interface Command {
  icon: string
  tooltip: string
  disabled?: boolean
  repeats?: boolean
  action(): unknown
}

/** Commands as the entries of a panel, which closes when one is chosen. */
export function PanelMenu({ commands, onDidChoose }: { commands: Command[]; onDidChoose(): void }) {
  return (
    <div className="dropdown-menu-list" role="menu">
      {commands.map(({ icon, tooltip, disabled, action }) => (
        <ToolMenuItem
          key={tooltip}
          iconCls={icon}
          text={tooltip}
          disabled={disabled}
          onClick={() => {
            action()
            onDidChoose()
          }}
        />
      ))}
    </div>
  )
}
