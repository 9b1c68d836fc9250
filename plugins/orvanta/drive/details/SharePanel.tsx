/*
 * Lets the user choose whether an item is private or listed in the community, and in which folder,
 * and saves that choice. The choice lives in `sharing` and `shelf` until the primary action sends
 * it, while `storedSharing` is read from the item and serves as the state to compare with. Saving,
 * ending somebody's access and sending a mail all lead to `report`, which replaces the item held
 * here and triggers the event for listeners. The mail form and the folder chooser open as prompts
 * and answer through callbacks.
 */
import type { ReactNode } from 'react'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { type Destination, FolderChooser } from '../choosers/FolderChooser.tsx'
import { FormPanel } from '../FormPanel.ts'
import { folderName } from '../list/itemLabels.ts'
import { PanelFrame } from '../PanelFrame.tsx'
import { plain } from '../plain.ts'
import type { DriveResource, Readers } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { colleaguesWith, schoolText } from './readersOf.ts'
import { ShareByEmailForm } from './ShareByEmailForm.tsx'

/** Keeps an item private or lists it in the school's community, and leads on to sending it by mail. */
export class SharePanel extends FormPanel {
  declare item: DriveResource
  declare sharing: string
  /** The folder of the community that lists it. */
  declare shelf?: Destination

  override get EVENTS() {
    return { ...super.EVENTS, SAVE_SHARING_MODE: 'sharing:saved', FOLDER_CREATED: 'folder:created' }
  }

  /**
   * `super.init` has to run first, since both fields are derived from the item that the options
   * bring in.
   */
  override init(options: object): void {
    super.init(options)
    this.sharing = this.storedSharing
    this.shelf = plain(this.item.driveEntry?.shelf as Destination | undefined)
  }

  /**
   * Any status other than EVERYONE counts as private, a missing one too, so one of the two choices
   * is always the stored one.
   */
  get storedSharing(): string {
    return this.item.sharedStatus === 'EVERYONE' ? 'EVERYONE' : 'PRIVATE'
  }

  override isDirty(): boolean {
    return this.sharing !== this.storedSharing
  }

  override async _onPrimaryActionClick(): Promise<void> {
    const item = plain(this.item)
    await this.submit(async () => {
      // The service takes and returns lists. One id goes in, so the first entry is the one wanted;
      // an empty answer leaves `saved` undefined, and then `featured` and the readers are
      // undefined as well.
      const [saved] = await ResourceProviderService.saveSharingMode([item.id], this.sharing, this.shelf?.id)
      this.report({ ...item, sharedStatus: this.sharing, featured: saved?.featured }, saved?.readers)
      this.close()
    }, this.lang.drive.details.share.saveError)
  }

  override _tplContent(): ReactNode {
    const { details, tree } = this.lang.drive
    const texts = details.share
    // An item that is listed already offers both choices even to a user without the permission, so
    // its present state can be shown and taken back.
    const mayList = this.storedSharing === 'EVERYONE' || this.hasPermission('COMMUNITY_SHARE')
    // Asked for only while the item isn't listed. A text from `schoolText` then replaces the
    // private label and leaves its hint empty.
    const elsewhere = this.storedSharing === 'PRIVATE' && schoolText(this.item)
    const isOpenToEdit = this.item.driveEntry?.readers?.isOpenToEdit
    const choices = [
      ['PRIVATE', elsewhere || texts.privateLbl, elsewhere ? '' : texts.privateHint],
      ...(mayList ? [['EVERYONE', texts.everyoneLbl, isOpenToEdit ? '' : texts.everyoneHint]] : []),
    ] as [string, string, string][]
    return (
      <PanelFrame
        title={stringFormat(texts.title, this.item.name)}
        submitText={details.form.saveBtn}
        isBusy={this.isBusy}
        onSubmit={() => this._onPrimaryActionClick()}
        onCancel={() => this.close()}
      >
        {isOpenToEdit && <p className="alert p-icon-info-circle">{this.lang.lesson.openCollaboration.switchLabel}</p>}
        <fieldset className="ov-share-choices">
          <legend className="form-label">{texts.whoLbl}</legend>
          {choices.map(([value, label, hint]) => (
            <Tick
              key={value}
              group="sharing"
              checked={this.sharing === value}
              onChange={() => this.set('sharing', value)}
            >
              {label}
              <span className="help-block">{hint}</span>
            </Tick>
          ))}
        </fieldset>
        {this.sharing === 'EVERYONE' && (
          <div className="ov-row">
            <span className="ov-grow ov-small">
              {stringFormat(texts.folderLbl, this.shelf ? folderName(this.shelf) : tree.nodeNames.community)}
            </span>
            <Button text={texts.changeFolderBtn} action={() => this.chooseShelf()} />
          </div>
        )}
        {this.item.rights?.share && this.renderInvited()}
        {AppConfig.allowEmail() && this.item.rights?.share && (
          <Button
            icon="p-icon-envelope"
            text={texts.emailBtn}
            action={() => this.prompt(new ShareByEmailForm({ item: plain(this.item), onSent: () => this.readAgain() }))}
          />
        )}
      </PanelFrame>
    )
  }

  /** Those whom a mail has let in, each with a button that ends it. */
  private renderInvited(): ReactNode {
    const { share, microCommunitySharedCount } = this.lang.drive.details
    // `endAccess` needs `invitedTo` as its id, so this filter is also what justifies the `!` in
    // the click handler below.
    const invited = colleaguesWith(this.item).filter(({ invitedTo }) => invitedTo)
    if (invited.length === 0) return null
    const label = stringFormat(microCommunitySharedCount, invited.length)
    return (
      <ul className="ov-share-invited ov-buttons" aria-label={label}>
        <li aria-hidden>{label}</li>
        {invited.map(({ userId, name, invitedTo }) => (
          <li key={userId}>
            <button
              type="button"
              className="ov-chip"
              title={stringFormat(share.endAccess, name)}
              onClick={() => this.endAccess(invitedTo!, userId)}
            >
              {name}
              <span className="p-icon-times" aria-hidden />
            </button>
          </li>
        ))}
      </ul>
    )
  }

  private async endAccess(id: string, userId: string): Promise<void> {
    try {
      await ResourceProviderService.endAccess(id, userId)
    } catch (error) {
      // Leaves before the readers are fetched again: the call has failed, so the list stays as it
      // was.
      return showRefusal(error, this.lang.drive.details.share.saveError)
    }
    await this.readAgain()
  }

  /** Who has been let in or shut out. */
  private async readAgain(): Promise<void> {
    try {
      // The readers are fetched instead of being edited here, so the list shows what the server
      // holds. The rest of the answer is not used; other properties keep their present values.
      const { driveEntry } = await ResourceProviderService.fetchResourceDetail(plain(this.item))
      this.report(plain(this.item), driveEntry.readers)
    } catch (error) {
      showRefusal(error, this.lang.drive.details.errors.loadFailed)
    }
  }

  /**
   * `readers` is written even when it is undefined, so an answer without readers drops the old
   * ones. The event follows the assignment because it carries the new item.
   */
  private report(item: DriveResource, readers?: Readers): void {
    this.item = { ...item, driveEntry: { ...item.driveEntry, readers } }
    this.trigger(this.EVENTS.SAVE_SHARING_MODE, { item: plain(this.item) })
  }

  private chooseShelf(): void {
    const chooser = new ShelfChooser({ item: plain(this.item), onChoose: (shelf: Destination) => (this.shelf = shelf) })
    // Set up before the chooser opens, so that the event for a new folder is passed on from the
    // start.
    this.bubble(this.EVENTS.FOLDER_CREATED, chooser)
    this.prompt(chooser)
  }
}

/** Every folder of the community can list an item, although only its keepers change the folders. */
class ShelfChooser extends FolderChooser {
  declare onChoose: (shelf: Destination) => void

  get submitText(): string {
    return this.lang.drive.details.actions.select
  }

  override get sourceTypes(): string[] {
    return [SOURCE_TYPES.USER_COMMUNITY]
  }

  /**
   * An empty path is no destination. One folder with the right to copy, anywhere on the path, also
   * rules out all folders below it: if the first of three has it, `every` fails. A folder without
   * `rights` passes.
   */
  override get _validDestination(): boolean {
    // Folders that colleagues have shared are listed there too, and can be copied.
    return this.path.length > 0 && this.path.every(({ rights }) => !rights?.copy)
  }

  /**
   * Nothing is moved here. The folder goes to the callback, and the server learns of it when the
   * sharing panel is saved.
   */
  async putInto(shelf: Destination): Promise<boolean> {
    this.onChoose(shelf)
    return true
  }
}
