/*
 * Draws a panel whose header offers actions on one record, above a body whose scrolling the owner
 * can follow. On each render the given actions are filtered and resolved against the record, then
 * shared out between a main button, a second button and a menu. Clicks from all three places end
 * in the same handler, which passes the panel and the resolved action to the owner. The panel
 * itself never carries out an action.
 */
import clsx from 'clsx'
import { createRef, type MouseEvent, type ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { DropdownButton } from '../buttons/DropdownButton.tsx'
import type { DropdownOption } from '../buttons/DropdownOptions.tsx'

/**
 * A function is called with the panel's item. Its parameter is typed never so that functions
 * written for any type of item can be assigned.
 */
type Text = string | ((item: never) => string)

export interface PanelAction {
  text?: Text
  /**
   * Takes the place of `text` unless it is missing or comes out empty.
   */
  actionText?: Text
  icon?: string
  actionIcon?: string
  /** What the receiver of a click goes by. */
  action?: unknown
  id?: string
  handler?: unknown
  tooltip?: string
  /** The text is only for those who can't see the icon. */
  optionalText?: boolean
  /** Whether the action is there for the item at all. */
  capable?: (item: never) => unknown
  /**
   * An action without it counts as enabled. Unlike `capable`, a falsy result leaves the button in
   * place but disabled.
   */
  enabled?: (item: never) => unknown
}

export interface PanelContainerProps extends BaseProps {
  title?: ReactNode
  headerIcon?: string
  actions?: PanelAction[]
  /** The record that the actions apply to. */
  item?: unknown
  hideSecondaryBtn?: boolean
  hidden?: boolean
  wrapperCls?: string
  className?: string
  /** Read by the layout around it. */
  layoutRole?: string
  onActionDidClick?: (panel: PanelContainer, action: DropdownOption, event: MouseEvent<HTMLElement>) => unknown
  onBodyScroll?: (panel: PanelContainer, event: Event) => unknown
  children?: ReactNode
}

/** A titled panel with action buttons over a body that scrolls. */
export class PanelContainer extends BaseComponent<PanelContainerProps> {
  static override readonly defaultProps: PanelContainerProps = {
    ...BaseComponent.defaultProps,
    title: '',
    actions: [],
    wrapperCls: '',
    onActionDidClick: () => Promise.resolve(),
  }

  private readonly body = createRef<HTMLDivElement>()

  /**
   * Listens on the body element itself and only if a callback is there at mount; one that is first
   * given later is not heard. A replaced callback is, because the handler reads the props at each
   * event.
   */
  override componentDidMount(): void {
    if (this.props.onBodyScroll) this.body.current?.addEventListener('scroll', this.handleBodyDidScroll)
  }

  /**
   * An arrow function keeps `this` when the browser calls it as a listener.
   */
  handleBodyDidScroll = (event: Event): void => {
    this.props.onBodyScroll?.(this, event)
  }

  handleActionDidClick = (action: DropdownOption, event: MouseEvent<HTMLElement>): void => {
    this.props.onActionDidClick?.(this, action, event)
  }

  override render(): ReactNode {
    const { title, headerIcon, actions = [], item, hideSecondaryBtn, hidden, wrapperCls, className } = this.props
    const buttons = buttonsFor(actions, item)
    return (
      <div className={clsx(buttons.length < 3 && 'light', 'panel-container', wrapperCls, className)} hidden={hidden}>
        <div className="panel-header">
          <h2 className={clsx(headerIcon, 'panel-header-title')}>{title}</h2>
          {buttons.length > 0 && this.renderActions(buttons, hideSecondaryBtn)}
        </div>
        <div ref={this.body} className="panel-body">
          <div className="panel-body-inner">{this.props.children}</div>
        </div>
      </div>
    )
  }

  /**
   * Expects at least one action, as the first is always drawn as the main button. With four, the
   * second gets its own button and the last two go into the menu. With three, the one left over is
   * drawn as a plain button, since a menu for a single entry is not needed. Hiding the secondary
   * button doesn't drop its action: it joins the rest.
   */
  private renderActions([primary, ...others]: DropdownOption[], hideSecondary = false): ReactNode {
    const secondary = hideSecondary ? undefined : others[0]
    const rest = hideSecondary ? others : others.slice(1)
    return (
      <div className="panel-header-actions">
        {rest.length > 1 && (
          <DropdownButton
            buttonCls="button-secondary options"
            iconCls="p-icon-ellipsis-v"
            tooltip={lang.core.carousel.moreOptions}
            options={rest}
            context={this.props.item}
            onSelect={this.handleActionDidClick}
          />
        )}
        {rest.length === 1 && this.renderButton(rest[0]!)}
        <div className="space" />
        {secondary && this.renderButton(secondary)}
        {this.renderButton(primary!, 'button-primary')}
      </div>
    )
  }

  /**
   * A missing `enabled` would disable the button here, so this relies on the default that
   * buttonsFor fills in.
   */
  private renderButton(action: DropdownOption, kind = 'button-secondary'): ReactNode {
    const { text, icon, tooltip, enabled, optionalText } = action
    return (
      <button
        type="button"
        className={clsx('button', kind, icon)}
        data-tt="tooltip"
        title={tooltip}
        disabled={!enabled?.(this.props.item as never)}
        onClick={(event) => this.handleActionDidClick(action, event)}
      >
        <span className={clsx(optionalText && 'hide')}>{text}</span>
      </button>
    )
  }
}

/** The actions that the item is capable of, as they are shown for it. */
function buttonsFor(actions: PanelAction[], item: unknown): DropdownOption[] {
  const read = (text?: Text) => (typeof text === 'function' ? text(item as never) : text)
  return actions
    .filter(({ capable }) => typeof capable !== 'function' || capable(item as never))
    .map(({ text, actionText, icon, actionIcon, enabled = () => true, ...kept }) => ({
      action: kept.action,
      optionalText: kept.optionalText,
      tooltip: kept.tooltip,
      handler: kept.handler,
      id: kept.id,
      text: read(actionText) || read(text),
      icon: actionIcon || icon,
      enabled,
    }))
}
