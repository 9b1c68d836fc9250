/*
 * Wraps a dropdown menu so that a choice is reported together with the node it was opened at.
 * Opening filters the entries for that node and remembers it, and the handler bound in the
 * constructor pairs it with the chosen entry.
 */
import { MenuItemFilter } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { DropdownMenuView } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'
import type { AddEntry } from './BuilderSetup.ts'
import type { PackNode } from './PackTree.tsx'

export interface ChosenAction {
  treeItem: PackNode
  menuItem: AddEntry
}

/** What can be added at a node. The tree and its toolbar each have one. */
export class AddMenu {
  private readonly menu = new DropdownMenuView({ hideOnScroll: true })
  private readonly actionList: AddEntry[]
  private node?: PackNode

  constructor(actionList: AddEntry[], onChoose: (chosen: ChosenAction) => void) {
    this.actionList = actionList
    this.menu.bind(this.menu.EVENTS.MENU_SELECTION_CHANGED, ({ item }: { item: AddEntry }) =>
      onChoose({ treeItem: this.node!, menuItem: item }),
    )
  }

  open(node: PackNode, opener: Element): void {
    // A node without an id gets no entries, so the menu stays shut there.
    const entries = node.id ? MenuItemFilter.filter(this.actionList, node) : []
    if (entries.length === 0) return
    this.node = node
    this.menu.setDataSource(entries)
    void this.menu.show(opener)
  }

  destroy(): void {
    this.menu.destroy()
  }
}
