/*
 * Draws the action button in the header of an assignment builder and turns presses into events for
 * whoever binds them. For a response, a press on the submit button fires SUBMIT_ASSIGNMENT at
 * once. Otherwise a user with the teacher permission gets a deliver button, which opens a menu of
 * classes, and the chosen class goes out with DELIVER_TO_CLASS. The menu is made on the first
 * press and destroyed with the header, while its classes are fetched anew at each showing.
 */
import type { ReactNode } from 'react'
import { LegacyBuilderHeader } from '#builder/older/LegacyBuilderHeader.tsx'
import { StaffSectionService } from '#classes/class-page/services/StaffSectionService.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownMenuView, type MenuEntry } from '#ui-kit/legacy/menus/DropdownMenuView.tsx'

/** With Deliver for a teacher, and Submit for a student's response. */
export class AssignmentBuilderHeader extends LegacyBuilderHeader {
  declare isResponse?: boolean
  /**
   * As long as this is undefined, the submit button is disabled; `enableSubmit(true)` has to come
   * first.
   */
  declare _canSubmit?: boolean
  /** Turning in is the next step. */
  declare isBegun?: boolean
  declare menu?: AssignClassMenu

  override get EVENTS() {
    return { ...super.EVENTS, DELIVER_TO_CLASS: 'deliver:click', SUBMIT_ASSIGNMENT: 'submit:assignment' }
  }

  override init(options: object): void {
    // The options come last, so a caller can replace both defaults.
    super.init({ helpKeyword: 'assignment-builder', headerClass: 'assignment-builder', ...options })
  }

  enableSubmit(isEnabled: boolean): void {
    this.set('_canSubmit', isEnabled)
  }

  override destroy(): void {
    this._destroyProperty(this.menu)
    super.destroy()
  }

  override _headerActions(): ReactNode {
    const { assignment, drive } = this.lang
    if (this.isResponse) {
      const submit = () => this.trigger(this.EVENTS.SUBMIT_ASSIGNMENT)
      return (
        <Button
          buttonType={this.isBegun ? 1 : 2}
          wrapperCls="ov-submit"
          text={assignment.responder.submit}
          disabled={!this._canSubmit}
          action={submit}
        />
      )
    }
    return (
      this.hasPermission('TEACHER_ASSIGNMENT_ACCESS') && (
        <Button
          buttonType={1}
          icon="p-icon-send-to-device"
          text={drive.details.actions.deliver}
          disabled={!this._canAct}
          action={({ currentTarget }) => this.showClasses(currentTarget)}
        />
      )
    )
  }

  private showClasses(button: Element): Promise<void> {
    if (!this.menu) {
      this.menu = new AssignClassMenu({ header: this.lang.assignment.builder.header.assignTo, align: 'right' })
      // Bound only when the menu is made. Binding at each press would deliver once for every time
      // the menu had been opened.
      this.menu.bind(this.menu.EVENTS.MENU_SELECTION_CHANGED, ({ item }: { item: MenuEntry }) =>
        this.trigger(this.EVENTS.DELIVER_TO_CLASS, { selectedClass: { id: item.id, title: item.text } }),
      )
    }
    return this.menu.show(button)
  }
}

/** The teacher's classes whose students can get assignments, read each time it opens. */
class AssignClassMenu extends DropdownMenuView {
  override async show(opener: Element): Promise<void> {
    try {
      const rosterTypes = [AppConfig.getStudentRosterID(), AppConfig.getSISRosterID()]
      const classes = await StaffSectionService.getLoggedInUserSections(rosterTypes)
      // Without a class the menu stays closed, and the message takes its place.
      if (classes.length === 0) return showError(this.lang.core.errors.noStudentRoster)
      // An empty name counts as missing too: with displayName '' and nickname 'Blue' the entry
      // reads 'Blue'.
      this.setDataSource(
        classes.map(({ id, displayName, nickname, title }) => ({ id, text: displayName || nickname || title })),
      )
      // Awaited within the try, so a failure to open is also shown and doesn't reject the promise.
      await super.show(opener)
    } catch (error) {
      showRefusal(error, this.lang.drive.details.actions.classesError)
    }
  }
}
