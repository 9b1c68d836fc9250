import clsx from 'clsx'
import { Component, createRef, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import type { StandardItem, StandardsAttachResult } from '#foundation/records/Standard.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { LegacyView } from '../../legacy/core/LegacyView.tsx'
import { type EventHandler, ObservableRecord } from '../../legacy/core/ObservableRecord.ts'
import { PanelDialog } from '../../legacy/windows/PanelDialog.tsx'
import { type PickedStandard, StandardChip } from './StandardChip.tsx'
import { mergeStandards } from './standardsCriteria.ts'
import './standards.css'

export interface StandardsPickerProps {
  /** Of the button that opens the search. */
  id?: string
  'aria-label'?: string
  'aria-labelledby'?: string
  /** Left out, the input keeps its own. */
  value?: readonly PickedStandard[] | null
  /** Beyond this many, the newest replace the oldest. */
  maxSelectedItems?: number
  /** The standards can be read, but not changed. */
  disabled?: boolean
  readOnly?: boolean
  disabledSearchStandards?: boolean
  /** Its button has no words, for a narrow place. */
  isSmall?: boolean
  onChange?: (standards: StandardItem[]) => unknown
  /** Shows an overlay until it emits "dispose"; it hosts what it opens itself. Left out, a dialog shows it. */
  onPrompt?: (panel: LegacyView) => unknown
}

interface State {
  dialog?: LegacyView
}

type Overlays = typeof import('#assignments/standards/standardsOverlays.ts')

const EVENTS = {
  SHOW_STANDARD_DETAIL: 'standards:show-detail',
  STANDARD_ADDED: 'standards:added',
  STANDARD_REMOVED: 'standards:removed',
} as const

/** The standards of a resource as chips, and a button that searches for more. */
export class StandardsPicker extends Component<StandardsPickerProps, State> {
  static readonly EVENTS = EVENTS
  readonly EVENTS = EVENTS
  override state: State = {}
  /** Not in the state, as older screens read the standards back before the next draw. */
  private own: readonly PickedStandard[] = []
  private readonly events = new ObservableRecord()
  private readonly button = createRef<HTMLButtonElement>()
  private isOpening = false

  /** Each event brings the standard's `id`. The input opens the details itself: listeners need not. */
  bind(event: string, handler: EventHandler): void {
    this.events.bind(event, handler)
  }

  unbind(event: string, handler: EventHandler): void {
    this.events.unbind(event, handler)
  }

  getSelectedItems(): StandardItem[] {
    const { value = this.own } = this.props
    // Standards that came without their code go back as they came.
    return [...(value ?? [])] as StandardItem[]
  }

  /** The ids. */
  value(): string[] {
    return this.getSelectedItems().map(({ id }) => id)
  }

  /** Shows these standards, and tells nobody. */
  setData(standards?: readonly PickedStandard[] | null): void {
    this.own = [...(standards ?? [])]
    this.forceUpdate()
  }

  reset(standards?: readonly PickedStandard[] | null): void {
    this.setData(standards)
  }

  attachStandardsItems = ({ addItems = [], removedIds = [] }: Partial<StandardsAttachResult>): void => {
    const { maxSelectedItems = Infinity, onChange } = this.props
    const before = this.getSelectedItems()
    const kept = before.filter(({ id }) => !removedIds.includes(id))
    const after = mergeStandards(kept, addItems).slice(-maxSelectedItems)
    const removed = before.filter((standard) => !after.includes(standard))
    const added = after.filter((standard) => !before.includes(standard))
    if (!removed.length && !added.length) return
    this.setData(after)
    onChange?.(after)
    for (const standard of removed) this.events.trigger(EVENTS.STANDARD_REMOVED, standard)
    for (const standard of added) this.events.trigger(EVENTS.STANDARD_ADDED, standard)
  }

  override render(): ReactNode {
    const { id, maxSelectedItems, disabled, readOnly, disabledSearchStandards, isSmall } = this.props
    const { dialog } = this.state
    const standards = this.getSelectedItems()
    const isFixed = disabled || readOnly
    const { add, addOne, change } = lang.standards.input
    const action = maxSelectedItems !== 1 ? add : standards.length ? change : addOne
    return (
      <fieldset
        className="ov-standards-picker"
        aria-label={this.props['aria-label']}
        aria-labelledby={this.props['aria-labelledby']}
        // What is typed and ticked in the dialog is no change of the form around the input.
        onChange={(event) => event.stopPropagation()}
      >
        <ul>
          {standards.map((standard) => (
            <StandardChip
              key={standard.id}
              standard={standard}
              onOpen={() => this.showDetail(standard)}
              onRemove={isFixed ? undefined : () => this.remove(standard)}
            />
          ))}
        </ul>
        {!readOnly && (
          <button
            ref={this.button}
            id={id}
            type="button"
            className={clsx('ov-button button-secondary p-icon-search', isSmall && 'mod-icon')}
            aria-label={action}
            title={isSmall ? action : undefined}
            aria-haspopup="dialog"
            disabled={disabled || disabledSearchStandards}
            onClick={this.showSearch}
          >
            {!isSmall && action}
          </button>
        )}
        {dialog && <PanelDialog title={lang.elementStandards.label} panel={dialog} onClose={this.closeDialog} />}
      </fieldset>
    )
  }

  private remove({ id }: StandardItem): void {
    this.attachStandardsItems({ removedIds: [id] })
    this.button.current?.focus()
  }

  private showDetail(standard: StandardItem): void {
    this.events.trigger(EVENTS.SHOW_STANDARD_DETAIL, standard)
    void this.open(({ createReview }) => createReview(standard.id))
  }

  private readonly showSearch = (): void => {
    const options = { preSelectedIds: this.value(), maxSelectedItems: this.props.maxSelectedItems }
    void this.open(({ createSearch }) => createSearch(options, this.attachStandardsItems))
  }

  private async open(create: (overlays: Overlays) => LegacyView): Promise<void> {
    if (this.isOpening) return
    this.isOpening = true
    try {
      const panel = create(await import('#assignments/standards/standardsOverlays.ts'))
      if (this.props.onPrompt) this.props.onPrompt(panel)
      else this.setState({ dialog: panel })
    } catch (error) {
      ErrorLog.error('StandardsPicker -> open', error)
      showError(lang.core.errors.serverError)
    } finally {
      this.isOpening = false
    }
  }

  private readonly closeDialog = (): void => this.setState({ dialog: undefined })
}
