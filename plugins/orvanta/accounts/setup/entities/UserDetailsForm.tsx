/*
 * Edits a staff or student account: names, sign-in, status, roles and single permissions. First,
 * complete reads the stored account, the roles and the permissions, and narrows the last two to
 * what this kind of user can hold. The fields then write each change into the item, while faults,
 * granted rights and the proposed user name are derived from it on demand. Closing a staff account
 * also fetches the shared folders that need an heir, and the picks made there travel in the same
 * item.
 */
import type { ReactNode } from 'react'
import { Facts } from '#classes/class-page/shell/blocks.tsx'
import { POSSIBLE_PERMISSIONS } from '#foundation/constants/PERMISSION_CODES.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { proposeLogin } from '#foundation/users/proposeLogin.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type {
  LeftFolder,
  Named,
  Permission,
  PermissionGroup,
  RoleRecord,
  UserRecord,
} from '#tenant-server/contract/setup.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import { AS_TYPED } from '#ui-kit/elements/form/AS_TYPED.ts'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { Check } from '../page/parts.tsx'
import { SETUP_CONSTANTS } from '../SETUP_CONSTANTS.ts'
import { AdminPasswordResetForm } from './AdminPasswordResetForm.tsx'
import { ConfigurationForm } from './ConfigurationForm.tsx'
import { inPlainWords, joinNames } from './configItems.ts'
import { EntityAdminService, type UserEntity } from './EntityAdminService.ts'
import { HeirChoice } from './HeirChoice.tsx'
import { findUserFaults, type UserField } from './userRules.ts'

type User = UserEntity & Pick<UserRecord, 'id' | 'apiType'>
type TextMember = 'firstName' | 'lastName' | 'userName' | 'emailAddress' | 'userCode' | 'password' | 'confirmPassword'

/**
 * The empty arrays are shared by all forms, so the lists of an item must be replaced and never
 * changed in place.
 */
const DEFAULTS = { userStatus: true, userIsPublisher: false, userRoles: [], excludes: [], includes: [] }

/** Makes or changes an account. */
export class UserDetailsForm extends ConfigurationForm<User> {
  /** Those that this kind of user can hold. */
  declare roles: RoleRecord[]
  declare permissions: Permission[]
  /** What the account has in shared folders, once it is to be closed. */
  declare left?: LeftFolder[]
  /** The fields that the user has left. */
  declare tested?: readonly string[]

  /**
   * Worked out from the current item at each read, with one entry per faulty field. An empty
   * object means that the account is sound.
   */
  get faults() {
    return findUserFaults(this.item, AppConfig.isCloudEnabled())
  }

  override get _isValidToSave(): boolean {
    return this.isDirty() && this.isSound()
  }

  /**
   * Needs a password that is kept here, on an account other than the user's own. The reset button
   * depends on it.
   */
  get canResetPassword(): boolean {
    return Boolean(this.item.hasPassword) && !this.item.isPasswordElsewhere && !this.isOwn
  }

  /** What the chosen roles grant. */
  get granted(): Permission[] {
    // Goes from the chosen roles to their permission ids, and from these back to the entries of
    // this.permissions. The result holds those same objects, not copies, because renderRights
    // tests membership by identity. A chosen role that is not in this.roles contributes nothing.
    const chosen = this.roles.filter(({ id }) => this.item.userRoles?.some((role) => role.id === id))
    const codes = chosen.flatMap(({ permissions }) => permissions.map(({ id }) => id))
    return this.permissions.filter(({ id }) => codes.includes(id))
  }

  override cancelItemClick(): void {
    if (this.isNew) this.close()
    else super.cancelItemClick()
  }

  _onResetPasswordClick(): void {
    this.prompt(new AdminPasswordResetForm({ userId: this.item.userId }))
  }

  protected get title(): string {
    const { tree, permissions } = this.lang.config
    if (!this.isNew) return permissions.labels.editUser
    return this.isStaff ? tree.newStaffLbl : tree.newStudentLbl
  }

  protected async complete(item: User): Promise<User> {
    const [stored, roles, groups] = await Promise.all([
      this.isNew ? undefined : EntityAdminService.getEntityById<UserRecord>(item.id, item.apiType),
      EntityAdminService.getAllRoles(),
      EntityAdminService.getAllPermissions(),
    ])
    // Depends on isStaff, so the form's item must already carry its apiType when complete runs.
    const isPossible = ({ id }: Permission) => POSSIBLE_PERMISSIONS[this.isStaff ? 'STAFF' : 'STUDENT'].includes(id)
    // One permission that is out of reach for this kind of user rules out the whole role. A role
    // without permissions passes, since `every` holds for an empty list.
    this.roles = roles.filter(({ permissions }) => permissions.every(isPossible))
    this.permissions = groups.flatMap((group) => this.nameIdle(group)).filter(isPossible)
    const { TEACHER, STUDENT } = SETUP_CONSTANTS.USER_ROLES
    // Only a new account uses this: it starts with the teacher or student role if there is one,
    // and otherwise with none. Only the role's name is put in lower case, so the constants must be
    // so already. Of several matches the last is taken.
    const usual = roles.findLast(({ name }) => name.toLowerCase() === (this.isStaff ? TEACHER : STUDENT))
    // Later spreads win: the defaults override the listed item, and the stored account overrides
    // both.
    return { ...item, ...DEFAULTS, ...(stored ?? { userRoles: usual ? [usual] : [] }) }
  }

  protected isSound(): boolean {
    return Object.keys(this.faults).length === 0
  }

  protected _fields(): ReactNode {
    const { labels } = this.lang.config.permissions
    const { item } = this
    const emailInputLabel = AppConfig.isCloudEnabled()
      ? labels.email
      : stringFormat(this.lang.config.list.heading, labels.email, labels.optionalLbl)
    // Both passwords are cleared because their fields disappear when the box is ticked, and a
    // password typed before would otherwise be saved unseen.
    const setExternal = (externallyAuthorized: boolean) =>
      this.change({ externallyAuthorized, password: undefined, confirmPassword: undefined })
    return (
      <>
        <div className="ov-setup-pair">
          {this.renderText('firstName', labels.firstName)}
          {this.renderText('lastName', labels.lastName)}
        </div>
        {this.renderText('userName', labels.userName, 'username')}
        {this.renderText('emailAddress', emailInputLabel, 'email')}
        {AppConfig.isSISEnabled() && this.renderText('userCode', labels.userCode)}
        {!item.hasPassword && !item.externallyAuthorized && (
          <div className="ov-setup-pair">
            {this.renderText('password', labels.password, 'newPassword', labels.passwordHint)}
            {this.renderText('confirmPassword', labels.confirmPassword, 'confirmPassword')}
          </div>
        )}
        {this.canResetPassword && (
          <div>
            <Button icon="p-icon-lock" text={labels.resetPassword} action={this.proxy(this._onResetPasswordClick)} />
          </div>
        )}
        <div>
          <Check
            label={labels.activeUser}
            hint={item.userStatus ? undefined : labels.activeHint}
            checked={item.userStatus}
            disabled={this.isOwn}
            onChange={(userStatus) => this.setActive(userStatus)}
          />
          {!item.userStatus && <HeirChoice folders={this.left ?? []} onChange={(heirs) => this.change({ heirs })} />}
          <Check
            label={labels.externallyAuthorized}
            hint={item.externallyAuthorized ? labels.externalHint : undefined}
            checked={item.externallyAuthorized}
            onChange={setExternal}
          />
          {this.isStaff && AppConfig.allowUsersToBePublishers() && (
            <Check
              label={labels.publisher}
              checked={item.userIsPublisher}
              onChange={(userIsPublisher) => this.change({ userIsPublisher })}
            />
          )}
        </div>
        {this.renderRights()}
      </>
    )
  }

  /** The lists have no headings that would tell what does nothing here. */
  private nameIdle({ id, permissions }: PermissionGroup): Permission[] {
    const { list, permissions: texts } = this.lang.config
    const named = inPlainWords(permissions)
    // All groups end up in one flat list, so only a permission from this group carries the group's
    // text in its own name.
    if (id !== 'other') return named
    return named.map((one) => ({ ...one, name: stringFormat(list.heading, one.name, texts.groups.other) }))
  }

  private async setActive(userStatus: boolean): Promise<void> {
    // The change comes before the read, so the box responds at once. HeirChoice gets an empty
    // list, and shows nothing, until the folders have arrived.
    this.change({ userStatus })
    // The folders matter only when an existing staff account is being closed, and are read once:
    // an empty answer counts as read too. After a failed read `left` is still unset, so clearing
    // the box again makes another attempt.
    if (userStatus || this.isNew || !this.isStaff || this.left) return
    try {
      this.left = await EntityAdminService.getLeftFolders(this.item.id)
    } catch (failure) {
      // The school has its own proposals.
      showRefusal(failure, this.lang.config.details.errors.readFailed)
    }
  }

  private get isStaff(): boolean {
    return this.item.apiType === SETUP_CONSTANTS.USER_TYPES.STAFF
  }

  /**
   * Users can neither deactivate their own account nor reset their own password in this form.
   */
  private get isOwn(): boolean {
    return this.item.userId === UserContext.personId()
  }

  /** A new student's user name follows the student's own, until another is typed. */
  private changeText(member: TextMember, text: string): void {
    const { item } = this
    // The user name counts as proposed while it equals what the present names yield, so no flag is
    // needed. After "Zoë" and "O'Neil" it is zoe.oneil; once zoe7 is typed the two differ and the
    // names no longer touch it. Typing the proposal back in makes it follow again.
    const isProposed = this.isNew && !this.isStaff && (item.userName ?? '') === proposeLogin(item)
    const proposal = isProposed && { userName: proposeLogin({ ...item, [member]: text }) }
    // The typed member comes last, so text entered in the user name field itself wins over the
    // proposal. When there is no proposal, spreading false adds nothing.
    this.change({ ...proposal, [member]: text })
  }

  /** What a new account still misses is a hint at first, and a fault once its field has been left. */
  private renderText(member: TextMember, label: string, field?: UserField, hint?: string): ReactNode {
    // Without a `field` there is no rule to look up, so such an input never shows a fault.
    const rule = field && this.faults[field]
    const fault = rule && this.lang.config.permissions.validation[rule]
    // For an existing account the first change is enough to show faults in all fields, even those
    // not yet visited. Before that a fault appears as the hint, unless the field has a fixed hint
    // of its own, as the password does.
    const isTold = this.tested?.includes(member) || (!this.isNew && this.isDirty())
    const isSecret = member === 'password' || member === 'confirmPassword'
    return (
      <TextField
        label={label}
        name={field ?? member}
        type={isSecret ? 'password' : 'text'}
        autoComplete={isSecret ? 'new-password' : 'off'}
        {...(field && AS_TYPED)}
        inputMode={field === 'email' ? 'email' : undefined}
        maxLength={254}
        readOnly={this.item.sisGenerated && (member === 'firstName' || member === 'lastName')}
        value={this.item[member] ?? ''}
        hint={hint ?? fault}
        error={isTold ? fault : undefined}
        onChange={(text) => this.changeText(member, text)}
        onBlur={() => (this.tested = [...(this.tested ?? []), member])}
      />
    )
  }

  private renderRights(): ReactNode {
    const { labels, placeholders } = this.lang.config.permissions
    const { granted, permissions } = this
    // The three lists differ only in member, texts and data; each selection replaces the whole
    // list in the item.
    const list = (member: 'userRoles' | 'includes' | 'excludes', label: string, placeholder: string, data: Named[]) => (
      <Field label={label}>
        {(control) => (
          <Multiselect
            {...control}
            data={data}
            textField="name"
            translate={builtInName}
            valueField="id"
            placeholder={placeholder}
            value={this.item[member]}
            onChange={(chosen) => this.change({ [member]: chosen })}
          />
        )}
      </Field>
    )
    // What the roles already grant is not offered for inclusion, but can be excluded. If a, b and
    // c are possible and the roles grant a, the first list offers b and c, the second all three.
    const beyondRoles = permissions.filter((permission) => !granted.includes(permission))
    return (
      <>
        {list('userRoles', labels.roles, placeholders.roles, this.roles)}
        <Facts facts={[[labels.rolePermissions, joinNames(inPlainWords(granted))]]} />
        {list('includes', labels.include, placeholders.include, beyondRoles)}
        {list('excludes', labels.exclude, placeholders.exclude, permissions)}
      </>
    )
  }
}
