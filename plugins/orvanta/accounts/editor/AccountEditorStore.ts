/*
 * Holds two copies of the profile, one as stored and one as edited, and moves data between them.
 * Fields write to the edited copy; a save sends it and takes the answer as the new stored copy;
 * Cancel copies the stored one back. Reads and saves overlap with typing, so each answer is merged
 * through `takeStored`, which keeps the edits made in the meantime. Leaving a section with unsaved
 * edits goes through `settleEdits` first. The email preference and the passwords are kept beside
 * the profile because they have requests of their own.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ask } from '#ui-kit/modals/ask.tsx'
import { ChangePasswordService } from '../passwords/ChangePasswordService.ts'
import { explainRefusal } from '../passwords/explainRefusal.ts'
import { UserDisplayRefresher } from '../profile/UserDisplayRefresher.ts'
import { AccountEditorService } from './AccountEditorService.ts'
import { changeProfile, keepEdits } from './changeProfile.ts'
import type { FieldChange, Profile } from './Profile.ts'
import { findPlace, type SectionGroup, type SectionNode, type SectionPlace } from './sectionTree.ts'

const NO_PASSWORDS = { currentPassword: '', newPassword: '', repeatNewPassword: '', passwordJustUpdated: false }

/** @public */
export type EditPasswordData = typeof NO_PASSWORDS

/** A user's own account while it is edited, a section at a time. Each save tells whether it has worked. */
export class AccountEditorStore {
  /** As it is stored. */
  profile: Profile | null = null
  /** As it is edited. */
  profileClone: Profile = {}
  /**
   * The stored preference and the edited one, a pair like the two profiles. They are filled by the
   * first successful read only; later reads leave them alone.
   */
  emailOptInPref = false
  emailOptInPrefClone = false
  editPasswordData = NO_PASSWORDS
  currentSection: SectionPlace
  hasLoadFailed = false
  /**
   * Both flags come from the form's reports. A successful save doesn't clear `formDirty` itself:
   * the fields do so when they compare themselves with the new stored values.
   */
  formValid = true
  formDirty = false
  showValidationMsgs = false
  isSaving = false
  /** Counts the cancels: a section is drawn anew after each, which drops what it has kept for itself. */
  round = 0
  /** How the shown section saves, if what it edits is no part of the profile. */
  ownSave: (() => Promise<boolean>) | undefined = undefined
  /**
   * Read once, so a change of the user during the store's life isn't followed.
   */
  readonly userIsPublisher = Boolean(UserStore.user?.userIsPublisher)
  /**
   * Makes the next move to another section read the profile again.
   */
  private profileOutOfDate = false
  private readonly onSectionChange: (place: SectionPlace) => unknown

  constructor(currentSection: SectionPlace, onSectionChange: (place: SectionPlace) => unknown) {
    this.currentSection = currentSection
    this.onSectionChange = onSectionChange
    // The records are tracked by reference: a change must put a new object in place, as changing
    // one inside would redraw nothing. `autoBind` lets the methods be handed on as bare callbacks.
    const records = { profile: observableRef, profileClone: observableRef, editPasswordData: observableRef }
    makeAutoObservable(this, { ...records, ownSave: false }, { autoBind: true })
  }

  /**
   * Depends on the place as well as on the user, so a move marks another node as selected. Until
   * the profile is read, the user counts as having no password.
   */
  get treeData(): SectionGroup[] {
    const audience = {
      isStaff: UserStore.isStaff(),
      isPublisher: this.userIsPublisher,
      hasPassword: Boolean(this.profile?.hasPassword),
      canSell: AppConfig.canPublishPaidProducts(),
    }
    return AccountEditorService.getEditSectionsTree(audience, this.currentSection)
  }

  /**
   * The assertion rests on the tree marking a section as selected even for a place that it doesn't
   * have.
   */
  get selectedSection(): SectionNode {
    return this.treeData.flatMap(({ children }) => children).find(({ isSelected }) => isSelected)!
  }

  /** What was edited meanwhile stays. */
  async updateProfileFromDB(): Promise<void> {
    const known = this.profile
    // The flag is cleared before the request, so a report that arrives while it runs isn't lost.
    this.hasLoadFailed = this.profileOutOfDate = false
    try {
      const profile = await AccountEditorService.getProfile()
      runInAction(() => {
        // What has been stored since the question is newer than its answer.
        if (this.profile !== known) return
        // Only the first read sets the preference; a later one would overwrite a choice not yet
        // saved.
        if (!known) this.emailOptInPref = this.emailOptInPrefClone = profile.emailOptIn === 'true'
        this.takeStored(known ?? {}, profile)
      })
    } catch (error) {
      ErrorLog.error('AccountEditorStore -> updateProfileFromDB', error)
      runInAction(() => {
        // Marked as out of date again, so that the next change of section makes another attempt.
        this.hasLoadFailed = this.profileOutOfDate = true
      })
    }
  }

  /** Another window may have saved the profile. */
  async catchUp(): Promise<void> {
    // Unlike a full read, this one gives way to edits and to a running save, and a failure is only
    // logged, since the user didn't ask for it.
    const known = this.profile
    if (!known || this.formDirty || this.isSaving) return
    try {
      const profile = await AccountEditorService.getProfile()
      // Checked again because the user may have typed, or a save may have replaced the profile,
      // during the request.
      if (this.profile === known && !this.formDirty) runInAction(() => this.takeStored(known, profile))
    } catch (error) {
      ErrorLog.warn('AccountEditorStore -> catchUp', error)
    }
  }

  validationReport(isValid: boolean): void {
    this.formValid = isValid
  }

  dirtyReport(isDirty: boolean): void {
    this.formDirty = isDirty
  }

  reportProfileOutOfDate(): void {
    this.profileOutOfDate = true
  }

  handleInputChange(change: FieldChange): void {
    const { name, value, type = '' } = change
    // `type` names the entry to replace, such as `newPassword`; the other entries stay.
    if (name === 'password') this.editPasswordData = { ...this.editPasswordData, [type]: value }
    else if (name === 'emailOptIn') this.emailOptInPrefClone = Boolean(value)
    else this.profileClone = changeProfile(this.profileClone, change)
    // Pictures are stored already.
    if (name === 'avatar' || name === 'logo') this.profile = changeProfile(this.profile ?? {}, change)
    // The stored profile is updated first, so if `takeAvatar` is called in return, it finds the
    // same path and stops.
    if (name === 'avatar') UserDisplayRefresher.forceUpdate(String(value))
  }

  /** The user menu can change the picture too. */
  takeAvatar(avatarPath: string | undefined): void {
    // An empty path passes, since it means a removed picture; undefined does not. Going through
    // `takeStored` keeps the unsaved edits of other fields.
    if (!this.profile || avatarPath === undefined || avatarPath === this.profile.avatarPath) return
    this.takeStored(this.profile, { ...this.profile, avatarPath })
  }

  handleBannerDidUpload({ url }: { url?: string }): void {
    // The section may have been left while the file was on its way: no other one is to save it unseen.
    if (url && this.selectedSection.id === 'EditSectionCompanyInfo')
      this.handleInputChange({ name: 'bannerPath', value: url })
  }

  handleBannerDidRemove(): void {
    this.handleInputChange({ name: 'bannerPath', value: '' })
  }

  async handleSectionClick({ id }: { id: string }): Promise<void> {
    const place = findPlace(this.treeData, id)
    if (place.main < 0 || id === this.selectedSection.id) return
    // Not awaited: edits made or saved while the read runs are kept by its own checks.
    if (this.profileOutOfDate) void this.updateProfileFromDB()
    // The move is dropped if the save fails or the answer is null.
    if (this.formDirty && !(await this.settleEdits(await askAboutEdits()))) return
    // The reset also runs after a save, so the next section starts with a clean form and no
    // password entries. Being one action, it isn't drawn halfway.
    runInAction(() => {
      this.handleCancelClick()
      this.currentSection = place
    })
    this.onSectionChange(place)
  }

  /** Does what the user has answered about unsaved edits, and tells whether the section may be left. */
  async settleEdits(answer: string | null): Promise<boolean> {
    // Any answer but these two leaves the edits as they are and returns false.
    if (answer === 'save') return this.handleSaveClick()
    if (answer === 'discard') this.handleCancelClick()
    return answer === 'discard'
  }

  async handleSaveClick(): Promise<boolean> {
    // A caller that wants to leave is held back while a save runs, but is let go when there is
    // nothing to save.
    if (this.isSaving) return false
    if (!this.formDirty) return true
    this.showValidationMsgs = !this.formValid
    if (!this.formValid) return false
    this.isSaving = true
    // A rejected request becomes a notice and false, so `isSaving` is reset on this path too.
    const isSaved = await this.saveSection().catch((failure: unknown) => {
      showError(explainRefusal(failure))
      return false
    })
    runInAction(() => {
      this.isSaving = false
    })
    return isSaved
  }

  handleCancelClick(): void {
    this.profileClone = this.profile ?? {}
    this.emailOptInPrefClone = this.emailOptInPref
    this.editPasswordData = NO_PASSWORDS
    this.formDirty = this.showValidationMsgs = false
    this.round++
  }

  /**
   * The section's own way to save comes first. Passwords are saved without the profile;
   * notifications save the preference and then the profile, so a failure of the first holds back
   * the second.
   */
  private async saveSection(): Promise<boolean> {
    const { id } = this.selectedSection
    if (this.ownSave) return this.ownSave()
    if (id === 'EditSectionChangePassword') return this.savePasswordChanges()
    if (id === 'EditSectionNotifications') await this.saveNotificationChanges()
    await this.saveProfileChanges()
    return true
  }

  private async saveProfileChanges(): Promise<void> {
    // Kept because typing replaces `profileClone` while the request runs. Compared with what was
    // sent, only later edits count as unsaved.
    const sent = this.profileClone
    const { savePublisherProfile, saveTeacherProfile } = AccountEditorService
    const stored = await (this.userIsPublisher ? savePublisherProfile : saveTeacherProfile)(sent, this.profile ?? {})
    this.takeStored(sent, stored)
    UserDisplayRefresher.forceNameUpdate(stored.firstName, stored.lastName)
    tellSaved()
  }

  private async saveNotificationChanges(): Promise<void> {
    // Kept for the same reason: a switch flipped during the request must not be recorded as
    // stored.
    const isWanted = this.emailOptInPrefClone
    await AccountEditorService.saveEmailOptInPreference(isWanted)
    runInAction(() => {
      this.emailOptInPref = isWanted
    })
    tellSaved()
  }

  private async savePasswordChanges(): Promise<boolean> {
    const { currentPassword, newPassword, repeatNewPassword } = this.editPasswordData
    const { successMsg, failMsg } = await ChangePasswordService.setNewPassword(
      currentPassword,
      newPassword,
      repeatNewPassword,
    )
    // A refusal arrives as an answer without a success message, not as a rejection, so it is told
    // here.
    if (!successMsg) {
      showError(explainPasswordFailure(failMsg))
      return false
    }
    showNotice({ type: 'success', text: successMsg })
    runInAction(() => {
      // Empties the typed passwords and lets the section know of the success.
      this.editPasswordData = { ...NO_PASSWORDS, passwordJustUpdated: true }
    })
    return true
  }

  /**
   * `before` must be the profile from which the current edits started: the old stored one after a
   * read, the sent one after a save. A wrong one would turn old values into edits or lose new
   * ones.
   */
  private takeStored(before: Profile, stored: Profile): void {
    this.profileClone = keepEdits(before, this.profileClone, stored)
    this.profile = stored
  }
}

export const tellSaved = () => showNotice({ type: 'success', text: lang.user.editAccount.toasters.saveSuccessMessage })

function askAboutEdits(): Promise<string | null> {
  const { modalTitle, saveChangesPrompt, ignore, save } = lang.user.editAccount.saveChangesModal
  const answers = [
    { id: 'discard', text: ignore, wrapperCls: 'caution' },
    { id: 'save', text: save, buttonType: 1 as const },
  ]
  return ask({ title: modalTitle, body: saveChangesPrompt, answers, defaultAnswer: 'save' }).answer
}

function explainPasswordFailure(failMsg: string): string {
  const { wrongPassword, reuse, format } = lang.user.userProfile.changePassword.errors
  const { passwordChangeFailMessage: unanswered } = lang.tws.changePassword
  const texts: Record<string, string> = {
    '': lang.user.editAccount.toasters.saveFailed,
    'error.wrong.password': wrongPassword,
    'error.change.password.password.reused': reuse,
    // Another password would help with neither of these.
    'error.too.many.tries': explainRefusal('error.too.many.tries'),
    [unanswered]: unanswered,
  }
  // A code that isn't listed is explained as a password of the wrong format.
  return texts[failMsg] ?? format
}
