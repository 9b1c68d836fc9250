/*
 * Lets the user search for colleagues, choose who belongs to a shared folder and save the whole
 * membership at once. Typed text goes through search() into found, which the picker offers, and
 * picking replaces chosen. The item itself stays as loaded until the save, because isDirty(), the
 * list of leavers and the request are all worked out by comparing chosen with it.
 */
import type { ReactNode } from 'react'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { post } from '#foundation/rest/post.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { FormPanel } from '../FormPanel.ts'
import { inBold } from '../notices.ts'
import { PanelFrame } from '../PanelFrame.tsx'
import { plain } from '../plain.ts'
import type { DriveResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { confirm } from './questions.tsx'

interface Colleague {
  id: string
  name: string
}

/** The members of a shared folder. The user isn't among the chips, and stays a member. */
export class MicroCommunityShareForm extends FormPanel {
  declare item: DriveResource
  declare currentUserId?: string
  declare chosen: Colleague[]
  declare found: Colleague[]
  declare searches: NewestRead
  declare error?: string

  override get EVENTS() {
    return { ...super.EVENTS, ITEM_UPDATED: 'item:updated' }
  }

  override init(options: object): void {
    super.init(options)
    // The session knows the user by personId, but members are filtered and saved by userId; the
    // folder's own entry links the two. This must come before _getCurrentValue(), which filters by
    // the result. If the user isn't listed it stays undefined, and nobody is held back.
    this.currentUserId = this.item.driveEntry?.users?.find(
      ({ personId }) => personId === UserContext.personId(),
    )?.userId
    this.chosen = this._getCurrentValue()
    this.found = []
    this.searches = new NewestRead()
  }

  _getCurrentValue(): Colleague[] {
    const others = (this.item.driveEntry?.users ?? []).filter(({ userId }) => userId !== this.currentUserId)
    return others.map(({ userId, name }) => ({ id: userId, name }))
  }

  override isDirty(): boolean {
    // Both sides are lists of { id, name } with the keys in that order, which is why search()
    // builds the same shape. Order counts: [A, B] against [B, A] is a change.
    return JSON.stringify(this.chosen) !== JSON.stringify(this._getCurrentValue())
  }

  /** The picker's list lies outside the panel. */
  override onBlur(): boolean {
    return true
  }

  async search(searchString: string): Promise<void> {
    // A blank text sends no request and leaves the colleagues found last in the list.
    if (!searchString.trim()) return
    const request = { searchString, pageSize: 10, pageNumber: 0, sortField: 'lastName', sortDirection: 'ASC' }
    try {
      const read = await this.searches.run(() =>
        post<{ userId: string; firstName: string; lastName: string }[]>('/staff/search', request),
      )
      // Without a read there is no answer to show, so found and error stay as they are.
      if (!read) return
      // The user is held back here as among the members; if picked, their id would be sent twice,
      // since saving adds it again.
      const others = read.answer.filter(({ userId }) => userId !== this.currentUserId)
      this.found = others.map((other) => ({ id: other.userId, name: formatUserFullname(other) }))
      this.error = undefined
    } catch {
      // The colleagues found earlier stay on offer, and the next search that succeeds clears the
      // message.
      this.error = this.lang.drive.details.microcommunity.searchError
    }
  }

  async _onSaveClick(): Promise<void> {
    const item = plain(this.item)
    // Leavers are loaded members who are no longer chosen. With A and B loaded and B and C chosen,
    // only A leaves and the user is asked; adding C alone asks nothing. A "no" returns before
    // anything is sent.
    const leavers = this._getCurrentValue().filter(({ id }) => !this.chosen.some((member) => member.id === id))
    if (leavers.length > 0 && !(await this.confirmLeaving(leavers))) return
    // Puts back the user, whom chosen leaves out. An unknown id becomes an empty list that flat()
    // removes: ['b', 'c', []] gives 'b' and 'c', while ['b', 'c', 'me'] keeps all three.
    const members = [...this.chosen.map(({ id }) => id), this.currentUserId ?? []].flat().map((id) => ({ id }))
    // Taken from the stored users unfiltered, so the user is in this list just as in members.
    const loaded = (item.driveEntry?.users ?? []).map(({ userId: id }) => ({ id }))
    await this.submit(async () => {
      const users = await ResourceProviderService.saveMicroCommunityUsers(item.objectId ?? item.id, members, loaded)
      const colleagues = users.map(({ userId, name }) => ({ userId, name, invitedTo: null }))
      // The order of the spread matters: isOpenToEdit is a default that existing readers override,
      // while colleagues comes last and replaces theirs with the saved ones.
      const readers = { isOpenToEdit: false, ...item.driveEntry?.readers, colleagues }
      // Reports the users that the service returned, not the chips. If the save fails, neither the
      // event nor the close is reached.
      this.trigger(this.EVENTS.ITEM_UPDATED, { item: { ...item, driveEntry: { ...item.driveEntry, users, readers } } })
      this.close()
    }, this.lang.drive.details.microcommunity.saveError)
  }

  private confirmLeaving(leavers: Colleague[]): Promise<boolean> {
    const { microcommunity, form } = this.lang.drive.details
    return confirm({
      title: stringFormat(microcommunity.title, this.item.name),
      msg: stringFormat(microcommunity.leaving, inBold(listNames(leavers.map(({ name }) => name)))),
      yesText: form.saveBtn,
      noText: form.cancelBtn,
    })
  }

  override _tplContent(): ReactNode {
    const { microcommunity: texts, form } = this.lang.drive.details
    return (
      <PanelFrame
        title={stringFormat(texts.title, this.item.name)}
        submitText={form.saveBtn}
        isBusy={this.isBusy}
        onSubmit={() => this._onSaveClick()}
        onCancel={() => this.cancelItemClick()}
      >
        <p className="help-block">{texts.hint}</p>
        <Field label={texts.label} error={this.error}>
          {(control) => (
            <div onInput={({ target }) => this.search((target as HTMLInputElement).value)}>
              <Multiselect
                {...control}
                textField="name"
                valueField="id"
                placeholder={texts.placeholder}
                messages={{ emptyList: texts.placeholder }}
                data={this.found}
                value={this.chosen}
                onChange={(chosen) => (this.chosen = chosen as Colleague[])}
              />
            </div>
          )}
        </Field>
      </PanelFrame>
    )
  }
}
