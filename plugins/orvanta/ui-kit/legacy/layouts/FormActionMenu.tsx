import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button, type ButtonType } from '../../elements/buttons/Button.tsx'
import { DropdownButton } from '../../elements/buttons/DropdownButton.tsx'
import type { DropdownOption } from '../../elements/buttons/DropdownOptions.tsx'
import { LegacyView, type ViewClass } from '../core/LegacyView.tsx'
import { ObservableRecord } from '../core/ObservableRecord.ts'

type PerItem<Value> = Value | ((item: never) => Value)

export interface ItemAction {
  action?: string
  actionText?: PerItem<string>
  actionTooltip?: string
  /** Names of icons, and classes such as "button-primary". */
  actionIcon?: string
  /** "enabled" or "disabled" at first. */
  visibility?: string
  /** Stays a button when the others go into the menu. */
  isAlwaysShown?: boolean
  enabled?: PerItem<unknown>
  enable?: PerItem<unknown>
  /** Whether the action is there for the item at all. */
  capable?: (item: never) => unknown
  handler?: (item: never, menu: FormActionMenu, entry: { item: ObservableRecord }) => unknown
  /** The panel that the action opens. */
  actionClass?: ViewClass
  actionClassConfig?: object
}

export type ActionSet = Record<string, ItemAction>

/** An action as it is shown: whoever holds it can change its `text` or `enabled`. */
export type ShownAction = ObservableRecord & {
  id: string
  text: string
  icon: string
  kind: ButtonType
  tooltip?: string
  enabled: boolean
}

/** Buttons for what can be done with an item. Those that find no room stand in a menu. */
export class FormActionMenu extends LegacyView {
  /** Only the main action is a button. */
  declare disableSpreadMenu?: boolean
  declare actionMenuZIndex?: number
  /** In the place of the three dots that open the menu. */
  declare optionsButton?: { text: string; icon: string; cls?: string }
  declare item?: unknown
  declare actions: ItemAction[]
  declare shown: ShownAction[]

  override get EVENTS() {
    return {
      ...super.EVENTS,
      FORM_ACTION_SELECTED: 'form:action:selected',
      FORM_ACTION_COMPLETE: 'form:action:complete',
    }
  }

  override get elementCls(): string {
    return 'ov-form-actions'
  }

  override init(options: object): void {
    super.init(options)
    this.actions = []
    this.shown = []
  }

  get primaryAction(): ShownAction | undefined {
    return this.shown.find(({ kind }) => kind === 1) ?? this.shown[0]
  }

  /** Offers what the item is capable of; the grouping names the actions in their order, if they aren't all wanted. */
  async populateActions(item: unknown, actionSet: object, grouping?: string[]): Promise<ShownAction[]> {
    const set = (actionSet instanceof ObservableRecord ? { ...actionSet } : actionSet) as ActionSet
    const ids = grouping?.filter((id) => set[id]) ?? Object.keys(set)
    const capable = item ? ids.filter((id) => set[id]?.capable?.(item as never) ?? !set[id]?.capable) : []
    this.item = item
    this.actions = capable.map((id) => ({ action: id, ...set[id] }))
    this.shown = this.actions.map((action) => showAction(action, item))
    return this.shown
  }

  /** Runs an action as if the user had chosen it. */
  forceAction(action: string | ItemAction): unknown {
    const id = typeof action === 'string' ? action : action.action
    const index = this.actions.findIndex((offered) => offered.action === id)
    return index < 0 ? undefined : this.runAction(this.shown[index]!)
  }

  override _tplContent(): ReactNode {
    const { primaryAction, optionsButton } = this
    const others = this.shown.filter((action) => action !== primaryAction)
    const isAlwaysShown = (action: ShownAction) => this.actions[this.shown.indexOf(action)]?.isAlwaysShown
    const spread = this.disableSpreadMenu || others.length > 2 ? others.filter(isAlwaysShown) : others
    const rest = others.filter((action) => !spread.includes(action))
    return (
      <>
        {rest.length > 0 && (
          <DropdownButton
            buttonCls={clsx('button-secondary', optionsButton ? optionsButton.cls : 'options')}
            iconCls={optionsButton?.icon ?? 'p-icon-ellipsis-v'}
            title={optionsButton?.text}
            tooltip={optionsButton ? '' : lang.core.carousel.moreOptions}
            options={rest.map(({ id, text, icon, enabled }) => ({ id, text, icon, enabled: () => enabled }))}
            onSelect={this.proxy(this.handleSelect)}
          />
        )}
        {spread.map((action) => this.renderButton(action))}
        {primaryAction && this.renderButton(primaryAction)}
      </>
    )
  }

  private handleSelect(option: DropdownOption, _event: MouseEvent<HTMLElement>): void {
    const action = this.shown.find(({ id }) => id === option.id)
    if (action) this.runAction(action)
  }

  private runAction(shown: ShownAction): unknown {
    const action = this.actions[this.shown.indexOf(shown)]
    if (!action || !shown.enabled) return undefined
    const result = action.handler?.(this.item as never, this, { item: shown })
    this.trigger(this.EVENTS.FORM_ACTION_SELECTED, { action, item: this.item })
    return result
  }

  private renderButton(action: ShownAction): ReactNode {
    const { id, text, icon, kind, tooltip, enabled } = action
    return (
      <Button
        key={id}
        buttonType={kind}
        text={text}
        icon={icon}
        tooltip={tooltip}
        disabled={!enabled}
        action={() => this.runAction(action)}
      />
    )
  }
}

function showAction(action: ItemAction, item: unknown): ShownAction {
  const read = <Value,>(value: PerItem<Value>) =>
    typeof value === 'function' ? (value as (item: unknown) => Value)(item) : value
  const names = action.actionIcon?.split(/\s+/).filter(Boolean) ?? []
  return new ObservableRecord({
    id: action.action,
    text: read(action.actionText) ?? '',
    icon: clsx(names.filter((name) => !name.startsWith('button')).map(toIconClass)),
    kind: names.includes('button-primary') ? 1 : 2,
    tooltip: action.actionTooltip,
    enabled: action.visibility !== 'disabled' && Boolean(read(action.enabled ?? action.enable ?? true)),
  }) as ShownAction
}

const toIconClass = (name: string) => (name.startsWith('p-icon-') ? name : `p-icon-${name}`)
