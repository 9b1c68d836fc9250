/*
 * Shows the form in which a teacher invites parents, and leaves the addresses and their checks to
 * an Invitations object made in init. For a whole class the roster is fetched after rendering;
 * until it arrives there are no student fields. The roster then decides whether tabs appear or
 * only the field of the whole class. Typing goes back through type, and the main button runs send,
 * reports to listeners and closes the panel when everything was accepted. Drafts are the same
 * texts, written out as pairs of field and text.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { plain } from '#drive/plain.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { MailNote } from '#ui-kit/elements/states/MailNote.tsx'
import { type TabDescription, Tabs } from '#ui-kit/elements/tabs/Tabs.tsx'
import { ErrorBlock } from '../shell/blocks.tsx'
import { INVITE_PANEL_CONSTANTS, Invitations, WHOLE_CLASS } from './Invitations.ts'
import { ParentInviteService } from './ParentInviteService.ts'
import { SaveInstructionsButton } from './sheet/SaveInstructionsButton.tsx'

const { MODE } = INVITE_PANEL_CONSTANTS

/** The form of the mode stands below the tabs. */
const Tab = (_: TabDescription) => null

/** Invites parents by mail: of each student who has none yet, of one student, or of the whole class. */
export class InviteParentsPanel extends FormPanel {
  /**
   * These are declared without a value, which emits no code. A real field would be reset to
   * undefined after the base constructor has run.
   */
  declare classDetail: SectionRecord
  declare student?: StudentRecord
  declare invitations: Invitations

  override get EVENTS() {
    return { ...super.EVENTS, PARENTS_DID_INVITE: 'parents:invited' }
  }

  override get elementCls(): string {
    return 'invite-parent-panel-container'
  }

  override init(options: object): void {
    super.init(options)
    // Needs classDetail and student, so the base class has to take the options first.
    this.invitations = new Invitations(this.classDetail.id, plain(this.student))
  }

  override afterRender(): void {
    super.afterRender()
    // A single student is already known, so no roster is needed.
    if (this.student) return
    // takeRoster can be passed bare because it is bound. The second handler hears only a failed
    // request, not an error thrown by takeRoster itself.
    ParentInviteService.getClassRoster(this.classDetail.id).then(this.invitations.takeRoster, (failure) =>
      showRefusal(failure, this.lang.class.list.loadError),
    )
  }

  override isDirty(): boolean {
    // Counts the texts of both tabs, so addresses on the tab that isn't on show make the panel
    // dirty too.
    return [...this.invitations.texts.values()].some(Boolean)
  }

  protected override get draftSubject(): string {
    // Named by the student if there is one, so that a draft for one child isn't offered in the
    // panel of the class or of another child.
    return `parents of ${this.student?.id ?? this.classDetail.id}`
  }

  protected override get draft(): [string, string][] {
    // A field that was emptied again stays in the map, so empty texts are sifted out here.
    return [...this.invitations.texts].filter(([, text]) => text)
  }

  protected override takeDraft(texts: [string, string][]): void {
    // Goes through type rather than filling the map directly, because canSend depends on the field
    // that was changed last.
    for (const [field, text] of texts) this.invitations.type(field, text)
  }

  override _onPrimaryActionClick(): void {
    void this.submit(async () => {
      // If this throws, neither the event nor the closing below happens, and the failure goes to
      // submit with its error text.
      const isDone = await this.invitations.send()
      // Also when some were refused, the others have left.
      this.trigger(this.EVENTS.PARENTS_DID_INVITE)
      if (isDone) this.close()
    }, this.lang.class.invitePanel.toasterSendError)
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.class.invitePanel
    // The tabs can begin with the first one selected: they appear only if some student has no
    // parent, and in that case takeRoster leaves the mode at individual invitations.
    const { mode, students, hasTabs, canSend, studentsWithoutParents, selectMode } = this.invitations
    const { invalidEmailList, linkedEmailList, unreachedEmailList } = this.invitations
    // Each mode needs an entry here, since the lookup by mode is joined below without a check.
    const paragraphs = {
      [MODE.EMPTY_INVITE]: [
        AppConfig.hasParentApp() ? texts.emptyInviteOne : texts.emptyInviteMail,
        texts.emptyInviteTwo,
      ],
      [MODE.INDIVIDUAL_INVITE]: [texts.emptyInviteTwo, texts.singleInviteTwo],
      [MODE.SINGLE_INVITE]: [texts.singleInviteOne, texts.singleInviteTwo],
    }[mode]
    return (
      <PanelFrame
        // The first field takes the focus once the students are there.
        key={String(hasTabs)}
        {...this.frame}
        title={texts.header}
        submitText={texts.sendLbl}
        cancelText={texts.cancelLbl}
        canSubmit={canSend}
      >
        <p>{paragraphs.join(' ')}</p>
        {hasTabs && (
          <Tabs onSelect={(_, index) => selectMode(index === 0 ? MODE.INDIVIDUAL_INVITE : MODE.EMPTY_INVITE)}>
            <Tab title={texts.studentsWithoutParentsLbl} badgeChild={studentsWithoutParents.length} />
            <Tab title={texts.inviteNewParentsLbl} />
          </Tabs>
        )}
        {mode === MODE.EMPTY_INVITE && (
          <div className="ov-buttons">
            <SaveInstructionsButton classDetail={plain(this.classDetail)} />
          </div>
        )}
        <RefusedAddresses text={texts.errorEmailFormatDesc} emails={invalidEmailList} />
        <RefusedAddresses text={texts.errorLinkedEmailDesc} emails={linkedEmailList} />
        <RefusedAddresses text={texts.errorUnreachedDesc} emails={unreachedEmailList} />
        <MailNote />
        <p className="ov-class-note">
          {students.length > 0 && `${texts.formInstructions}. `}
          {texts.formExample}
        </p>
        {mode === MODE.EMPTY_INVITE && this.renderField(WHOLE_CLASS, texts.formInstructions)}
        {students.map((student) => this.renderField(student.id, formatUserFullname(student) || texts.formInstructions))}
      </PanelFrame>
    )
  }

  private renderField(field: string, label: string): ReactNode {
    // One name serves as React key and as key of the map. A field nobody has touched has no entry
    // and shows an empty text, which keeps the input controlled. Both kinds of field come through
    // here, so they behave alike.
    const { texts, type } = this.invitations
    return (
      <TextField
        key={field}
        label={label}
        isMultiline
        inputMode="email"
        placeholder={this.lang.class.invitePanel.placeholder}
        value={texts.get(field) ?? ''}
        onChange={(text) => type(field, text)}
      />
    )
  }
}

function RefusedAddresses({ text, emails }: { text: string; emails: string[] }) {
  if (emails.length === 0) return null
  // The ref is a new function at each render, so React calls it again and the block is scrolled
  // into view after each one, not just the first. It is also called with null on the way out,
  // hence the question mark. An empty address, as a trailing comma leaves it, is printed as a pair
  // of quotes so that the list doesn't seem to miss something.
  return (
    <div ref={(element) => element?.scrollIntoView({ block: 'nearest' })}>
      <ErrorBlock>
        {text}
        <br />
        {emails.map((email) => email || '""').join(', ')}
      </ErrorBlock>
    </div>
  )
}
