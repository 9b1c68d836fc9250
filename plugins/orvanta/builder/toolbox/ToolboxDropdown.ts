/*
 * Lists the registry's tools in a menu and turns a choice into a component on the selected card,
 * or into a click that asks for the widgets. A tool's choice first goes through
 * `askBeforeReplacing`, which may hold it back until the teacher says yes. Only then does `insert`
 * let `ToolboxRegistry` make the component and hand it to the callbacks in the props.
 */
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import { DropdownToolItem, type OptionProps } from '../bar/base/DropdownToolItem.tsx'
import { defineTool } from '../bar/base/defineTool.ts'
import type { ToolButtonProps, ToolClass } from '../bar/base/ToolItem.tsx'
import { hasNoCardToEdit } from '../bar/card/Selector.ts'
import { askBeforeReplacing } from './askBeforeReplacing.ts'
import { ToolboxRegistry } from './ToolboxRegistry.ts'
import type { ToolboxRegistration } from './toolboxEntries.ts'

/** The toolbox as a menu of the builder's bar. */
export class ToolboxDropdown extends defineTool(DropdownToolItem, 'ToolboxDropdown', {
  iconCls: 'p-icon-tool-box',
  text: lang.tools.toolbox.header,
  dropdownWrapperCls: 'toolbox-dropdown',
  optionsLazyLoaded: true,
}) {
  override getButtonProps(): ToolButtonProps {
    return { disabled: hasNoCardToEdit(this.props) }
  }

  override getDropdownOptions(): ToolClass[] {
    return ToolboxRegistry.getTools()
  }

  override handleItemDidClick({ config }: OptionProps & { config: ToolboxRegistration }): void {
    // Widgets put nothing on a card, so just their id goes out through `onClick`.
    if (config.id === TOOL_NAME.WIDGETS) this.props.onClick?.(TOOL_NAME.WIDGETS)
    else askBeforeReplacing(config, this.props.selectedCard, () => this.insert(config).catch(showRefusal))
  }

  private async insert(tool: ToolboxRegistration): Promise<void> {
    const { selectedCard, onComponentChange, onComponentCreate } = this.props
    if (!selectedCard) return
    const made = await ToolboxRegistry.make(tool, selectedCard)
    // With a `currentComponent` the made one is a changed copy, so both are passed on, the new one
    // first.
    if (made.currentComponent) onComponentChange?.([made.component], [made.currentComponent])
    else onComponentCreate?.(made.component)
  }
}
