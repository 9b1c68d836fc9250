import clsx from 'clsx'
import { Observer } from 'mobx-react-lite'
import type { ButtonHTMLAttributes, MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'
import type { Component, NewComponent } from '#lesson/model/Component.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import '../bar.css'

/** What a bar knows, and asks `shouldDisplay` with. */
export interface BarFacts {
  lesson?: Lesson
  selectedCard?: Card
  /** The lesson's own records: an item hands back changed copies. */
  selectedComponents?: Component[]
  selectedTool?: ToolItem
  hasUndo?: boolean
  hasRedo?: boolean
  isLocalApp?: boolean
  isWhiteboard?: boolean
  isPresenter?: boolean
  editingCardNotes?: boolean
  viewScale?: number
}

export interface ToolEvent {
  type: string
  mode?: string
  value?: unknown
}

export interface ToolItemProps extends BaseProps, BarFacts, EditHandlers {
  wrapperCls?: string
  iconCls?: string
  /** Shown in place of the icon class. */
  icon?: ReactNode | (() => ReactNode)
  text?: string
  tooltip?: string
  showLabel?: boolean
  showText?: boolean
  disabled?: boolean
  /** A hidden item stays mounted. */
  visible?: boolean
  /** Drawn as an entry of a dropdown. */
  asOption?: boolean
  /** A click makes it the bar's selected tool. */
  sticky?: boolean
  selectedToolAsInstanceOf?: boolean
  /** Its owner has the element around the button already. */
  hasContainer?: boolean
  /** A quick second press counts too, as for undo. */
  repeats?: boolean
  /** One of `TOOL_ACTION` or `COMPONENT_ACTION_TYPES`. */
  action?: string
  toolProps?: BarFacts & { showText?: boolean }
  /** Reports a click: with the item, or with the name of a panel. */
  onClick?: (item: ToolItem | string, sticky?: boolean, data?: Record<string, unknown>) => unknown
  onNavigate?: (where: string) => unknown
  onToolEvent?: (event: ToolEvent) => unknown
  onComponentCreate?: (component: NewComponent) => unknown
  onComponentChange?: (changed: Component[], base?: Component[]) => unknown
  /** Shows changed copies without storing them, as while a slider moves. */
  onComponentAdjust?: (changed: Component[]) => unknown
}

export type ToolButtonProps = ButtonHTMLAttributes<HTMLButtonElement>

/** What can stand in a bar's layout. */
export interface ToolClass {
  // biome-ignore lint/suspicious/noExplicitAny: each item has properties and members of its own
  new (props: any): any
  toolName?: string
  shouldDisplay?: (facts: BarFacts) => boolean
}

const resolved = () => Promise.resolve()

/** A button of a tool bar. Whatever observable state it reads while drawing, such as the pen's, it follows. */
export class ToolItem<P = object, S = object> extends BaseComponent<ToolItemProps & P, S> {
  static toolName = ''
  static override defaultProps: ToolItemProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    iconCls: '',
    text: '',
    tooltip: '',
    visible: false,
    sticky: false,
    onClick: resolved,
    onCardEvent: resolved,
    onComponentEvent: resolved,
  }

  static shouldDisplay(_facts: BarFacts): boolean {
    return true
  }

  get toolName(): string {
    return (this.constructor as typeof ToolItem).toolName
  }

  get isSelected(): boolean {
    const { selectedTool, selectedToolAsInstanceOf } = this.props
    return selectedTool === this || Boolean(selectedToolAsInstanceOf && selectedTool instanceof this.constructor)
  }

  handleButtonDidClick(_event?: MouseEvent): void {
    this.props.onClick?.(this, this.props.sticky)
  }

  getIconCls(): string {
    return this.props.iconCls ?? ''
  }

  /** Laid over the button's properties; a `className` is added to the others. */
  getButtonProps(): ToolButtonProps {
    return {}
  }

  override render(): ReactNode {
    return <Observer>{() => <>{this.renderItem(this.buildButtonProps())}</>}</Observer>
  }

  renderItem(buttonProps: ToolButtonProps): ReactNode {
    if (this.props.asOption) return this.renderAsOption(buttonProps)
    return this.props.hasContainer ? this.renderButton(buttonProps) : this.renderButtonContainer(buttonProps)
  }

  renderButtonContainer(buttonProps: ToolButtonProps): ReactNode {
    return (
      <div className="btn-group" hidden={!this.props.visible}>
        {this.renderButton(buttonProps)}
      </div>
    )
  }

  renderButton(buttonProps: ToolButtonProps): ReactNode {
    const { icon, showLabel } = this.props
    return (
      <button type="button" aria-label={buttonProps.title} {...buttonProps}>
        {typeof icon === 'function' ? icon() : icon}
        {showLabel && <span className="tool-text">{this.getText()}</span>}
      </button>
    )
  }

  renderAsOption(buttonProps: ToolButtonProps): ReactNode {
    return (
      <button
        type="button"
        role="menuitem"
        hidden={!this.props.visible}
        {...buttonProps}
        aria-disabled={buttonProps.disabled}
      >
        <span className={clsx('tool-icon', this.getIconCls())} />
        <span className="tool-text">{this.getText()}</span>
      </button>
    )
  }

  protected getText(): string {
    return this.props.text ?? ''
  }

  protected buildButtonProps(): ToolButtonProps {
    const { wrapperCls, asOption, icon, tooltip, disabled, sticky, repeats } = this.props
    const { className, ...own } = this.getButtonProps()
    const marks = { 'data-repeats': repeats }
    return {
      ...marks,
      disabled,
      title: tooltip || this.getText(),
      'aria-pressed': sticky && !asOption ? this.isSelected : undefined,
      className: clsx(
        asOption ? 'list-item menu-item' : 'toolbar-button button-action tool-item',
        wrapperCls,
        this.isSelected && 'selected',
        !asOption && !icon && this.getIconCls(),
        className,
      ),
      onClick: (event) => this.handleButtonDidClick(event),
      onMouseDown: keepFocus,
      ...own,
    }
  }
}

/** A text that is being edited keeps its focus and its selection while a tool is pressed. */
export const keepFocus = (event: MouseEvent): void => event.preventDefault()
