/*
 * Shows sections of rows to tick and hands the ticked ids to whoever opened the panel. The ticks
 * live in `ids`, which starts from the options and is replaced at each change. The primary action
 * triggers `DONE` with a copy of them and closes the panel; cancelling closes it without that
 * event.
 */
import './assignments.css'
import type { ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'

export interface TickSection {
  title?: string
  rows: { id: string; name: string; hint?: string; icon?: string }[]
}

/** A panel in which some of its rows are ticked. `DONE` brings their `ids`. */
export class TickListPanel extends PromptablePanel {
  declare title: string
  declare hint?: string
  declare emptyText?: string
  declare doneText: string
  declare cancelText?: string
  declare sections: TickSection[]
  declare ids: string[]
  /**
   * Set by the first tick and not taken back, also when the same row is ticked and unticked again.
   */
  declare isChanged?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, DONE: 'done' }
  }

  override init(options: object): void {
    super.init({ ids: [], sections: [], doneText: this.lang.assignment.assign.done, ...options })
  }

  override isDirty(): boolean {
    return Boolean(this.isChanged)
  }

  override _onPrimaryActionClick(): void {
    this.trigger(this.EVENTS.DONE, { ids: [...this.ids] })
    this.close()
  }

  override _tplContent(): ReactNode {
    const { sections, ids } = this
    // Replaces the array and puts a new id last: 'a' unticked and ticked again in ['a', 'b'] gives
    // ['b', 'a'], so the order of `ids` isn't that of the rows.
    const tick = (id: string, isTicked: boolean) =>
      Object.assign(this, { ids: isTicked ? [...ids, id] : ids.filter((one) => one !== id), isChanged: true })
    // Sections without rows are left out first, which is why `rows[0]` is there for the key.
    const lists = sections
      .filter(({ rows }) => rows.length > 0)
      .map(({ title, rows }) => (
        <fieldset key={rows[0]!.id} className="ov-tick-list">
          {title && <legend className="form-label">{title}</legend>}
          {rows.map(({ id, name, hint, icon }) => (
            <Tick key={id} checked={ids.includes(id)} onChange={(isTicked) => tick(id, isTicked)}>
              {icon && <span className={icon} aria-hidden />}
              <bdi>{name}</bdi>
              {hint && <span className="help-block">{hint}</span>}
            </Tick>
          ))}
        </fieldset>
      ))
    return (
      <PanelFrame
        title={this.title}
        submitText={this.doneText}
        cancelText={this.cancelText}
        onSubmit={() => this._onPrimaryActionClick()}
        onCancel={() => this.close()}
      >
        {this.hint && <p className="help-block">{this.hint}</p>}
        {lists.length > 0 ? lists : <p>{this.emptyText}</p>}
      </PanelFrame>
    )
  }
}
