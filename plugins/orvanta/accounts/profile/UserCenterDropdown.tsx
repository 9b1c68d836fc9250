/*
 * Draws the avatar button at the end of the header and, once pressed, the signed-in user's menu.
 * Each render reads the user afresh through currentUser, so a changed name or picture needs only a
 * forced render and no copy in state. The state holds what is open, while student role,
 * permissions, page size and host decide which entries the panel gets. Entries that lead elsewhere
 * go through close, which hands the focus back to the trigger before the panel goes. Mounting
 * registers the press watcher and the refresh listener, and unmounting takes both away.
 */
import '../accounts.css'
import clsx from 'clsx'
import { createRef, type FocusEvent, type MouseEvent, type ReactNode, Suspense } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { nameOrLogin } from '#foundation/users/userNames.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import { watchOutsidePresses } from '#ui-kit/elements/buttons/watchPresses.ts'
import { signOut } from '../sign-in/signOut.ts'
import { UserDisplayRefresher } from './UserDisplayRefresher.ts'

export interface UserCenterDropdownProps extends BaseProps {
  /**
   * Adds the class open to the container and nothing more; the panel itself is drawn from
   * showPanel alone.
   */
  isOpen?: boolean
  /** Opens or closes the header's window for badges. */
  onBadgeSelect?: () => unknown
}

interface UserCenterDropdownState {
  showPanel: boolean
  isEditingAvatar: boolean
  buildVersion?: string
}

/**
 * All fields are optional because the user may come from either of two holders, and may not be
 * there yet at the first render.
 */
interface MenuUser {
  id?: string
  globalId?: string
  fullName?: string
  userName?: string
  firstName?: string
  lastName?: string
  avatarPath?: string
  _accountNumber?: string
  _accountNumberVisible?: boolean
}

/**
 * Rendered only once the user edits the picture. It needs the Suspense around it in render, which
 * shows nothing while the dialog's code is on its way.
 */
const AvatarDialog = lazyPart(() => import('./AvatarDialog.tsx'))

/** Each of them opens the page. */
const REPORT_RIGHTS: PermissionCode[] = ['PERFORMANCE_BAND_REPORT', 'ITEM_ANALYSIS_REPORT', 'USAGE_REPORT']
const SETUP_RIGHTS: PermissionCode[] = [
  'ROSTER_VIEW_READ',
  'PERFORMANCE_BANDS_CRUD',
  'PERFORMANCE_BANDS_READ',
  'USER_MANAGE',
  'USER_READ',
  'ROLE_CRUD',
  'ROLE_READ',
  'STANDARDS_ADMIN',
  'AUTHENTICATION_PROVIDER_MANAGE',
  'TENANT_CONFIGURATION_ADMIN',
]

/** The signed-in user's menu at the end of the header. */
export class UserCenterDropdown extends BaseComponent<UserCenterDropdownProps, UserCenterDropdownState> {
  static override readonly defaultProps: UserCenterDropdownProps = { responsive: true, isOpen: false }

  private element: HTMLElement | null = null
  private readonly trigger = createRef<HTMLButtonElement>()
  /**
   * Does nothing until mounting puts the watcher's own stop function here, so it can be called at
   * any time.
   */
  private endWatch = () => {}
  /**
   * Tells the promise in componentDidMount whether the component is still mounted when it settles,
   * as a promise can't be cancelled.
   */
  private isShown = false

  constructor(props: UserCenterDropdownProps) {
    super(props)
    const buildVersion = import.meta.env?.VITE_BUILD_VERSION
    // Spreads the existing state first, so that anything the base constructor has set there is
    // kept. Without a build version the panel leaves out its last line.
    this.state = { ...this.state, showPanel: false, isEditingAvatar: false, buildVersion }
  }

  override componentDidMount(): void {
    this.isShown = true
    // Both arguments are functions, so the element is looked up when it is needed and not fixed at
    // mounting.
    this.endWatch = watchOutsidePresses(
      () => this.element,
      () => this.close(),
    )
    UserDisplayRefresher.listeners.add(this.handleUserDidChange)
    // The profile brings the picture.
    void UserContext.loaded.then(() => this.isShown && this.forceUpdate())
  }

  override componentWillUnmount(): void {
    this.isShown = false
    this.endWatch()
    UserDisplayRefresher.listeners.delete(this.handleUserDidChange)
  }

  /**
   * The trigger lies inside this.element, so pressing it again is no outside press: this toggle
   * alone closes the menu.
   */
  toggleUserCenter = (): void => this.setState({ showPanel: !this.state.showPanel })

  handleLinkClick = (event: MouseEvent<HTMLAnchorElement>): void => {
    // Keeps the browser from following the href itself, as goTo does the navigation. The path is
    // read from currentTarget, the link, because target may be the icon inside it.
    event.preventDefault()
    this.goTo(event.currentTarget.dataset.path!)
  }

  /**
   * The optional call makes this do nothing where the host offers no exitOrvanta.
   */
  handleQuit = (): void => DesktopBridge.exitOrvanta?.()

  handleEditAvatar = (): void => {
    // Closing gives the focus to the trigger before the dialog appears. The dialog is drawn beside
    // the panel and not within it, so it stays when the panel goes.
    this.close()
    this.setState({ isEditingAvatar: true })
  }

  toggleAssignBadge = (): void => {
    this.close()
    this.props.onBadgeSelect?.()
  }

  handleEditProfile = (): void => this.goTo('/edit-profile')

  handleLogout = (): void => {
    // A question closes the menu, and gives the focus back here.
    this.trigger.current?.focus()
    void signOut(() => Environment.navigateToHomePage())
  }

  /** The keyboard has gone on to the page. */
  private readonly handleBlur = ({ relatedTarget }: FocusEvent): void => {
    // relatedTarget is null when the focus goes to nothing focusable or leaves the window; the
    // menu then stays, and a press outside is left to the watcher. Moves between entries stay
    // inside the element and are ignored too.
    if (relatedTarget && !this.element?.contains(relatedTarget)) this.close()
  }

  override render(): ReactNode {
    const { showPanel, isEditingAvatar } = this.state
    // Read once per render, so that the button, the panel and the dialog show the same user.
    const user = currentUser()
    const isOpen = showPanel || this.props.isOpen
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: Escape closes the menu from anywhere inside
      <div
        ref={(element) => {
          this.element = element
        }}
        className={clsx('user-center-container btn-group primary-user-center', isOpen && 'open')}
        onKeyDown={(event) => event.key === 'Escape' && this.close()}
        onBlur={this.handleBlur}
      >
        <button
          ref={this.trigger}
          type="button"
          className="avatar user-avatar"
          name="user-center-avatar"
          title={user.fullName}
          aria-label={user.fullName}
          aria-expanded={showPanel}
          onClick={this.toggleUserCenter}
        >
          <InitialsAvatar user={user} />
        </button>
        {showPanel && this.renderPanel(user)}
        {isEditingAvatar && (
          <Suspense>
            <AvatarDialog user={user} onClose={() => this.setState({ isEditingAvatar: false })} />
          </Suspense>
        )}
      </div>
    )
  }

  /**
   * Gives false without the permission, which React draws as nothing. The link brings its own
   * divider, so no stray line is left behind.
   */
  renderReportsLink(): ReactNode {
    return (
      UserStore.hasPermission(...REPORT_RIGHTS) &&
      this.renderLink('/reports', 'p-icon-results-bars', lang.core.userDropdown.reports)
    )
  }

  renderSetupLink(): ReactNode {
    return (
      UserStore.hasPermission(...SETUP_RIGHTS) &&
      this.renderLink('/setup', 'p-icon-gears', lang.core.userDropdown.setup)
    )
  }

  /**
   * A teacher in a browser on a wide page gets the profile, edit profile, the permitted links, a
   * divider and log out. A student gets the profile, edit profile and log out, with no divider.
   * Inside the desktop host the last entry closes the program instead of logging out. The picture
   * can be edited only by somebody who is no student, with both the cloud and the teacher roster
   * enabled.
   */
  private renderPanel(user: MenuUser): ReactNode {
    const texts = lang.core.userDropdown
    const isStudent = isStudentUser()
    const isSmall = BaseComponent.pageResolution === BaseComponent.RESOLUTION.SMALL
    const isInBrowser = !DesktopBridge.isEmbeddedInsideDesktop()
    return (
      <ul className={clsx('dropdown-menu user-profile', isSmall && 'mod-mobile-overlay-menu')}>
        {this.renderProfile(user, !isStudent && AppConfig.isCloudEnabled() && AppConfig.isTeacherRosterEnabled())}
        {!isStudent && isSmall && this.props.onBadgeSelect && (
          <Entry
            icon="p-icon-trophy"
            text={texts.badge}
            onSelect={this.toggleAssignBadge}
            wrapperCls="mod-desktop-hide"
          />
        )}
        <Entry icon="p-icon-person" text={texts.editProfile} onSelect={this.handleEditProfile} />
        {!isStudent && this.renderReportsLink()}
        {!isStudent && this.renderSetupLink()}
        {isInBrowser && !isStudent && <Divider />}
        {isInBrowser ? (
          <Entry icon="p-icon-power-off" text={texts.logOut} onSelect={this.handleLogout} />
        ) : (
          <Entry icon="p-icon-power-off" text={texts.close} onSelect={this.handleQuit} />
        )}
        {this.state.buildVersion && <li className="build-version">{this.state.buildVersion}</li>}
      </ul>
    )
  }

  private renderProfile(user: MenuUser, isAvatarEditable: boolean): ReactNode {
    return (
      <li className="user-profile-display">
        <span className="user-profile-picture">
          <InitialsAvatar user={user} size="large" />
          {isAvatarEditable && (
            <button
              type="button"
              className="button button-secondary mod-round p-icon-photo"
              title={lang.user.avatar.editBtn}
              aria-label={lang.user.avatar.editBtn}
              data-toggle="dropdown"
              aria-expanded={false}
              onClick={this.handleEditAvatar}
            />
          )}
        </span>
        <h3>{user.fullName}</h3>
        <p>{user.userName}</p>
        {user._accountNumberVisible && <p>{user._accountNumber}</p>}
      </li>
    )
  }

  private renderLink(path: string, icon: string, text: string): ReactNode {
    return (
      <>
        <Divider />
        <li>
          <a className="list-item mod-slim" href={`#!${path}`} data-path={path} onClick={this.handleLinkClick}>
            <span className={icon} aria-hidden="true" />
            {text}
          </a>
        </li>
      </>
    )
  }

  private goTo(path: string): void {
    this.close()
    AppRouter.navigate(path)
  }

  private close(): void {
    // Outside presses and Escape also arrive while the panel is closed; without this return they
    // could move the focus to the trigger for no reason.
    if (!this.state.showPanel) return
    // The entry that had the focus goes with the panel.
    if (this.element?.contains(document.activeElement)) this.trigger.current?.focus()
    // Comes after the focus has moved: once the panel is removed, the focused entry would be gone
    // and the focus lost. The trigger is inside the element, so handleBlur doesn't close a second
    // time.
    this.setState({ showPanel: false })
  }

  /**
   * An arrow function in a field, so that the Set gets the very same function to add and later to
   * delete.
   */
  private readonly handleUserDidChange = (): void => this.forceUpdate()
}

export default UserCenterDropdown

interface EntryProps {
  icon: string
  text: string
  onSelect: () => unknown
  wrapperCls?: string
}

function Entry({ icon, text, onSelect, wrapperCls }: EntryProps) {
  return (
    <li className={wrapperCls}>
      <button type="button" className="list-item mod-slim" onClick={onSelect}>
        <span className={icon} aria-hidden="true" />
        {text}
      </button>
    </li>
  )
}

const Divider = () => <li className="divider" />

/**
 * One holder saying so is enough to hide the entries that are not for students.
 */
const isStudentUser = () => UserContext.isStudent() || UserStore.isStudent()

/** The older holder knows the profile too, but is filled a little later. */
function currentUser(): MenuUser {
  // Spreading a missing UserStore.user gives an empty object, so the callers never have to check
  // for null.
  const user: MenuUser = UserContext.user(true) ?? { ...UserStore.user }
  // With id 7 and globalId g1 the result has id g1; an empty globalId leaves 7. The full name is
  // replaced only when it is null or undefined, so an empty one stays empty.
  return { ...user, id: user.globalId || user.id, fullName: user.fullName ?? nameOrLogin(UserStore.user) }
}
