/*
 * Draws the header of a class: the path to it, its title, the class code and buttons that depend
 * on the user, the node type and permissions. Clicks on a crumb, on the invitation and on
 * assigning from the drive leave as events, with plain copies of class data where they carry any.
 * `init` must run first, as it sets the title and creates the `LiveSessions` that the join buttons
 * read. Crumbs and join buttons appear only after `fit` has been called with the size of the page.
 */
import { Fragment, type MouseEvent, type ReactNode } from 'react'
import { plain } from '#drive/plain.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { NODE_TYPES } from '../tree/nodes.ts'
import { Icon } from './blocks.tsx'
import type { ClassInfo } from './ClassInfo.ts'
import { mayInviteParents } from './classRules.ts'
import { JoinButtons } from './JoinButtons.tsx'
import { LiveSessions } from './LiveSessions.ts'
import { OpenSessionButton } from './OpenSessionButton.tsx'

/** What the page around it hears. */
export const HEADER_EVENTS = {
  CRUMB_NAVIGATE: 'crumb:navigate',
  PARENTS_INVITE: 'parents:invite',
  ASSIGN: 'assignment:choose',
}

/** Where the user is, and the way into the class's live session. */
export class ClassPageHeader extends LegacyView {
  declare classInfo: ClassInfo
  declare title: string
  declare showBreadcrumb?: boolean
  declare showJoinClass?: boolean
  declare live: LiveSessions

  override get EVENTS() {
    return { ...super.EVENTS, ...HEADER_EVENTS }
  }

  override init(options: object): void {
    super.init(options)
    const { path = [], title = '', classId, id } = this.classInfo
    // The last step of the path wins, then a title given in the options, then the one in
    // `classInfo`. A path of "School" and "Biology" gives the title "Biology".
    this.title = path.at(-1)?.text ?? this.title ?? title
    // An item without a `classId` is taken to be the class itself, so its own id is used.
    this.live = new LiveSessions(classId ?? id)
  }

  /** Small pages have no room for the way. On a local server the middle of a student's page has the button to join. */
  fit(isSmall: boolean): void {
    this.showBreadcrumb = !isSmall
    // Permission is needed in either case. With the cloud enabled that is enough; without it,
    // students are left out and other permitted users still get the buttons.
    this.showJoinClass =
      this.hasPermission('STUDENT_CLASS_JOIN') && (AppConfig.isCloudEnabled() || !UserContext.isStudent())
    // Each call of `fit` reads the sessions again, so they are also refreshed when the layout is
    // redrawn. Without the buttons no request is made.
    if (this.showJoinClass) void this.live.refresh()
  }

  _onCrumbClick(event: MouseEvent, id: string): void {
    // The link keeps a real address, so it can be opened in a new tab, but a plain click must not
    // change the address by itself: the listener to the event picks the node.
    event.preventDefault()
    this.trigger(this.EVENTS.CRUMB_NAVIGATE, { item: id })
  }

  _onInviteParentsClick(): void {
    // The event names no student, unlike an invitation raised for a single one, so a handler that
    // reads `student` finds it undefined.
    this.trigger(this.EVENTS.PARENTS_INVITE, { classInfo: plain(this.classInfo) })
  }

  override _tplContent(): ReactNode {
    const { classId, type, path = [], classDetail = {} } = this.classInfo
    const texts = this.lang.class.header
    // The last step is left out because it already stands as the heading. "School", "Biology",
    // "Roster" gives the crumbs "School" and "Biology".
    const crumbs = this.showBreadcrumb ? path.slice(0, -1) : []
    // Whoever isn't a student counts as a teacher here, and the permission checks further down
    // narrow single buttons.
    const isTeacher = !UserContext.isStudent()
    return (
      <header className="ov-class-header">
        <div className="ov-class-header__place">
          {crumbs.length > 0 && (
            <nav className="ov-crumbs" aria-label={texts.crumbs}>
              {crumbs.map(({ id, text }, index) => (
                <Fragment key={id}>
                  {index > 0 && <Icon name="caret-right" />}
                  <a className="ov-cut" href={`#!/section/${id}`} onClick={(event) => this._onCrumbClick(event, id)}>
                    <bdi data-print-name>{text}</bdi>
                  </a>
                </Fragment>
              ))}
            </nav>
          )}
          <h1 className="ov-cut mod-lines" title={this.title}>
            <bdi>{this.title}</bdi>
          </h1>
        </div>
        {isTeacher && classDetail.classCode && (
          <p className="ov-class-header__code">
            <small>{texts.classCode}</small> <b className="ov-class-code">{classDetail.classCode}</b>
          </p>
        )}
        {isTeacher && (
          <div className="ov-buttons">
            {type === NODE_TYPES.ROSTER && mayInviteParents(classDetail) && (
              <Button
                icon="p-icon-envelope"
                text={texts.inviteParents}
                action={this.proxy(this._onInviteParentsClick)}
              />
            )}
            {type === NODE_TYPES.ASSIGNMENT && this.hasPermission('TEACHER_ASSIGNMENT_ACCESS') && (
              <>
                <Button
                  icon="p-icon-plus"
                  text={this.lang.drive.create.button}
                  action={() => AppRouter.navigate(`/${ROUTES.EDIT_ASSIGNMENT}/`)}
                />
                <Button
                  icon="p-icon-folder"
                  text={texts.fromDrive}
                  action={() => this.trigger(this.EVENTS.ASSIGN, { item: plain(classDetail) })}
                />
              </>
            )}
            <OpenSessionButton classId={classId} isMain={type === NODE_TYPES.HOMEPAGE || path.length < 2} />
          </div>
        )}
        {this.showJoinClass && <JoinButtons live={this.live} />}
      </header>
    )
  }
}
