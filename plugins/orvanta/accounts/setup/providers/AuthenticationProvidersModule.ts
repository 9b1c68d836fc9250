/*
 * Joins the provider list with the editor and keeps the two in step. `init` creates both and wires
 * their events: a selection loads the editor, the editor's question about a taken type is answered
 * from the list, and saves and deletions change the rows. Adding works through a temporary row,
 * which gives way to the stored record or disappears when another row is shown. Whatever would
 * drop typed input on the user's wish asks `mayLeavePage` first.
 */
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import type { AuthenticationProviderRecord } from '#tenant-server/contract/setup.ts'
import { SetupListView } from '../page/SetupListView.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { AuthenticationProviderEditor } from './AuthenticationProviderEditor.tsx'
import { AuthenticationProviderList, PLACEHOLDER_ID } from './AuthenticationProviderList.tsx'

type Provider = AuthenticationProviderRecord & { id: string }

/** The list of providers, and beside it the form of the selected one. */
export class AuthenticationProvidersModule extends SetupListView {
  declare list: AuthenticationProviderList
  declare editor: AuthenticationProviderEditor

  override init({ tenantInfo, client }: { tenantInfo: SetupNode; client: boolean }): void {
    // The side column starts hidden and is opened by `showProvider` or by the list's own event.
    super.init({ hideRightColumn: true })
    const options = { tenantId: tenantInfo.key ?? tenantInfo.id, client }
    const list = new AuthenticationProviderList(options)
    const editor = new AuthenticationProviderEditor(options)
    this.list = list
    this.editor = editor
    list.bind(list.EVENTS.LIST_SELECTION_CHANGED, this.proxy(this.showProvider))
    list.bind(list.EVENTS.AUTHENTICATION_ADD, this.proxy(this.addProvider))
    list.bind(list.EVENTS.HIDE_RIGHT_COL, ({ hide }: { hide: boolean }) => this.set('hideRightColumn', hide))
    // The answer is given within the event itself, so the editor has its actions by the time its
    // trigger call returns, provided that handlers run at once.
    editor.bind(editor.EVENTS.AUTHENTICATION_PROVIDERS, ({ data }: { data: Provider }) =>
      editor.setDuplicate(list.isTaken(data)),
    )
    editor.bind(editor.EVENTS.AUTHENTICATION_SAVE, this.proxy(this.takeSaved))
    editor.bind(editor.EVENTS.AUTHENTICATION_DELETE, ({ id }: Provider) => {
      list.removeItem(id)
      list.selectItem(list.firstItem())
      this.closeDetailPanel()
    })
  }

  protected override _createList(): AuthenticationProviderList {
    // Hands out the view made in `init`, which must therefore have run before the base class asks
    // for it; the same holds for the editor below.
    return this.list
  }

  protected override _createDetail(): AuthenticationProviderEditor {
    return this.editor
  }

  private async addProvider(): Promise<void> {
    // Asked before the list is touched, so a refusal leaves both the rows and the form as they
    // were.
    if (!(await mayLeavePage())) return
    // Clears an earlier placeholder, so that pressing add twice does not leave two rows with the
    // same id.
    this.list.removeItem(PLACEHOLDER_ID)
    this.list.addItem({ id: PLACEHOLDER_ID, providerName: 'empty', active: false })
    this.openDetailPanel()
  }

  private async showProvider({ item, userSelect }: { item: Partial<Provider>; userSelect: boolean }): Promise<void> {
    if (!item.id) return
    // Undefined when the editor is empty or its row is gone, in which case there is nothing to
    // return to and no question is asked.
    const edited = this.list.findItemById(this.editor.item?.id ?? '')
    // Only a user's move to a different row asks; selections made by code pass. This must come
    // before the placeholder is removed, or a refusal would lose the row of the provider being
    // added. On refusal the selection goes back to the edited row.
    if (userSelect && edited && item.id !== edited.id && !(await mayLeavePage())) {
      this.list.updateSelectedItems([edited])
      return
    }
    const isNew = item.id === PLACEHOLDER_ID
    if (!isNew) this.list.removeItem(PLACEHOLDER_ID)
    this.set('hideRightColumn', false)
    if (userSelect) this.openDetailPanel()
    // A press on the row that is being edited keeps what was typed.
    if (userSelect && item.id === this.editor.item?.id) return
    // A new provider starts active and without a type, so the form first shows only the choice of
    // type.
    void this.editor.loadDetails(isNew ? { id: PLACEHOLDER_ID, uiLoginEnabled: false, active: true } : item, isNew)
  }

  /** The row is replaced whole, since another type has other settings. */
  private takeSaved({ data, isSave }: { data: Provider; isSave: boolean }): void {
    // A newly saved record has its real id already, but its row still carries the placeholder's,
    // so that is the one to look for.
    const former = isSave ? PLACEHOLDER_ID : data.id
    // Found before the removal, so a row from place 2 returns to place 2. If the row is missing,
    // -1 is raised to 0 and the record goes on top.
    const place = this.list.source.items.findIndex(({ id }) => id === former)
    this.list.removeItem(former)
    this.list.addItem(data, Math.max(place, 0))
  }
}
