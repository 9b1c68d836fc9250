/*
 * Shows one student and offers to edit, remove or give a new password. The base class supplies the
 * row, and the actions are built for that student. A change is made in a panel or through
 * SectionService, and is announced as an event only once it has succeeded; the roster is changed
 * by whoever listens, not here. The parents are read by a view of their own, which is replaced
 * when the student changes or an invitation has gone out.
 */
import type { ReactNode } from 'react'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { StudentRecord } from '#tenant-server/contract/classes.ts'
import { InitialsAvatar } from '#ui-kit/elements/avatars/InitialsAvatar.tsx'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { StudentParentsView } from '../parents/StudentParentsView.tsx'
import { SectionService } from '../services/SectionService.ts'
import { Facts } from '../shell/blocks.tsx'
import { isHandKept, mayInviteParents, mayManageClasses } from '../shell/classRules.ts'
import { DetailPanel } from '../shell/DetailPanel.ts'
import { deleteAfterQuestion } from '../shell/deleteAfterQuestion.ts'
import { StudentEditPanel } from './StudentEditPanel.tsx'
import { StudentPasswordPanel } from './StudentPasswordPanel.tsx'

/** One student of the roster, with their parents. */
export class RosterStudentDetail extends DetailPanel<StudentRecord> {
  /** Counts up, so that the parents are read again. */
  declare invitations?: number

  override get EVENTS() {
    return { ...super.EVENTS, PARENTS_INVITE: 'parents:invite' }
  }

  handleParentsDidInvite(): void {
    // The count is part of the key of StudentParentsView. For a student s it goes from 's
    // undefined' to 's 1', and a new key makes React drop the view and mount a fresh one.
    this.invitations = (this.invitations ?? 0) + 1
  }

  override _panelContent(): ReactNode {
    const { row: student, classInfo } = this
    const texts = this.lang.class.roster
    // There is no row while no student is selected, and the lines below read its fields.
    if (!student) return null
    return (
      <div className="ov-stack">
        <div className="ov-row">
          <span className="ov-class-avatar" aria-hidden>
            <InitialsAvatar user={student.profile} size="large" />
          </span>
          <Facts facts={[[texts.userName, student.userName]]} />
        </div>
        {!student.editable && <p className="ov-class-note">{texts.detail.outsideAccount}</p>}
        {mayInviteParents(classInfo.classDetail) && (
          <StudentParentsView
            key={`${student.id} ${this.invitations}`}
            classId={classInfo.classId}
            studentId={student.id}
            onInviteParentsDidClick={() => this.trigger(this.EVENTS.PARENTS_INVITE, { student })}
          />
        )}
      </div>
    )
  }

  protected override titleOf(student: StudentRecord): string {
    return formatUserFullname(student)
  }

  protected override actionsFor(student: StudentRecord): ActionSet {
    const { detail, changePassword } = this.lang.class.roster
    // Both the teacher's right and the account matter: a student who is not editable can have
    // neither names nor password changed here.
    const mayEdit = () => mayManageClasses() && student.editable
    return {
      EDIT: { actionText: detail.edit, actionIcon: 'pencil', capable: mayEdit, handler: () => this.edit(student) },
      REMOVE: {
        actionTooltip: detail.remove,
        actionIcon: 'trash-o',
        // Asks about the class, not the student: removal ends the membership, so a student with an
        // outside account may be removed where the list is kept by hand.
        capable: () => mayManageClasses() && isHandKept(this.classInfo.classDetail),
        handler: () => this.remove(student),
      },
      PASSWORD: {
        actionText: changePassword.action,
        actionIcon: 'lock',
        capable: mayEdit,
        handler: () => this.changePassword(student),
      },
    }
  }

  private async changePassword(student: StudentRecord): Promise<void> {
    try {
      // Asks the server before the panel opens, so a teacher who is refused learns it without
      // first typing a password.
      await SectionService.checkStudentPassword(student.id)
    } catch (failure) {
      return showRefusal(failure, this.lang.core.errors.serverError)
    }
    await this.prompt(new StudentPasswordPanel({ item: student }))
  }

  private edit(student: StudentRecord): void {
    const panel = new StudentEditPanel({ item: student })
    // Bound before the panel is shown. The updated record comes from the panel and is passed on,
    // as the student held here is still the former one.
    panel.bind(panel.EVENTS.ITEM_UPDATED, ({ item }: { item: StudentRecord }) => this.announceUpdate(item))
    this.prompt(panel)
  }

  private async remove(student: StudentRecord): Promise<void> {
    const {
      removeTitle: title,
      removeMsg: msg,
      remove: yesText,
      removeError: errorText,
    } = this.lang.class.roster.detail
    const question = { title, msg, name: formatUserFullname(student), yesText, errorText }
    // The deletion is announced only if the question was answered with yes and the request went
    // through; otherwise the student stays in the list.
    if (await deleteAfterQuestion(question, () => SectionService.removeStudent(this.classInfo.classId, student.id)))
      this.announceDeletion(student)
  }
}
