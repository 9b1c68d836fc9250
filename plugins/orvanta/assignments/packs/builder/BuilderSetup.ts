import type { lang } from '#foundation/locale/lang.ts'
import type { MenuEntry } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'
import type { Member } from '../packRecords.ts'
import type { PackBuilder } from './PackBuilder.ts'
import type { PackNode, PackTree } from './PackTree.tsx'

/** An entry of the Add menu. */
export interface AddEntry extends MenuEntry {
  permission?: boolean
  /** Whether it is offered on the node. */
  capable?: (node: PackNode) => boolean
  run?: (builder: PackBuilder, node: PackNode) => unknown
}

type Texts = typeof lang.pack.builder

/** All in which the builder of packs and that of courses differ. */
export interface BuilderSetup {
  /** What it opens; a new one gets the first. */
  objectTypes: readonly string[]
  headerClass: string
  texts(): Pick<Texts, 'headerLbl' | 'creatingMsg'> & {
    deleteItem: typeof lang.course.builder.deleteItem
    tool: typeof lang.course.builder.tool
  }
  /** What the top node is called until it has a name. */
  blankName(): string
  /** The titles of the forms of those nodes that have one, by object type. */
  formTitles(): Record<string, string | undefined>
  /** The object types of the members whose own builder is offered. */
  editableTypes: readonly string[]
  canReset(node: PackNode): boolean
  Tree: typeof PackTree
  actionList(): AddEntry[]
  fetch(id: string): Promise<Member>
  create(record: Member, folderId?: string): Promise<Member>
}
