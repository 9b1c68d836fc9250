/*
 * Shows the standards that a search has found in an overlay and attaches the ticked ones. init
 * builds the actions and the result list, whose events enable the attach button or are passed on;
 * the panel's slot then renders the list, and attach reads the ticks from it.
 */
import type { ReactNode } from 'react'
import type { StandardsSearchFilter } from '#foundation/records/Standard.ts'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import { StandardsOverlay } from './StandardsOverlay.ts'
import { StandardsResultList } from './StandardsResultList.tsx'

/** The results of a search, from which the ticked ones are attached. */
export class LegacyStandardsTree extends StandardsOverlay {
  /**
   * These are only declared, because real class fields could be defined after the base constructor
   * has run and wipe out what init has set.
   */
  declare filter: StandardsSearchFilter
  declare query?: string
  declare preSelectedIds: string[]
  declare showSelectedCheckBox: boolean
  declare maxSelectedItems?: number
  declare list: StandardsResultList

  override get EVENTS() {
    return { ...super.EVENTS, SHOW_DETAIL: 'standards-tree:show-detail' }
  }

  override init(options: object): void {
    const { standardLbl, updateBtn, cancelBtn } = this.lang.standards.tree
    const actionSet = {
      ATTACH_STANDARDS: {
        actionIcon: 'check button-primary',
        actionText: updateBtn,
        visibility: 'disabled',
        handler: () => this.attach(),
      },
      CANCEL: { actionIcon: 'angle-left', actionText: cancelBtn, handler: () => this.close() },
    }
    // The options come last and so win over the defaults. This call has to be first, as the fields
    // read below are set by it.
    super.init({ title: standardLbl, actionSet, preSelectedIds: [], showSelectedCheckBox: true, ...options })
    const { filter, query, showSelectedCheckBox, maxSelectedItems } = this
    // The list gets a copy, so that attach can still compare with the ids as they were at the
    // start.
    const preSelectedIds = [...this.preSelectedIds]
    this.list = new StandardsResultList({ filter, query, showSelectedCheckBox, maxSelectedItems, preSelectedIds })
    const { LIST_SELECTION_CHANGED, LIST_SELECTION_DETAIL } = this.list.EVENTS
    // The button starts disabled and is enabled only while the selection holds something.
    this.list.bind(LIST_SELECTION_CHANGED, ({ items }: { items: unknown[] }) =>
      this.formAction?.primaryAction?.set('enabled', items.length > 0),
    )
    this.bubble(LIST_SELECTION_DETAIL, this.list, this.EVENTS.SHOW_DETAIL)
  }

  attach(): void {
    if (!this.isRenderComplete) return
    // With a and b selected before and b and c ticked now, only c is added.
    const addItems = this.list.getTicked().filter(({ id }) => !this.preSelectedIds.includes(id))
    this.attachingItems({ addItems, removedIds: this.list.getRemovedIds() })
  }

  override _panelContent(): ReactNode {
    return (
      <ViewSlot
        className="standards-list-container"
        onMount={(element) => {
          // The list lives as long as its slot and is destroyed when that unmounts.
          void this.list.render(element)
          return () => this.list.destroy()
        }}
      />
    )
  }
}
