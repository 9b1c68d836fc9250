import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { DropdownToolItem, type DropdownToolProps } from './DropdownToolItem.tsx'
import type { ToolButtonProps, ToolClass, ToolItem, ToolItemProps } from './ToolItem.tsx'

export interface DropdownToolConfig extends DropdownToolProps, ToolItemProps {
  options: ToolClass[]
  /** The option that a split button shows at first. */
  defaultIndex?: number
}

/** Makes one item of several: a dropdown of them, whose split button shows the one that was chosen last. */
export function DropdownToolWrapper({ options, defaultIndex = 0, ...config }: DropdownToolConfig): ToolClass {
  return class ToolWrapper extends DropdownToolItem<object, { index?: number }> {
    static override toolName = options.map(({ toolName }) => toolName).join('+')
    static override defaultProps = { ...DropdownToolItem.defaultProps, ...config }

    private readonly instances: (ToolItem | null)[] = []
    /** The options outlive the open dropdown, as one of them may be the bar's selected tool. */
    private readonly shelf = document.createElement('div')

    override componentDidMount(): void {
      // Only now there is an option to show on the button.
      this.forceUpdate()
    }

    getChildrenReferences(): Record<string, ToolItem> {
      return Object.fromEntries(this.instances.flatMap((item) => (item ? [[item.toolName, item]] : [])))
    }

    override get isSelected(): boolean {
      return this.instances.some((item) => item && item === this.props.selectedTool)
    }

    override getIconCls(): string {
      return this.current?.getIconCls() ?? super.getIconCls()
    }

    override getButtonProps(): ToolButtonProps {
      return config.disabled === undefined ? {} : { disabled: config.disabled }
    }

    override handleDefaultButtonDidClick(): void {
      this.current?.handleButtonDidClick()
    }

    override renderOptions(): ReactNode {
      return <div ref={(list) => void list?.append(this.shelf)} />
    }

    override render(): ReactNode {
      const list = options.map((Option, index) => (
        // biome-ignore lint/a11y: hears the click of the option in it
        <div key={Option.toolName} onClick={() => this.handleOptionWasChosen(index)}>
          <Option
            {...this.getOptionProps(Option)}
            disabled={this.props.disabled}
            ref={(item: ToolItem | null) => {
              this.instances[index] = item
            }}
          />
        </div>
      ))
      return (
        <>
          {super.render()}
          {createPortal(list, this.shelf)}
        </>
      )
    }

    protected override getText(): string {
      return this.current?.props.text ?? super.getText()
    }

    private get current(): ToolItem | null | undefined {
      return this.props.hasSplit ? this.instances[this.state.index ?? defaultIndex] : undefined
    }

    private handleOptionWasChosen(index: number): void {
      this.setState({ index })
      this.toggleDropdown(false)
    }
  }
}
