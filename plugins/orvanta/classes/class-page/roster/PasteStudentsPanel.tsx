/*
 * Collects pasted names in a multiline field and hands them on as an array of lines with the
 * PASTE_STUDENTS event. It neither parses names nor saves students; that falls to whoever listens.
 * The typed text is also what the panel offers as its draft, under a subject that contains the
 * class id.
 */
import type { ReactNode } from 'react'
import { FormPanel } from '#drive/FormPanel.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'

const EXAMPLES = [
  ['Ana', 'Ruiz'],
  ['Wei', 'Li'],
]

/** Takes a list of names from elsewhere, one a line. */
export class PasteStudentsPanel extends FormPanel {
  declare classId: string
  declare rosterNames: string

  override get EVENTS() {
    return { ...super.EVENTS, PASTE_STUDENTS: 'paste:students' }
  }

  override init(options: object): void {
    // The empty text comes first so that options may bring a text of their own, and isDirty has a
    // string to trim.
    super.init({ rosterNames: '', ...options })
  }

  override isDirty(): boolean {
    return this.rosterNames.trim() !== ''
  }

  protected override get draftSubject(): string {
    return `list for ${this.classId}`
  }

  protected override get draft(): string {
    return this.rosterNames
  }

  protected override takeDraft(rosterNames: string): void {
    this.rosterNames = rosterNames
  }

  override _onPrimaryActionClick(): void {
    // Lines go out untouched, blank ones included: 'Ana Ruiz', an empty line and 'Wei Li' make
    // three entries, the second an empty string. A listener must cope with those and with spaces
    // at the ends.
    this.trigger(this.EVENTS.PASTE_STUDENTS, { pasteArray: this.rosterNames.split('\n') })
    this.close()
  }

  override _tplContent(): ReactNode {
    const { titleBtn, exampleHeader, or, label } = this.lang.class.roster.detail.menu.copyPasteMenuItem
    return (
      <PanelFrame
        {...this.frame}
        title={titleBtn}
        submitText={this.lang.class.teacher.createEditClass.form.saveActionTxt}
        onCancel={this.proxy(this.close)}
      >
        <h3 className="ov-class-label">{exampleHeader}</h3>
        <div className="ov-roster-example ov-row">
          <samp>{EXAMPLES.map(([first, last]) => `${first} ${last}`).join('\n')}</samp>
          {or}
          <samp>{EXAMPLES.map(([first, last]) => `${last}, ${first}`).join('\n')}</samp>
        </div>
        <div className="ov-roster-paste">
          <TextField
            label={label}
            isMultiline
            value={this.rosterNames}
            onChange={(text) => this.set('rosterNames', text)}
          />
        </div>
      </PanelFrame>
    )
  }
}
