/*
 * Shows the panel that comes before an import and adapts it to the kind of list. The type given in
 * the options picks an entry of KINDS, which decides the title, the event and whether the template
 * or the day of the list is shown. The panel sends no file itself: submitting triggers the event
 * of its kind, and whoever listens goes on from there.
 */
import type { ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import { TenantSetupService } from '../TenantSetupService.ts'

const KINDS = {
  import_staff: { title: 'staffTitleLbl', event: 'import:staff' },
  import_student: { title: 'studentTitleLbl', event: 'import:student' },
  upload_marketing: { title: 'marketingTitleLbl', event: 'import:marketing' },
} as const

/** Explains an import, offers its template, and asks the page for the file. */
export class UserImportForm extends PromptablePanel {
  /**
   * Declared without being emitted as fields, so the class doesn't reset what init has set.
   */
  declare type: string
  declare directoryId?: string
  /** The day of a marketing list. */
  declare dateUpdateInput: number | null

  override get EVENTS() {
    return {
      ...super.EVENTS,
      IMPORT_STAFF: KINDS.import_staff.event,
      IMPORT_STUDENT: KINDS.import_student.event,
      IMPORT_MARKETING: KINDS.upload_marketing.event,
    }
  }

  get isMarketing(): boolean {
    return this.kind === KINDS.upload_marketing
  }

  get downloadVisible(): boolean {
    return this.kind !== undefined && !this.isMarketing
  }

  override init(options: object): void {
    // The day starts as today's midnight, and the options come last so that they can replace it.
    super.init({ dateUpdateInput: new Date(schoolNow()).setHours(0, 0, 0, 0), ...options })
  }

  override isDirty(): boolean {
    return false
  }

  importType(): void {
    // An unknown type triggers nothing. The event carries the directory alone; the chosen day
    // stays in dateUpdateInput.
    if (this.kind) this.trigger(this.kind.event, { directoryId: this.directoryId })
  }

  _onDownloadClick(): void {
    TenantSetupService.templateGenerator()
    this.close()
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.config.uploader
    return (
      <PanelFrame
        title={texts[this.kind?.title ?? 'defaultTitleLbl']}
        submitText={texts.uploadBtn}
        canSubmit={this.dateUpdateInput !== null}
        onSubmit={this.proxy(this.importType)}
        cancelText={this.lang.elementModal.closeLabel}
        onCancel={this.proxy(this.close)}
      >
        {this.downloadVisible && (
          <>
            <p>{texts.usersHint}</p>
            <p>{texts.flagsHint}</p>
            <p>{texts.passwordsHint}</p>
            <div>
              <Button icon="p-icon-download" text={texts.downloadBtn} action={this.proxy(this._onDownloadClick)} />
            </div>
          </>
        )}
        {this.isMarketing && (
          <>
            <p>{texts.marketingHint}</p>
            <div className="form-row">
              <DatePicker
                label={texts.dateLbl}
                max={schoolNow()}
                value={this.dateUpdateInput}
                onChange={(day) => this.set('dateUpdateInput', day)}
              />
              <p className="help-block">{texts.dateHint}</p>
            </div>
          </>
        )}
      </PanelFrame>
    )
  }

  private get kind() {
    // Looks among the own entries of KINDS, so an unknown type gives undefined, and the panel then
    // has the default title and neither of its two sections.
    return Object.entries(KINDS).find(([type]) => type === this.type)?.[1]
  }
}
